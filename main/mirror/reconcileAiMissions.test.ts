/*
 * Runs planning and writing together on a save: `planAiReconcile` compares its missions with the
 * server's sessions, and `applyAiReconcile` carries out the plan. Each `apply` plans anew from the
 * current rows, so a repeated call shows whether a second run would change anything. The last test
 * checks that a plan that can't be carried out leaves the missions as they were.
 */
import { expect, test } from 'vitest';
import { exampleCrewMissionPayReceipt as receipt } from '../../rules/autonomous/testCrewMissionPayReceipt.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { ServerCrewMission } from '../../rules/records/server/autonomousCalls.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { planAiReconcile } from './compareCrewMissionsWithServer.ts';
import { applyAiReconcile } from './reconcileAiMissions.ts';

const now = '2026-01-01T00:00:00.000Z';
/**
 * Some defaults exercise the conversions: the reward 900.4 is rounded to 900, the speed 0 is
 * replaced by 100, and `started_at` has to become an ISO time.
 */
const sessionOf = (changes: Partial<ServerCrewMission> = {}): ServerCrewMission => ({
  session_id: 'new',
  aircraft_instance_id: 'a',
  pilot_instance_id: 'p',
  copilot_instance_id: null,
  status: 'ACTIVE',
  dep_icao: 'RKSI',
  arr_icao: 'RKPC',
  mission_type: 'PAX',
  distance_nm: 238,
  total_sec: 3600,
  anchor_elapsed_sec: 1200,
  started_at: '2025-12-31 23:00:00',
  completed_at: null,
  reward_snapshot: { estimated_reward: 900.4, cruise_speed_kts: 0, load_factor: 0.9, cargo_capacity_kg: 100 },
  ...changes,
});

/** Creates a save with aircraft 1, its captain and the `known` missions. The returned `apply` updates them from `sessions`. */
const reconcile = (known: readonly Partial<AiMissionRow>[], sessions: readonly ServerCrewMission[]) => {
  const { gameState: db, read } = createSaveWithSimulatedPage();
  // The aircraft starts as 'ON_MISSION_AI', so the cases in which its mission ends can show that
  // it is released.
  db.exec(`
    INSERT INTO owned_aircraft (id, aircraft_id, status, ai_status, server_instance_id) VALUES (1, 'SP002', '대기중', 'ON_MISSION_AI', 'a');
    INSERT INTO hired_employees (hired_id, employee_id, role, current_rating, server_instance_id) VALUES (7, 'PLT001', 'PILOT', '', 'p')`);
  // Route, distance and speed differ from those in `sessionOf`, so it shows when the server's
  // values are written over them.
  const insert =
    db.prepare(`INSERT INTO ai_missions (pilot_hired_id, aircraft_own_id, aircraft_id, from_icao, to_icao, mission_type,
    distance_nm, reward, cruise_speed_kts, total_sec, started_at, elapsed_sec, status, server_session_id)
    VALUES (7, 1, 'SP002', 'A', 'B', 'PAX', 1, 0, 1, 3600, '', @elapsed_sec, @status, @server_session_id)`);
  for (const row of known) insert.run({ elapsed_sec: 0, status: 'ACTIVE', server_session_id: null, ...row });
  const missions = () => db.prepare<[], AiMissionRow>('SELECT * FROM ai_missions').all();
  // Only 'a' and 'p' are known. Any other server id in a session can't be matched to a local row.
  const ids = { aircraft: new Map([['a', 1]]), employees: new Map([['p', 7]]) };
  const apply = () => applyAiReconcile(db, planAiReconcile(missions(), sessions, ids), sessions, now);
  return { apply, missions, aircraft: () => read('SELECT ai_status, mission_count FROM owned_aircraft') };
};

const flying = { ai_status: 'ON_MISSION_AI', mission_count: 0 };
// After the title come the save's missions, the server's sessions, the expected missions and the
// expected aircraft. In the completed case, the reward 800 can't come from the session's estimate,
// which would give 900.
test.each<[string, Partial<AiMissionRow>[], ServerCrewMission[], Partial<AiMissionRow>[], object]>([
  [
    'a mission that the save lacks is added',
    [],
    [sessionOf()],
    [{ server_session_id: 'new', elapsed_sec: 1200, reward: 900, cruise_speed_kts: 100, started_at: '2025-12-31T23:00:00.000Z' }],
    flying,
  ],
  [
    'a mission without a session id gets the id from the server',
    [{}],
    [sessionOf()],
    [{ id: 1, server_session_id: 'new' }],
    flying,
  ],
  [
    "progress that the server doesn't know yet stays",
    [{ server_session_id: 'new', elapsed_sec: 1500 }],
    [sessionOf()],
    [{ elapsed_sec: 1500, to_icao: 'RKPC' }],
    flying,
  ],
  [
    'a new mission replaces a cancelled one',
    [{ server_session_id: 'old' }],
    [sessionOf({ session_id: 'old', status: 'CANCELLED' }), sessionOf()],
    [{ server_session_id: 'new', status: 'ACTIVE' }],
    flying,
  ],
  [
    'a completed mission is paid and counted once',
    [{ server_session_id: 'new' }],
    [sessionOf({ status: 'COMPLETED', completed_at: now, completion_receipt: receipt })],
    [{ status: 'DONE', reward: 800, completed_at: now }],
    { ai_status: 'IDLE', mission_count: 1 },
  ],
  ["a mission that the server doesn't have is deleted", [{}], [], [], { ai_status: 'IDLE', mission_count: 0 }],
])("the save's autonomous missions are updated from the server: %s", (_, known, sessions, expected, aircraft) => {
  const save = reconcile(known, sessions);
  save.apply();
  // The second run must not count the completed mission again: `mission_count` stays 1.
  save.apply();
  // Comparing whole arrays also checks the number of rows, so a deleted mission can't remain
  // unnoticed.
  expect(save.missions()).toEqual(expected.map((row) => expect.objectContaining(row)));
  expect(save.aircraft()).toEqual([aircraft]);
});

test("if the server lists a mission whose captain the save lacks, the save's missions don't change", () => {
  // The server doesn't list 'old', so a plan that was carried out even partly could have deleted
  // it.
  const save = reconcile([{ server_session_id: 'old' }], [sessionOf({ pilot_instance_id: 'stranger' })]);
  const before = save.missions();
  expect(save.apply).toThrow('AI_RECONCILE_UNMAPPED:new');
  expect(save.missions()).toEqual(before);
});
