import { expect, test } from 'vitest';
import type { OwnedAircraftRow } from '../records/aircraft.ts';
import { parseServerTimeMs } from '../times.ts';
import { findCurrentAircraftFlight, getAircraftInterpolatedCoords, type OngoingMissions } from './currentAircraftFlight.ts';

const now = parseServerTimeMs('2026-05-04T12:00:00Z');
const standing = { id: 1, parked_icao: 'RKSI', status: '대기중', transit_eta: null, transit_to_icao: null } as OwnedAircraftRow;
const moving = {
  transit_eta: '2026-05-04T12:30:00Z',
  transit_started_at: '2026-05-04T11:30:00Z',
  transit_from_icao: 'RKPC',
  transit_to_icao: 'RKPU',
};
const crewMission = { aircraft_own_id: 1, from_icao: 'RKSI', to_icao: 'RJTT', elapsed_sec: 900, total_sec: 3600 };
const mission = { selectedAircraftId: 1, departure: 'RKSI', arrival: 'RKPC', isCompetitive: true, competitiveStartedAt: null };

test.each<[string, Partial<OwnedAircraftRow>, Partial<OngoingMissions>, object | null]>([
  ['is parked', {}, {}, null],
  ['is in transit', moving, {}, { by: 'transit', from: 'RKPC', to: 'RKPU', progress: 0.5 }],
  ['flies a mission with its own crew', {}, { crewMissions: [crewMission] }, { by: 'crew', to: 'RJTT', progress: 0.25 }],
  ['flies a mission of unknown length', {}, { crewMissions: [{ ...crewMission, total_sec: 0 }] }, { progress: null }],
  ["waits for the player's contract to begin", {}, { mission } as object, null],
  ['is flown by the player', {}, { mission: { ...mission, isCompetitive: false } } as object, { by: 'player', to: 'RKPC' }],
])('an aircraft has a current route only while it flies: an aircraft that %s', (_, columns, missions, expected) => {
  const flight = findCurrentAircraftFlight(
    { ...standing, ...columns },
    { mission: null, crewMissions: [], hubIcao: null, ...missions },
    now,
  );
  if (expected) expect(flight).toMatchObject(expected);
  else expect(flight).toBeNull();
});

test('the position of a flying aircraft is calculated from its progress, but an aircraft that the player flies always counts as halfway', () => {
  const places: Readonly<Record<string, { lat: number; lon: number }>> = { A: { lat: 0, lon: 170 }, B: { lat: 10, lon: -170 } };
  const flight = { by: 'crew', from: 'A', to: 'B', progress: 0.25 } as const;
  const placeOf = (changes: object) => getAircraftInterpolatedCoords({ ...flight, ...changes }, (icao) => places[icao]);
  expect(placeOf({})).toEqual({ lat: 2.5, lon: 175 });
  expect(placeOf({ by: 'player', progress: null })?.lat).toBe(5);
  expect(placeOf({ progress: null })).toBeNull();
  expect(placeOf({ to: 'C' })).toBeNull();
});
