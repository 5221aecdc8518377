import { beforeEach, expect, test, vi } from 'vitest';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';

const error = vi.spyOn(console, 'error');
let page: ReturnType<typeof createSaveWithSimulatedPage>;
beforeEach(() => {
  error.mockReset().mockReturnValue(undefined);
  page = createSaveWithSimulatedPage();
  page.gameState.exec(`
    INSERT INTO user_status (id, company_name) VALUES (1, 'Old Wings');
    INSERT INTO hubs (icao) VALUES ('RKSS');
    INSERT INTO owned_aircraft (aircraft_id, registration) VALUES ('AL021', 'HL7000');
    INSERT INTO game_progress VALUES ('wl_craft_C172', 'text');
    INSERT INTO emails (type, from_name, subject, body, created_at, server_reward_mail_id, attached_special_currency) VALUES
      ('NOTICE', '', '', '', '', 'notice', NULL), ('REWARD', '', '', '', '', 'reward', 5)`);
  page.flightLog.exec(`
    INSERT INTO flight_log (dep) VALUES ('RKSS'); INSERT INTO transaction_log (type) VALUES ('TRAVEL');
    INSERT INTO settlement_log (total) VALUES (1); INSERT INTO gacha_log DEFAULT VALUES;
    INSERT INTO net_worth_history (date, net_worth) VALUES ('2026-01-01', 1)`);
});

const newGame = (params: unknown) => page.sync('gamestate:new-game-sync', params);
const count = (db: typeof page.gameState, table: string) => db.prepare(`SELECT COUNT(*) FROM ${table}`).pluck().get();

test.each([
  ['once', false, 100_000, 1],
  ['twice, at a small airport', true, 110_000, 2],
])(
  'a company has one hub, one aircraft and one employee after the player has started a new game %s',
  (_name, isSmall, balance, times) => {
    for (let time = 0; time < times; time += 1) expect(newGame({ hubIcao: 'rjtt', isSmall })).toEqual({ ok: true });

    expect(page.read('SELECT * FROM user_status')).toMatchObject([
      { id: 1, company_name: 'My Airline', balance, current_airport_icao: 'RJTT', created_at: '2024-01-01', tutorial_step: 0 },
    ]);
    expect(page.read('SELECT icao FROM hubs')).toEqual([{ icao: 'RJTT' }]);
    const registration = expect.stringMatching(/^HL[1-9]\d{3}$/);
    expect(page.read('SELECT * FROM owned_aircraft')).toMatchObject([
      { aircraft_id: 'SP002', registration, parked_icao: 'RJTT', ai_status: 'AWAITING_APPROVAL', last_maintenance_at: '0.00' },
    ]);
    expect(page.read('SELECT * FROM hired_employees')).toMatchObject([
      { employee_id: 'HRM005', status: 'ASSIGNED', loyalty: 80, assigned_icao: 'RJTT', location_icao: 'RJTT' },
    ]);
  },
);

test("a new game deletes the old company's logs and mails, but not what the page has stored in `game_progress`", () => {
  page.gameState.exec('DROP TABLE used_aircraft_market');
  expect(newGame({ hubIcao: 'RJTT' })).toEqual({ ok: true });
  const logs = ['flight_log', 'transaction_log', 'settlement_log', 'gacha_log', 'net_worth_history'];
  expect(logs.map((table) => count(page.flightLog, table))).toEqual([0, 0, 0, 0, 0]);
  expect(count(page.gameState, 'emails')).toBe(0);
  expect(count(page.gameState, 'game_progress')).toBe(1);
  expect(page.read('SELECT * FROM deleted_server_notices')).toEqual([{ campaign_id: 'notice' }]);
});

test.each([
  ['without a hub', { hubIcao: '' }, '', 'hubIcao is required'],
  ['without any data', null, '', 'hubIcao is required'],
  ['with a number for a hub', { hubIcao: 5 }, '', 'hubIcao is no text'],
  [
    'that fails half-way',
    { hubIcao: 'RJTT' },
    "CREATE TRIGGER broken BEFORE INSERT ON hubs BEGIN SELECT RAISE(ABORT, 'no space'); END",
    'no space',
  ],
])(
  'when a request for a new game is invalid or fails, the old company stays as it was (a request %s)',
  (_name, params, before, message) => {
    page.gameState.exec(before);
    expect(newGame(params)).toEqual({ ok: false, error: message });
    expect(page.read('SELECT company_name FROM user_status')).toEqual([{ company_name: 'Old Wings' }]);
    expect([
      count(page.gameState, 'emails'),
      count(page.gameState, 'owned_aircraft'),
      count(page.flightLog, 'flight_log'),
    ]).toEqual([2, 1, 1]);
  },
);

test("a company is founded even when its first aircraft can't be stored", () => {
  page.gameState.exec("CREATE TRIGGER broken BEFORE INSERT ON owned_aircraft BEGIN SELECT RAISE(ABORT, 'refused'); END");
  expect(newGame({ hubIcao: 'RJTT' })).toEqual({ ok: true });
  expect(error).toHaveBeenCalledExactlyOnceWith('[NewGame] SP002:', expect.any(Error));
  expect([count(page.gameState, 'owned_aircraft'), count(page.gameState, 'hired_employees')]).toEqual([0, 1]);
});
