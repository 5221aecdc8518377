import { beforeEach, expect, test, vi } from 'vitest';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';

const warn = vi.spyOn(console, 'warn');
let page: ReturnType<typeof createSaveWithSimulatedPage>;
beforeEach(() => {
  warn.mockReset().mockReturnValue(undefined);
  page = createSaveWithSimulatedPage();
});

const mission = {
  pilot_hired_id: 7,
  aircraft_own_id: 1,
  aircraft_id: 'SP002',
  from_icao: 'RKSS',
  to_icao: 'RKPC',
  mission_type: 'PAX',
  distance_nm: 240,
  reward: 900,
  cruise_speed_kts: 110,
  total_sec: 7200,
};
const amounts = {
  base_reward: 800,
  level_bonus: 10,
  region_bonus: 20,
  continent_bonus: 0,
  weather_bonus: 0,
  pilot_skill_bonus: 5,
};
const settlement = { ...amounts, dispatcher_skill_bonus: 0, fuel_cost: 1000, net_earned: -165, captain_xp: 12, copilot_xp: 0 };
const receipt = (change: object = {}) =>
  JSON.stringify({ version: 1, sessionId: 's1', settlement: { ...settlement, ...change } });
/** Stores "s1" as the server's id of mission 1, and sets the given columns. */
const link = (columns: string) => page.gameState.exec(`UPDATE ai_missions SET server_session_id = 's1', ${columns} WHERE id = 1`);

test('an aircraft flies one mission at a time', () => {
  expect(page.request('ai:upsert', mission)).toBe(1);
  expect(page.request('ai:upsert', mission)).toBeNull();
  expect(page.request('ai:upsert', { ...mission, aircraft_own_id: 2, reward: undefined })).toBeNull();
  expect(page.request('ai:upsert', { ...mission, aircraft_own_id: 2, total_sec: null })).toBeNull();
  expect(page.request('ai:get-active')).toMatchObject([
    { id: 1, status: 'ACTIVE', elapsed_sec: 0, started_at: '2024-01-01T00:00:00.000Z', server_session_id: null },
  ]);
  expect(page.request('ai:upsert', { id: 1, elapsed_sec: 60 })).toBe(1);
  expect(page.request('ai:upsert', { id: 99, elapsed_sec: 60 })).toBe(99);
  expect(page.request('ai:get-active')).toMatchObject([{ elapsed_sec: 60 }]);
});

test("the page can set a mission's pay only if the mission doesn't exist on the server", () => {
  page.request('ai:upsert', mission);
  const result = { id: 1, reward: 1200, base_amt: 1100, lv15_amt: null };
  expect(page.request('ai:complete', result)).toMatchObject({
    status: 'DONE',
    reward: 1200,
    base_amt: 1100,
    lv15_amt: 0,
    d02_pct: null,
  });

  link("status = 'ACTIVE', reward = 1");
  expect(page.request('ai:complete', result)).toBeNull();
  link("status = 'DONE'");
  expect(page.request('ai:complete', { ...result, server_session_id: 's2' })).toBeNull();
  expect(page.request('ai:complete', result)).toMatchObject({ reward: 1 });
});

test.each([
  [7, 7],
  [0, null],
  [-1, null],
  [2.5, null],
])("a paid mission stores its dispatcher's id only if the id is valid (id: %d, stored id: %s)", (d02_hired_id, stored) => {
  page.request('ai:upsert', mission);
  link(`status = 'DONE', completion_receipt_json = '${receipt()}'`);
  const completed = page.request('ai:complete', { id: 1, reward: 5, server_session_id: 's1', d02_hired_id });
  expect(completed).toMatchObject({
    reward: -165,
    base_amt: 800,
    fuel_amt: 1000,
    xpGained: 12,
    copilotXpGained: 0,
    d02_hired_id: stored,
  });
});

test.each([
  ['complete', receipt(), { reward: -165, base_amt: 800, fuel_amt: 1000, xpGained: 12 }],
  ['with a negative cost', receipt({ fuel_cost: -1 }), { reward: 900, base_amt: null, fuel_amt: null }],
  ['with a fraction of an experience point', receipt({ captain_xp: 1.5 }), { reward: 900, base_amt: null, fuel_amt: null }],
  ['for another mission', receipt().replace('s1', 's2'), { reward: 900, base_amt: null, fuel_amt: null }],
  ['cut off in the middle', receipt().slice(0, 40), { reward: 900, base_amt: null, fuel_amt: null }],
])("a finished mission's pay is read only from a valid receipt (receipt: %s)", (_name, stored, shown) => {
  page.request('ai:upsert', mission);
  link(`status = 'DONE', base_amt = 1, fuel_amt = 1, completion_receipt_json = '${stored}'`);
  expect(page.request('ai:get-done')).toMatchObject([shown]);
});

test('a finished mission is listed for 30 days, or forever if its end time is unreadable', () => {
  for (const aircraft_own_id of [1, 2, 3, 4]) page.request('ai:upsert', { ...mission, aircraft_own_id });
  page.gameState.exec(`UPDATE ai_missions SET status = 'DONE', completed_at =
    CASE id WHEN 1 THEN datetime('now', '-31 days') WHEN 2 THEN datetime('now', '-29 days') WHEN 3 THEN 'long ago' END`);
  expect(page.request('ai:get-done')).toMatchObject([{ id: 2 }, { id: 3 }, { id: 4 }]);
});

test("a mission in the save is found by its aircraft and the server's id for the mission", () => {
  page.request('ai:upsert', mission);
  link("status = 'ACTIVE'");
  const find = (aircraft_own_id: number, sessionId: unknown) =>
    page.request('ai:finalize-dispatch', { aircraft_own_id }, sessionId);
  expect([find(1, 's1'), find(2, 's1'), find(1, 's2'), find(1, ''), find(1, null)]).toEqual([1, null, null, null, null]);
});

test("cancelling a pilot's missions deletes the one in progress, and keeps the finished ones", () => {
  page.request('ai:upsert', { ...mission, status: 'DONE' });
  page.request('ai:upsert', mission);
  page.request('ai:upsert', { ...mission, aircraft_own_id: 2, pilot_hired_id: 8 });
  page.request('ai:cancel-pilot', 7);
  expect(page.read('SELECT id FROM ai_missions')).toEqual([{ id: 1 }, { id: 3 }]);
  page.request('ai:delete', 1);
  expect(page.read('SELECT id FROM ai_missions')).toEqual([{ id: 3 }]);
});

test("today's flights are those since midnight in the player's time zone", () => {
  const now = new Date(page.clock.now());
  const [today, tomorrow] = [0, 1].map((days) => new Date(now.getFullYear(), now.getMonth(), now.getDate() + days).getTime());
  const flights = [Number(today) - 1, Number(today), Number(tomorrow) - 1, Number(tomorrow)].map((time) =>
    new Date(time).toISOString(),
  );
  page.gameState.exec("INSERT INTO owned_aircraft (id, server_instance_id) VALUES (1, 'a'), (2, 'b')");
  const insert = page.gameState.prepare("INSERT INTO ai_flight_history VALUES (?, 'a', 'RKSS', 'RKPC', ?)");
  for (const [i, completedAt] of flights.entries()) insert.run(`s${i}`, completedAt);
  const ids = (aircraft: unknown) =>
    (page.request('ai:get-flight-history', aircraft) as { session_id: string }[]).map((row) => row.session_id);
  expect(ids(1)).toEqual(['s1', 's2']);
  expect([ids(2), ids(0), ids('1'), ids(null)]).toEqual([[], [], [], []]);
});
