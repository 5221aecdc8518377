import { expect, test } from 'vitest';
import type { CrewSnapshot, MissionPhase } from '../records/mission.ts';
import {
  hasAssignedDispatchCrew,
  hasMaintenanceWaitingAircraft,
  isAircraftCrewLocked,
  isAircraftOnAir,
  isEmployeeCrewLocked,
  isEmployeeGeneralCrewLocked,
} from './aircraftAndCrewAvailability.ts';

const crewSnapshot: CrewSnapshot = {
  version: 1,
  state: 'CONFIRMED',
  locked: true,
  aircraftLocalId: 7,
  aircraftInstanceId: null,
  captainHiredId: 1,
  copilotHiredId: 2,
  captainInstanceId: null,
  copilotInstanceId: null,
};
const mission = { selectedAircraftId: 7, crewSnapshot };

test.each<[MissionPhase, mission: boolean, checkRide: boolean, onAir: boolean]>([
  ['IDLE', true, false, false],
  ['AT_DEPARTURE', true, true, true],
  ['IN_FLIGHT', true, true, true],
  ['COMPLETED', false, false, false],
])(
  "the crew of an aircraft can't be changed during a mission (phase: %s, crew locked by an ordinary mission: %s, crew locked by a check ride: %s, aircraft in use: %s)",
  (phase, general, checkRide, onAir) => {
    expect(isAircraftCrewLocked(7, mission, phase)).toBe(general);
    expect(isAircraftCrewLocked(7, { ...mission, isCheckRide: true }, phase)).toBe(checkRide);
    expect(isAircraftOnAir({ id: 7, ai_status: 'IDLE' }, mission, phase)).toBe(onAir);
    expect(isAircraftCrewLocked(8, mission, phase)).toBe(false);
    expect(isAircraftOnAir({ id: 8, ai_status: 'TRANSIT' }, mission, phase)).toBe(true);
  },
);

test("a pilot can't change seats during a mission, even if the save shows the pilot in another aircraft", () => {
  const elsewhere = { hired_id: 2, assigned_aircraft_id: 8 };
  expect(isEmployeeCrewLocked(elsewhere, mission, 'IN_FLIGHT')).toBe(true);
  expect(isEmployeeCrewLocked({ hired_id: 3, assigned_aircraft_id: 7 }, mission, 'IN_FLIGHT')).toBe(true);
  expect(isEmployeeCrewLocked({ hired_id: 3, assigned_aircraft_id: null }, mission, 'IN_FLIGHT')).toBe(false);
  expect(isEmployeeCrewLocked(elsewhere, { crewSnapshot }, 'IN_FLIGHT')).toBe(false);

  const checkRide = { ...mission, isCheckRide: true };
  expect(isEmployeeCrewLocked(elsewhere, checkRide, 'IN_FLIGHT')).toBe(true);
  expect(isEmployeeGeneralCrewLocked(elsewhere, checkRide, 'IN_FLIGHT')).toBe(false);
});

test('an aircraft that is overdue for maintenance counts as waiting for it, unless the aircraft is busy', () => {
  const overdue = {
    id: 7,
    ai_status: 'IDLE',
    status: '대기중',
    hub_move_reserved: 0,
    hub_move_eta: null,
    category: 'Jet',
    parked_icao: 'RKSI',
    hobbs_hours: 25,
    last_maintenance_at: null,
  } as const;
  expect(hasMaintenanceWaitingAircraft([overdue], [], 'RKSI')).toBe(true);

  const others = [
    { hobbs_hours: 24 },
    { ai_status: 'DISPATCH_COUNTDOWN' },
    { status: '정비중' },
    { status: '미션중' },
    { hub_move_reserved: 1 },
  ] as const;
  for (const other of others) expect(hasMaintenanceWaitingAircraft([{ ...overdue, ...other }], [], 'RKSI')).toBe(false);
  expect(hasMaintenanceWaitingAircraft([overdue], [], 'RKSI', mission, 'AT_DEPARTURE')).toBe(false);
});

test('an aircraft can be sent on missions only if it has every pilot that it needs', () => {
  const captain = { role: 'PILOT', status: 'ASSIGNED', assigned_aircraft_id: 7, pilot_slot: 'CAPTAIN' } as const;
  const copilot = { ...captain, pilot_slot: 'COPILOT' } as const;
  expect(hasAssignedDispatchCrew({ id: 7, crew_required: 1 }, [captain])).toBe(true);
  expect(hasAssignedDispatchCrew({ id: 7, crew_required: 2 }, [captain])).toBe(false);
  expect(hasAssignedDispatchCrew({ id: 7, crew_required: 2 }, [captain, copilot])).toBe(true);
  expect(hasAssignedDispatchCrew({ id: 7, crew_required: 1 }, [{ ...captain, status: 'STRIKE' }])).toBe(false);
});
