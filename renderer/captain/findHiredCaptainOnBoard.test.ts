import { expect, test } from 'vitest';
import { findHiredCaptainOnBoard } from './findHiredCaptainOnBoard.ts';

const employee = (name: string, assigned_aircraft_id: number | null, pilot_slot: 'CAPTAIN' | 'COPILOT' | null) =>
  ({ name, role: name === 'mechanic' ? 'MECHANIC' : 'PILOT', assigned_aircraft_id, pilot_slot }) as const;
const staff = [
  employee('mechanic', 1, null),
  employee('first officer', 1, 'COPILOT'),
  employee('captain', 1, 'CAPTAIN'),
  employee('other first officer', 2, 'COPILOT'),
  employee('idle pilot', null, null),
];
const aircraft = [
  { id: 1, parked_icao: 'RKPU' },
  { id: 2, parked_icao: 'RKPU' },
  { id: 3, parked_icao: 'RKPU' },
  { id: 4, parked_icao: 'RJTT' },
];

test.each([
  [1, 'RKPU', 'captain'],
  [2, 'RKPU', 'other first officer'],
  [3, 'RKPU', undefined],
  [1, 'RJTT', undefined],
  [null, 'RKPU', undefined],
])(
  "the player is welcomed by a pilot of the boarded aircraft, if player and aircraft are at the same airport (aircraft: %s, player's airport: %s, pilot: %s)",
  (assignedAircraftId, currentAirportIcao, name) => {
    expect(findHiredCaptainOnBoard({ assignedAircraftId, currentAirportIcao, aircraft }, staff)?.name).toBe(name);
  },
);
