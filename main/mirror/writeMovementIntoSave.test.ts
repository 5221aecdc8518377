import { describe, expect, test, vi } from 'vitest';
import { exampleCrewMissionPayReceipt as settlement } from '../../rules/autonomous/testCrewMissionPayReceipt.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { ServerMovement } from '../../rules/records/server/company.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { insertMirrorRow } from './mirrorRows.ts';
import { commitMovementProjection, type MovementCommitInput } from './writeMovementIntoSave.ts';

const now = parseServerTimeMs('2026-01-01');

/** Creates a save with one aircraft at the hub, and a hired crew's active mission whose `server_session_id` is "s". */
const createSave = (changes: Partial<OwnedAircraftRow> = {}) => {
  const { gameState: db, read } = createSaveWithSimulatedPage();
  db.exec("INSERT INTO user_status (id, current_airport_icao) VALUES (1, 'RKPC'); INSERT INTO hubs (icao) VALUES ('RKSI')");
  insertMirrorRow(db, 'owned_aircraft', {
    id: 1,
    aircraft_id: 'SP002',
    status: '대기중',
    ai_status: 'ON_MISSION_AI',
    parked_icao: 'RKSI',
    server_instance_id: 'a',
    remaining_life_hours: 50,
    ...changes,
  });
  db.exec(`INSERT INTO ai_missions (pilot_hired_id, aircraft_own_id, aircraft_id, from_icao, to_icao, mission_type, distance_nm,
    reward, cruise_speed_kts, total_sec, started_at, server_session_id) VALUES (1, 1, 'SP002', 'RKPC', 'RKSI', 'PAX', 238, 0, 100,
    10, '', 's')`);
  const commit = (input: MovementCommitInput) => commitMovementProjection(db, input, now);
  const aircraft = () => (read('SELECT * FROM owned_aircraft') as [OwnedAircraftRow])[0];
  return { commit, read, aircraft };
};

test("if the server reports a movement of an unknown aircraft or employee, the save doesn't change", () => {
  const { commit, read } = createSave();
  const place = (instance_id: string) => ({ instance_id, location_icao: 'RKSS' });
  const movement: ServerMovement = {
    cause: 'TRAVEL',
    destination_icao: 'RKSS',
    user: { current_airport_icao: 'RKSS' },
    aircraft: ['a', 'b', 'c'].map(place),
    employees: [place('p')],
  };
  expect(() => commit({ movement })).toThrow('MOVEMENT_PROJECTION_UNMAPPED:aircraft=b,c;employees=p');
  expect(read('SELECT current_airport_icao, parked_icao FROM user_status, owned_aircraft')).toEqual([
    { current_airport_icao: 'RKPC', parked_icao: 'RKSI' },
  ]);
});

describe("the state of an aircraft decides what happens to it after a hired crew's mission", () => {
  const done = { sessionId: 's', state: 'DONE', settlement } as const;
  test.each<[string, Partial<OwnedAircraftRow>, MovementCommitInput, Partial<OwnedAircraftRow>]>([
    ['looks for the next mission', {}, {}, { ai_status: 'IDLE', mission_count: 1 }],
    ['waits if the player wanted that', { wait_after_mission: 1 }, {}, { ai_status: 'AWAITING_APPROVAL', wait_after_mission: 0 }],
    ['waits if its maintenance is overdue', {}, { maintenanceOverdue: () => true }, { ai_status: 'AWAITING_APPROVAL' }],
    ['waits if its lease has expired', { lease_due_at: '2025-12-31T00:00:00Z' }, {}, { ai_status: 'AWAITING_APPROVAL' }],
    [
      'is grounded if it is worn out',
      { remaining_life_hours: 0, hub_move_reserved: 1 },
      {},
      { ai_status: 'GROUNDED', hub_move_reserved: 0 },
    ],
    [
      'still has to return to the hub if the player has ordered that',
      { hub_move_reserved: 1 },
      {},
      { ai_status: 'AWAITING_APPROVAL', hub_move_reserved: 1 },
    ],
  ])("after a hired crew's mission, its aircraft flies again, waits or is grounded: it %s", (_, changes, services, expected) => {
    const { commit, aircraft, read } = createSave(changes);
    const onWaitAfterMission = vi.fn();
    commit({ ...services, endedSessions: [done], onWaitAfterMission });
    expect(aircraft()).toMatchObject(expected);
    expect(onWaitAfterMission.mock.calls).toEqual(changes.wait_after_mission ? [[1, 's']] : []);
    expect(read('SELECT status, reward FROM ai_missions')).toEqual([{ status: 'DONE', reward: 800 }]);
    commit({ ...services, endedSessions: [done] });
    expect(aircraft().mission_count).toBe(1);
  });

  test.each([
    ["doesn't have to move if it is already there", 'RKSI', 0],
    ['still has to move if the server says that it is elsewhere', 'RKPC', 1],
  ])(
    'after its mission, an aircraft that the player has ordered to the hub moves only if it is elsewhere (the aircraft %s)',
    (_, location_icao, hub_move_reserved) => {
      const { commit, aircraft } = createSave({ hub_move_reserved: 1 });
      const onReservedHubReturn = vi.fn();
      const server = { instance_id: 'a', location_icao, transit_to_icao: null };
      commit({ aircraft: [server], endedSessions: [done], onReservedHubReturn });
      expect(aircraft()).toMatchObject({ ai_status: 'AWAITING_APPROVAL', hub_move_reserved });
      expect(onReservedHubReturn).toHaveBeenCalledTimes(1 - hub_move_reserved);
    },
  );
});

test("a cancelled mission is deleted, and its aircraft waits for the player's approval", () => {
  const { commit, aircraft, read } = createSave({ hub_move_reserved: 1 });
  commit({ endedSessions: [{ sessionId: 's', state: 'REMOVE' }] });
  expect(aircraft()).toMatchObject({ ai_status: 'AWAITING_APPROVAL', hub_move_reserved: 0 });
  expect(read('SELECT * FROM ai_missions')).toEqual([]);
});
