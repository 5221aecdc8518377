/*
 * Loads a page with a stubbed bridge, has the completion handler end one landed crew mission
 * twice, and checks the aircraft left in the player store. The mission and the aircraft have null
 * server ids, so the page has to work out the outcome itself. Each test changes a few aircraft
 * columns and compares the state that follows.
 */
import { expect, test, vi } from 'vitest';
import type { LoadSyncSnapshot } from '../../bridge/gameState.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';

vi.spyOn(console, 'warn').mockReturnValue(undefined);

const row = castPartialObject<AiMissionRow>({
  id: 5,
  pilot_hired_id: 7,
  copilot_hired_id: null,
  aircraft_own_id: 1,
  aircraft_id: 'SP002',
  status: 'ACTIVE',
  from_icao: 'RKPC',
  to_icao: 'RKPU',
  mission_type: 'PAX',
  distance_nm: 200,
  cruise_speed_kts: 120,
  reward: 500,
  elapsed_sec: 6000,
  total_sec: 6000,
  started_at: '2025-01-01T00:00:00Z',
  server_session_id: null,
});
const aircraft = castPartialObject<OwnedAircraftRow>({
  id: 1,
  server_instance_id: null,
  aircraft_id: 'SP002',
  category: 'Single Piston',
  ai_status: 'ON_MISSION_AI',
  parked_icao: 'RKPC',
  status: '대기중',
  name: '',
  short_name: 'C172',
  hobbs_hours: 10,
  remaining_life_hours: 50,
  mission_count: 3,
  hub_visited: 1,
  hub_move_reserved: 0,
  wait_after_mission: 0,
  last_maintenance_at: '9.00',
});
const captain = castPartialObject<LoadSyncSnapshot['employees'][number]>({
  hired_id: 7,
  role: 'PILOT',
  status: 'ASSIGNED',
  assigned_aircraft_id: 1,
  pilot_slot: 'CAPTAIN',
  skills: '[]',
});

const end = async (columns: Partial<OwnedAircraftRow>) => {
  // The stub returns this finished row for both calls, so it gives the page no hint that the
  // second one is a repeat.
  const done = { ...row, status: 'DONE', completed_at: '2026-01-01T00:00:00Z' };
  const page = await loadPage(
    { aircraft: [{ ...aircraft, ...columns }], employees: [captain], hubs: ['RKSI'] },
    {
      // The fourth letter sets the latitude, so the airports lie apart: RKPC gets 30.67, RKSI
      // 30.73 and RKPU 30.85.
      getByIcao: async (icao) => ({ icao, lat: 30 + String(icao).charCodeAt(3) / 100, lon: 126, runways: [] }),
      getById: async () => null,
      getAll: async () => [],
      getMetars: async () => [],
      getMovementProjection: () => ({ epoch: 'A', sequence: 0, aircraft: [], employees: [], aiMissions: [] }),
      complete: async () => done,
    },
  );
  page.applyMovementProjection({
    epoch: 'A',
    sequence: 1,
    aircraft: [{ ...aircraft, ...columns }],
    employees: [captain],
    aiMissions: [row],
  } as never);
  // Imported here because a static import would evaluate the module before loadPage has run.
  const { createCompletionHandlers } = await import('./missionCompletion.ts');
  const onCompleted = vi.fn();
  const { handleAiComplete } = createCompletionHandlers(onCompleted);
  await handleAiComplete(row);
  await handleAiComplete(row);
  expect(onCompleted).toHaveBeenCalledOnce();
  return page.usePlayerStore.getState().aircraft[0];
};

test('a hired crew’s mission from an old save ends only once, and leaves the aircraft at the destination', async () => {
  // 200 nm at 120 kt take 1.67 hours, so 10 hours become about 11.67. With precision 0, closeTo
  // accepts any difference below 0.5.
  expect(await end({})).toMatchObject({
    ai_status: 'IDLE',
    parked_icao: 'RKPU',
    mission_count: 4,
    hobbs_hours: expect.closeTo(12, 0),
  });
});

test('after its mission, an aircraft flies to the hub if the player has requested this', async () => {
  expect(await end({ hub_move_reserved: 1 })).toMatchObject({
    ai_status: 'TRANSIT',
    transit_from_icao: 'RKPU',
    transit_to_icao: 'RKSI',
  });
});

test('an aircraft that has reached the end of its service life is grounded after its mission', async () => {
  // Half an hour of life is less than the 1.67 hours of the flight.
  expect(await end({ remaining_life_hours: 0.5 })).toMatchObject({ ai_status: 'GROUNDED', parked_icao: 'RKPU' });
});
