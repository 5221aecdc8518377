/*
 * Checks the calls about the save from the page's side: each test sends requests through a
 * simulated page and then reads the tables or the next answer. SQL run directly on the databases
 * sets up states that the page can't create itself, and triggers make single writes fail. The save
 * is rebuilt before each test, so ids and balances start from the same rows. Calls that may change
 * the mission's crew or aircraft answer with a promise and are awaited where the result matters,
 * while the others answer at once.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { ActiveMission, CrewSnapshot } from '../../../rules/records/mission.ts';
import { createSaveWithSimulatedPage } from '../../shell/testSaveWithSimulatedPage.ts';

/**
 * Both spies live as long as the module, so their recorded calls have to be cleared before each
 * test.
 */
const warn = vi.spyOn(console, 'warn');
const error = vi.spyOn(console, 'error');
let page: ReturnType<typeof createSaveWithSimulatedPage>;

/** Only aircraft 1 exists on the server. Pilot 7 is assigned to it, and pilot 8 to no aircraft. */
beforeEach(() => {
  // The reset forgets earlier calls and also the return value, which is therefore set again to
  // keep the console silent.
  for (const output of [warn, error]) output.mockReset().mockReturnValue(undefined);
  page = createSaveWithSimulatedPage();
  page.gameState.exec(`
    INSERT INTO user_status (id, company_name, balance) VALUES (1, 'Old Wings', 500);
    INSERT INTO owned_aircraft (id, aircraft_id, name, size, status, ai_status, server_instance_id) VALUES
      (1, 'AL022', 'Old name', 'heavy', '대기중', 'IDLE', 'server-1'),
      (2, 'SP002', 'Skyhawk', 'small', '대기중', 'IDLE', NULL),
      (3, 'SP002', 'Skyhawk', 'small', '대기중', 'MAINTENANCE', NULL);
    INSERT INTO hired_employees (hired_id, employee_id, role, status, current_rating, assigned_aircraft_id) VALUES
      (7, 'PLT001', 'PILOT', 'ASSIGNED', 'Single', 1), (8, 'PLT002', 'PILOT', 'UNASSIGNED', 'Single', NULL);
  `);
});

/**
 * Writes the player's mission straight into the save. By default it uses aircraft 1 with pilot 7
 * as captain, and fields in `mission` override that. The phase has a column of its own and isn't
 * part of the JSON. No WHERE is needed, because user_status has a single row.
 */
const storeMission = (mission: Partial<ActiveMission>, phase = 'IDLE'): void => {
  page.gameState
    .prepare('UPDATE user_status SET active_mission_json = ?, active_mission_phase = ?')
    .run(JSON.stringify({ id: 'm1', token: 'offer', selectedAircraftId: 1, captainHiredId: 7, ...mission }), phase);
};

test.each([
  [
    { company_name: 'New Wings', balance: 9 },
    true,
    { company_name: 'New Wings', balance: 500 },
    '서버 권위 컬럼 쓰기 차단: balance',
  ],
  [{ balance: 9 }, false, { company_name: 'Old Wings', balance: 500 }, '서버 권위 컬럼 쓰기 차단: balance'],
  [{ cloud_synced_revision: 9 }, false, { cloud_synced_revision: 0 }, '알 수 없는 컬럼 차단: cloud_synced_revision'],
  [{ 'company_name = 1, balance': 9 }, false, { balance: 500 }, '알 수 없는 컬럼 차단: company_name = 1, balance'],
])(
  "when the page saves the player's data %j, only the fields that the page is allowed to write are stored",
  (fields, written, stored, line) => {
    // The answer is true as soon as one field was stored. In the first case the name is written
    // although the balance beside it is blocked, while a request with nothing but blocked fields
    // gives false.
    expect(page.request('gamestate:save-user', fields)).toBe(written);
    expect(page.read('SELECT * FROM user_status')).toMatchObject([stored]);
    // Joins the arguments of each call and compares the full list, so exactly one line may appear,
    // whether as a warning or as an error.
    expect([...warn.mock.calls, ...error.mock.calls].map((words) => words.join(' '))).toEqual([`[gamestate:save-user] ${line}`]);
  },
);

// Each request releases the aircraft flown before it. Switching from 2 to 3 sends aircraft 2 from
// IDLE to AWAITING_APPROVAL, and giving up 3 leaves it in MAINTENANCE. Aircraft 1 was never flown
// by the player and keeps IDLE.
test('an aircraft that the player no longer flies stays in maintenance, or waits until the player lets a hired crew fly it', async () => {
  await page.request('gamestate:save-user', { assigned_aircraft_id: 2 });
  await page.request('gamestate:save-user', { assigned_aircraft_id: 3 });
  await page.request('gamestate:save-user', { assigned_aircraft_id: null });
  expect(page.read('SELECT ai_status FROM owned_aircraft')).toEqual([
    { ai_status: 'IDLE' },
    { ai_status: 'AWAITING_APPROVAL' },
    { ai_status: 'MAINTENANCE' },
  ]);
});

// Each row gives the requested aircraft id, SQL that prepares the obstacle, and the expected error
// code. In the last row, RAISE(IGNORE) skips the update without an SQL error, so the failed
// release can only be noticed by the number of changed rows.
test.each([
  ['aircraft id 0', 0, '', 'INVALID_PLAYER_AIRCRAFT_ID'],
  ['an aircraft id that is a string', '3', '', 'INVALID_PLAYER_AIRCRAFT_ID'],
  ['an aircraft that is being moved', 1, "UPDATE owned_aircraft SET transit_to_icao = 'RKSI'", 'HUB_RETURN_PENDING'],
  [
    'the present aircraft while it is being moved',
    2,
    "UPDATE owned_aircraft SET transit_to_icao = 'RKSI', server_instance_id = 'server-' || id",
    'HUB_RETURN_PENDING',
  ],
  ['an aircraft about to depart', 3, "UPDATE owned_aircraft SET ai_status = 'DISPATCH_COUNTDOWN' WHERE id = 3", 'CREW_LOCKED'],
  [
    "another aircraft while the present one can't be released",
    3,
    'CREATE TRIGGER held BEFORE UPDATE ON owned_aircraft BEGIN SELECT RAISE(IGNORE); END',
    'PLAYER_AIRCRAFT_RELEASE_STALE',
  ],
])(
  "when the player can't switch to an aircraft, the request is refused, and nothing changes (a request for %s)",
  async (_name, id, before, code) => {
    // Aircraft 2 becomes the present one before the obstacle is set up, so the trigger of the last
    // row, which watches owned_aircraft, doesn't affect this assignment.
    page.gameState.exec(`UPDATE user_status SET assigned_aircraft_id = 2; ${before}`);
    // The harmless new company name travels with the refused switch, to show that the request is
    // stored as a whole or not at all.
    const write = page.request('gamestate:save-user', { assigned_aircraft_id: id, company_name: 'New Wings' });
    await expect(write).rejects.toThrow(code);
    expect(page.read('SELECT company_name, assigned_aircraft_id FROM user_status')).toEqual([
      { company_name: 'Old Wings', assigned_aircraft_id: 2 },
    ]);
  },
);

/**
 * Pilot 7 is the captain of the mission that storeMission writes, so a strike would take the
 * captain away.
 */
const striking = ['gamestate:upsert-employee', { hired_id: 7, status: 'STRIKE' }] as const;
/**
 * Puts a pilot into the second seat of aircraft 1, the mission's aircraft. This counts as a crew
 * change even though pilot 8 isn't part of the mission yet.
 */
const takingSeat = { assigned_aircraft_id: 1, pilot_slot: 'COPILOT', status: 'ASSIGNED' };
// The second value is either the expected error code or true for a change that goes through. The
// lock holds before the departure and during the flight, and it ends with COMPLETED. Check rides,
// loyalty and pilots outside the mission aren't locked.
test.each([
  ['the captain during the flight', 'CREW_LOCKED', 'IN_FLIGHT', {}, striking],
  ['the captain before the departure', 'CREW_LOCKED', 'IDLE', {}, ['gamestate:delete-employee', 7]],
  ['the copilot before the departure', 'CREW_LOCKED', 'IDLE', {}, ['gamestate:assign-pilot', { hired_id: 8, ...takingSeat }]],
  ["the mission's aircraft", 'CREW_LOCKED', 'IDLE', {}, ['gamestate:delete-aircraft', 1]],
  ['the captain after the arrival', true, 'COMPLETED', {}, striking],
  ['the captain during a check ride', true, 'IN_FLIGHT', { isCheckRide: true }, striking],
  ["the captain's loyalty during the flight", true, 'IN_FLIGHT', {}, ['gamestate:upsert-employee', { hired_id: 7, loyalty: 50 }]],
  [
    'a pilot outside the mission',
    true,
    'IN_FLIGHT',
    {},
    ['gamestate:assign-staff', { hired_id: 8, assigned_icao: 'RKSI', status: 'ASSIGNED' }],
  ],
] as const)(
  "the pilots and the aircraft of the player's mission can't be changed while the mission needs them (changed: %s, result: %s)",
  async (_name, outcome, phase, mission, [channel, argument]) => {
    storeMission(mission, phase);
    const before = page.read('SELECT * FROM hired_employees');
    // Promise.resolve gives plain answers and promises the same form, so one assertion fits all
    // channels.
    const write = Promise.resolve(page.request(channel, argument));
    if (outcome === true) await expect(write).resolves.toBe(true);
    else await expect(write).rejects.toThrow(outcome);
    // The staff table must differ exactly when the change was allowed. A refused request therefore
    // may not leave even a partial change behind.
    expect(JSON.stringify(page.read('SELECT * FROM hired_employees')) === JSON.stringify(before)).toBe(outcome !== true);
  },
);

// For an aircraft in maintenance, deletion normally answers with the reason 'active_maintenance'.
// The lock of the player's mission is checked earlier and throws instead.
test("the aircraft of the player's mission can't be deleted, even while it is in maintenance", async () => {
  storeMission({});
  page.gameState.exec("UPDATE owned_aircraft SET status = '정비중'");
  await expect(page.request('gamestate:delete-aircraft', 1)).rejects.toThrow('CREW_LOCKED');
});

test("after a pilot of the player's mission is reassigned, the server has to accept the mission's crew again", async () => {
  // The snapshot names pilot 8 although the mission's captain is 7. Pilot 8 can therefore be
  // reassigned without hitting the crew lock, and the change still touches the mission's snapshot.
  storeMission({ crewSnapshot: { captainHiredId: 8 } as CrewSnapshot });
  const assign = () => page.request('gamestate:assign-staff', { hired_id: 8, assigned_icao: 'RKSI', status: 'ASSIGNED' });
  // Makes the update of the mission fail after the staff change has been asked for. RAISE(ABORT)
  // throws an error, unlike RAISE(IGNORE).
  page.gameState.exec("CREATE TRIGGER broken BEFORE UPDATE ON user_status BEGIN SELECT RAISE(ABORT, 'no space'); END");
  await expect(assign()).rejects.toThrow('no space');
  // Pilot 8 is still unassigned, so the staff row and the mission are written together or not at
  // all.
  expect(page.read('SELECT status FROM hired_employees WHERE hired_id = 8')).toEqual([{ status: 'UNASSIGNED' }]);
  page.gameState.exec('DROP TRIGGER broken');
  await assign();
  const [{ mission }] = page.read('SELECT active_mission_json AS mission FROM user_status') as [{ mission: string }];
  // The new snapshot follows the mission's own captain, 7, and no longer the 8 that was stored in
  // it.
  expect(JSON.parse(mission)).toMatchObject({ captainHiredId: 7, crewSnapshot: { state: 'SYNC_REQUIRED', captainHiredId: 7 } });
});

test("the pilot and the aircraft of an autonomous mission can't be deleted", async () => {
  // The row doesn't set a status, so it starts with the table's default, which counts as a running
  // mission.
  page.gameState.exec(`INSERT INTO ai_missions (pilot_hired_id, aircraft_own_id, aircraft_id, from_icao, to_icao, mission_type, distance_nm,
    reward, cruise_speed_kts, total_sec, started_at) VALUES (8, 2, 'SP002', 'RKSI', 'RKSS', 'PAX', 20, 100, 100, 600, '')`);
  // A blocked employee is reported by an error, but a blocked aircraft by an answer with a reason,
  // so the page has to handle both forms.
  await expect(page.request('gamestate:delete-employee', 8)).rejects.toThrow('CREW_IN_FLIGHT');
  expect(await page.request('gamestate:delete-aircraft', 2)).toEqual({ ok: false, reason: 'active_ai_mission' });
  page.gameState.exec("UPDATE owned_aircraft SET status = '정비중' WHERE id = 2");
  // The mission is still running here, so maintenance is the reason given when both apply.
  expect(await page.request('gamestate:delete-aircraft', 2)).toEqual({ ok: false, reason: 'active_maintenance' });
  page.gameState.exec("UPDATE owned_aircraft SET status = '대기중'; UPDATE ai_missions SET status = 'DONE'");
  expect(await page.request('gamestate:delete-aircraft', 2)).toEqual({ ok: true });
  // With the mission DONE and the maintenance over, the row is really removed and its neighbours
  // stay.
  expect(page.read('SELECT id FROM owned_aircraft')).toEqual([{ id: 1 }, { id: 3 }]);
});

// Aircraft 1 has a server_instance_id, so only its name changes, while its state and parking place
// stay as they were. Aircraft 2 has none and takes all three fields. A record without an id
// creates a new aircraft, which gets 4 as the next id after 3.
test("the page can move an aircraft only if the aircraft doesn't exist on the server", () => {
  const change = { name: 'Renamed', ai_status: 'TRANSIT', parked_icao: 'RKSS' };
  expect(page.request('gamestate:upsert-aircraft', { id: 1, ...change })).toEqual({ id: 1 });
  expect(page.request('gamestate:upsert-aircraft', { id: 2, ...change })).toEqual({ id: 2 });
  expect(page.request('gamestate:upsert-aircraft', { aircraft_id: 'SP002', ...change })).toEqual({ id: 4 });
  expect(page.read('SELECT name, ai_status, parked_icao FROM owned_aircraft WHERE id <> 3')).toEqual([
    { name: 'Renamed', ai_status: 'IDLE', parked_icao: null },
    { name: 'Renamed', ai_status: 'TRANSIT', parked_icao: 'RKSS' },
    { name: 'Renamed', ai_status: 'TRANSIT', parked_icao: 'RKSS' },
  ]);
  // The blocked column is passed to console.warn as a separate argument, so it has to be matched
  // separately.
  expect(warn).toHaveBeenCalledWith('[gamestate:upsert-aircraft] 서버 권위 컬럼 쓰기 차단:', 'parked_icao');
});

test('a new employee is stored without the values that only the server may set', async () => {
  // The grade is dropped and stays null in the row, and a loyalty of null ends up as 80 instead of
  // overwriting it with nothing. The id 9 follows pilots 7 and 8.
  const hired = { employee_id: 'PLT003', role: 'PILOT', name: 'Mina', grade: 'SSR', loyalty: null };
  expect(await page.request('gamestate:upsert-employee', hired)).toBe(9);
  expect(page.read('SELECT name, grade, loyalty FROM hired_employees WHERE hired_id = 9')).toEqual([
    { name: 'Mina', grade: null, loyalty: 80 },
  ]);
});

// Column names go into the SQL text, where they can't be bound as parameters, so unknown ones must
// be refused. `toString` is a special case: every plain object inherits that name, so looking it
// up carelessly in a list of columns kept as an object would find it.
test.each([
  ['gamestate:upsert-aircraft', { id: 1, name: 'New', 'name = 0; --': 1 }],
  ['gamestate:upsert-aircraft', { aircraft_id: 'SP002', 'name) VALUES (1); --': 1 }],
  ['gamestate:upsert-aircraft', { id: '1 OR 1', name: 'New' }],
  ['gamestate:upsert-employee', { hired_id: 7, loyalty: 1, toString: 1 }],
] as const)('a record with an unknown column or an invalid id is refused (call %s, record %j)', async (channel, row) => {
  const read = () => [page.read('SELECT * FROM owned_aircraft'), page.read('SELECT * FROM hired_employees')];
  const before = read();
  // The async wrapper turns an error thrown at once, as in the aircraft calls, into a rejection,
  // so both kinds of call fit one assertion.
  await expect(async () => page.request(channel, row)).rejects.toThrow(/UNKNOWN_COLUMN|INVALID_LOCAL_ID/);
  // The valid fields beside the bad one, such as the new name, must not have been stored either.
  expect(read()).toEqual(before);
});

test('after the page has written something, even a crew change, its next call already reads the new values', () => {
  // Nothing is awaited here on purpose. With no other crew change under way, the write has to run
  // during the call itself, or load-sync below would return old values.
  page.request('gamestate:upsert-employee', { hired_id: 8, status: 'STRIKE' });
  page.request('gamestate:assign-staff', { hired_id: 8, assigned_icao: 'RKSI', status: 'ASSIGNED' });
  page.request('gamestate:add-visited', 'RKSI');
  // Pilot 8 ends as ASSIGNED and not as STRIKE, so the two crew changes ran in the order of the
  // calls.
  expect(page.sync('gamestate:load-sync')).toMatchObject({
    visited: ['RKSI'],
    employees: [{ employee_id: 'HRM005' }, { hired_id: 7 }, { hired_id: 8, status: 'ASSIGNED', assigned_icao: 'RKSI' }],
  });
});

test('a crew change that is still waiting is dropped when another account signs in', async () => {
  let answer = (): void => undefined;
  const reply = new Promise<void>((resolve) => {
    // The promise runs this function immediately, so `answer` is the real resolver before anything
    // uses it.
    answer = resolve;
  });
  // Occupies the coordinator until `answer` is called, so the request that follows has to wait.
  page.missionCrewCoordinator.run(() => reply);
  const kept = page.request('gamestate:upsert-employee', { hired_id: 8, status: 'STRIKE' });
  answer();
  expect(await kept).toBe(true);

  // The reply is already resolved by now, but promise callbacks run only after the current
  // synchronous code. The deletion is thus still waiting when the next account signs in.
  page.missionCrewCoordinator.run(() => reply);
  const dropped = page.request('gamestate:delete-employee', 8);
  page.signIn('account:8');
  await expect(dropped).rejects.toThrow('REQUEST_CONTEXT_CHANGED');
  // The strike that was stored before the change of account remains, and the dropped deletion
  // hasn't removed the pilot.
  expect(page.read('SELECT status FROM hired_employees WHERE hired_id = 8')).toEqual([{ status: 'STRIKE' }]);
});

test('when the page starts, it gets the saved company, completed with names and capacities from the reference databases', () => {
  // These two are inserted against alphabetical order, so the answer shows that the hubs keep the
  // order in which they were added.
  page.gameState.exec("INSERT INTO hubs (icao) VALUES ('RKSS'), ('RKPC')");
  const type = page.reference.aircraft.getById('AL022');
  // For aircraft 1 the catalogue's name replaces the stored 'Old name'. Each empty object accepts
  // whatever stands at its place, but the length of the list is still checked.
  expect(page.sync('gamestate:load-sync')).toMatchObject({
    user: { company_name: 'Old Wings', language: 'ko' },
    hubs: ['RKSS', 'RKPC'],
    aircraft: [
      { name: type?.display_name, image_key: 'AL022', max_pax: type?.max_pax, cargo_capacity_kg: type?.cargo_capacity_kg },
      { name: 'Skyhawk', image_key: 'SP002', max_pax: 0, cargo_capacity_kg: 0 },
      {},
    ],

    employees: [{ employee_id: 'HRM005', name_jp: 'ユイ' }, {}, {}],
  });
  expect(page.request('gamestate:get-aircraft')).toMatchObject([{ mechanic_slot: 1, mechanic_mission_ok: 0 }, {}, {}]);

  // Without a player row the `user` key is missing altogether, whereas a missing table turns the
  // whole answer into null instead of an error.
  page.gameState.exec('DELETE FROM user_status');
  expect(page.sync('gamestate:load-sync')).not.toHaveProperty('user');
  page.gameState.exec('DROP TABLE visited_airports');
  expect(page.sync('gamestate:load-sync')).toBeNull();
});

test.each([
  [250_000, 100_500],
  [-5, 500],
  [99.9, 599],
])('a start bonus of %d dollars changes the balance from 500 to %d dollars', (amount, balance) => {
  // The bonus is limited to 0 through 100,000 and loses its fraction: 250,000 counts as 100,000,
  // -5 as 0 and 99.9 as 99, which gives 500 + 99 = 599.
  page.request('gamestate:apply-start-bonus', amount);
  expect(page.read('SELECT balance FROM user_status')).toEqual([{ balance }]);
});

test('mission offers are kept only for the 20 airports whose offers are newest', () => {
  // These offers were generated before the computer's clock was put back, so they are dated in the future.
  for (let minute = 10; minute < 32; minute += 1) {
    // Sorted by date alone, these 22 rows would count as the newest and push out all real offers.
    page.gameState.exec(`INSERT INTO airport_missions VALUES ('ZZ${minute}', '[]', '2099-01-01T00:${minute}:00.000Z')`);
  }
  // Stores 22 airports, RK10 to RK31, each a minute newer than the one before. With a limit of 20,
  // RK10 and RK11 have to go and RK12 is the oldest one left.
  for (let minute = 10; minute < 32; minute += 1) {
    page.request('gamestate:set-airport-missions', `RK${minute}`, [{ id: minute }], `2023-01-01T00:${minute}:00.000Z`);
  }
  const context = { dispatcherKey: 'd', assignedAircraftId: null };
  // The page sets the date of the offers, and its clock is slightly ahead of the main process's clock.
  page.request('gamestate:set-airport-missions', 'RK31', [], '2024-01-01T00:00:00.020Z', context);
  expect(page.request('gamestate:get-airport-missions', 'RK11')).toBeNull();
  expect(page.request('gamestate:get-airport-missions', 'RK12')).toMatchObject({ mission_json: '[{"id":12}]' });
  // Offers with a context are stored as an object that holds both, while those without one are
  // stored as a plain array, as for RK12. Readers of mission_json meet both shapes.
  expect(page.request('gamestate:get-airport-missions', 'RK31')).toMatchObject({
    mission_json: JSON.stringify({ missions: [], generationContext: context }),
  });
  page.request('gamestate:clear-airport-missions', 'RK12');
  // Of the 20 airports only RK12 was cleared, which leaves 19. The count also shows that no
  // future-dated ZZ row survived and that storing RK31 twice made no second row.
  expect(page.read('SELECT COUNT(*) AS airports FROM airport_missions')).toEqual([{ airports: 19 }]);
});

test('a new employee or aircraft never gets the id of a deleted one', async () => {
  // Pilot 8 has the highest id. A plain SQLite integer key continues from the highest existing row
  // and would hand out 8 again, so an old reference could point to a new employee.
  await page.request('gamestate:delete-employee', 8);
  expect(await page.request('gamestate:upsert-employee', { employee_id: 'PLT003', role: 'PILOT' })).toBe(9);
  page.request('gamestate:upsert-aircraft', { aircraft_id: 'SP002' });
  await page.request('gamestate:delete-aircraft', 4);
  expect(page.request('gamestate:upsert-aircraft', { aircraft_id: 'SP002' })).toEqual({ id: 5 });
});

test('several investments in the same airport are added up', () => {
  page.request('gamestate:invest-airport', 'RKSI', 100);
  page.request('gamestate:invest-airport', 'RKSI', 50);
  // The amounts add up to 100 + 50 = 150 in one row, dated by the simulated clock.
  expect(page.request('gamestate:get-airport-dev', 'RKSI')).toEqual({
    icao: 'RKSI',
    grade: 'C',
    total_invested: 150,
    last_invest_date: '2024-01-01',
  });
});

test('the weekly fees include the fees of all landings, and a parking fee for each aircraft and day', () => {
  // The aircraft cover a large one at a known airport, a small one, and one with an unrecognised
  // size and no airport. The last two cost 20 a day each.
  page.gameState.exec(`DELETE FROM owned_aircraft;
    INSERT INTO owned_aircraft (size, parked_icao) VALUES ('heavy', 'RKSI'), ('small', 'EDXX'), ('odd', NULL)`);
  // The landings lie one second before the start of the period, exactly on it, and inside it. The
  // last one belongs to an autonomous mission.
  page.flightLog.exec(`INSERT INTO flight_log (landing_fee, lighting_fee, created_at, is_ai_mission) VALUES
    (100, 10, '2023-12-24T23:59:59.000Z', 0), (200, 20, '2023-12-25T00:00:00.000Z', 0), (400, 40, '2023-12-31T00:00:00.000Z', 1)`);
  // One hour is charged as a full day of parking: 400 + 20 + 20 = 440.
  const hourAgo = '2023-12-31T23:00:00.000Z';
  // The airport database isn't open yet, so the parking fee is the same at every airport.
  expect(page.request('gamestate:calc-weekly-fees', hourAgo)).toMatchObject({ parkingFee: 440 });
  // Opens the airport database, after which the type of RKSI is known and triples the parking fee
  // there.
  page.reference.getAirportsDb();
  // The start of the period is included and the landing a second earlier isn't: 200 + 400 = 600
  // and 20 + 40 = 60. Parking runs for seven days and comes to 8,400 + 140 + 140 = 8,680.
  expect(page.request('gamestate:calc-weekly-fees', '2023-12-25T00:00:00.000Z')).toEqual({
    landingFee: 600,
    lightingFee: 60,
    parkingFee: 400 * 3 * 7 + 20 * 7 + 20 * 7,
  });
  // No landing falls into the last hour, but one day of parking is still due: 400 * 3 + 20 + 20 =
  // 1,240.
  expect(page.request('gamestate:calc-weekly-fees', hourAgo)).toEqual({ landingFee: 0, lightingFee: 0, parkingFee: 1240 });
});
