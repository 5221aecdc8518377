import { beforeEach, expect, test, vi } from 'vitest';
import { createSaveWithSimulatedPage } from '../../shell/testSaveWithSimulatedPage.ts';

const warn = vi.spyOn(console, 'warn');
let page: ReturnType<typeof createSaveWithSimulatedPage>;
beforeEach(() => {
  warn.mockReset().mockReturnValue(undefined);
  page = createSaveWithSimulatedPage();
});

const flight = (daysAgo: number, more: Readonly<Record<string, unknown>> = {}) => ({
  dep: 'RKSS',
  arr: 'RKPC',
  aircraft_id: 'SP002',
  created_at: new Date(Date.now() - daysAgo * 86_400_000).toISOString(),
  ...more,
});

test.each([
  ['flightlog:add-flight', 'flight_log', { dep: 'RKSI', 'arr) VALUES (1,2); --': 1 }],
  ['flightlog:add-flight', 'flight_log', {}],
  ['flightlog:add-gacha', 'gacha_log', { employee: 'PLT001' }],
  ['flightlog:add-settlement', 'settlement_log', { total: 1, note: '' }],
] as const)(
  'the flight log refuses an entry that has an unknown column or no columns at all (call %s, table %s, entry %j)',
  (channel, table, entry) => {
    expect(() => page.request(channel, entry)).toThrow(/UNKNOWN_COLUMN|NO_COLUMNS/);
    expect(page.flightLog.prepare(`SELECT * FROM ${table}`).all()).toEqual([]);
  },
);

test('when the page sends the same transaction twice, one ledger entry is stored, with the more detailed description', () => {
  const add = (entry: Readonly<Record<string, unknown>>) => page.request('flightlog:add-transaction', entry);
  const reply = { type: 'TRAVEL', amount: -50, description: 'RKSI', source_key: 'request:1' };
  expect(add(reply)).toBe(true);
  expect(add({ ...reply, type: 'TRAVEL_FUEL', description: 'RKSS → RKSI' })).toBe(true);
  expect(add({ ...reply, type: 'TRAVEL_FUEL', description: '' })).toBe(true);
  expect(add({ ...reply, amount: -60, description: 'another amount' })).toBe(true);
  expect(add({ ...reply, amount: 0, source_key: 'request:2' })).toBe(true);
  for (const id of [1, 2]) expect(add({ type: 'SETTLEMENT', amount: -id, source_key: null })).toBe(true);
  expect(add({ type: 'SETTLEMENT', amount: -1, sum: 1 })).toBe(false);
  expect(warn).toHaveBeenCalledExactlyOnceWith('[cash-history] local history write failed', expect.any(Error));
  expect(page.flightLog.prepare('SELECT type, amount, description FROM transaction_log').raw().all()).toEqual([
    ['TRAVEL_FUEL', -50, 'RKSS → RKSI'],
    ['SETTLEMENT', -1, null],
    ['SETTLEMENT', -2, null],
  ]);
});

test("the logbook lists only the player's own flights, but the list of recent flights also contains flights of hired crews", () => {
  const flights = [
    flight(400, { arr: 'yearAgo', is_ai_mission: null }),
    flight(31, { arr: 'oldCrew', is_ai_mission: 1 }),
    flight(2, { arr: 'crew', is_ai_mission: 1 }),
    flight(1, { arr: 'player' }),
  ];
  for (const entry of flights) expect(page.request('flightlog:add-flight', entry)).toBe(true);
  const arrivals = (channel: 'flightlog:get-logs' | 'flightlog:get-recent-flights', limit?: number) =>
    (page.request(channel, limit) as { arr: string }[]).map(({ arr }) => arr);
  expect(arrivals('flightlog:get-logs', -1)).toEqual(['player', 'yearAgo']);
  expect(arrivals('flightlog:get-recent-flights')).toEqual(['player', 'crew', 'yearAgo']);
  expect(arrivals('flightlog:get-recent-flights', 1)).toEqual(['player']);
});

test.each([
  ['flightlog:get-recent-flights', 1],
  ['flightlog:get-logs', 0],
] as const)(
  'the latest flight is listed first, even if times are stored in different formats (call: %s)',
  (channel, is_ai_mission) => {
    const { created_at: _, ...ownFlight } = flight(0, { arr: 'player' });
    for (const entry of [ownFlight, flight(1 / 28_800, { arr: 'other', is_ai_mission })]) {
      page.request('flightlog:add-flight', entry);
    }
    expect(page.request(channel, 1)).toMatchObject([{ arr: 'player' }]);
  },
);

test("the statistics count only the player's own flights", () => {
  const statistics = () =>
    (
      [
        'flightlog:get-top-airport',
        'flightlog:get-top-aircraft',
        'flightlog:get-top-route',
        'flightlog:get-longest-flight',
        'flightlog:get-best-earning',
        'flightlog:get-flown-aircraft-type-count',
      ] as const
    ).map((channel) => page.request(channel));
  expect(statistics()).toEqual([null, null, null, null, null, 0]);

  const flown = [
    ...['SP002', ' SP002 ', 'JT001', '', 'Unknown', 'UNKNOWN ', null].map((aircraft_id) =>
      flight(1, { aircraft_id, distance_nm: 10 }),
    ),
    ...[1, 2, 3].map(() => flight(1, { aircraft_id: 'gone', dep: 'RKSI', distance_nm: 20 })),
    ...Array.from({ length: 9 }, () => flight(1, { arr: 'RJTT', aircraft_id: 'AL021', distance_nm: 900, is_ai_mission: 1 })),
  ];
  for (const entry of flown) page.request('flightlog:add-flight', entry);
  page.request('flightlog:add-transaction', { type: 'MISSION_REWARD', amount: 700 });
  page.request('flightlog:add-transaction', { type: 'AIRCRAFT_SELL', amount: 9000 });
  expect(statistics()).toEqual([
    { arr: 'RKPC', cnt: 10 },
    { aircraft_id: 'gone', cnt: 3, display_name: 'gone' },
    { dep: 'RKSS', arr: 'RKPC', cnt: 7 },
    { dep: 'RKSI', arr: 'RKPC', distance_nm: 20 },
    700,
    3,
  ]);
});

test('the balance history shows the final balance of each day and of each week, from Monday to Sunday', () => {
  page.flightLog.exec(`INSERT INTO transaction_log (type, amount, balance_after, created_at) VALUES
    ('A', 100, 100, '2026-01-04 23:00:00'), ('A', -30, 70, '2026-01-05T08:00:00.000Z'), ('A', 50, 120, '2026-01-05 09:00:00')`);
  expect(page.request('flightlog:get-daily-balance')).toEqual([
    { date: '2026-01-04', daily_change: 100, balance_end: 100 },
    { date: '2026-01-05', daily_change: 20, balance_end: 120 },
  ]);
  expect(page.request('flightlog:get-weekly-balance')).toEqual([
    { week: '2026-W00', weekly_change: 100, balance_end: 100 },
    { week: '2026-W01', weekly_change: 20, balance_end: 120 },
  ]);
});

test('the ledger shows the names of aircraft and employees instead of their ids', () => {
  const aircraft = '11111111-2222-3333-4444-555555555555';
  const employee = '66666666-2222-3333-4444-555555555555';
  page.gameState.exec(`
    INSERT INTO user_status (id, language) VALUES (1, 'ja');
    INSERT INTO owned_aircraft (aircraft_id, name, registration, server_instance_id) VALUES ('SP002', 'Skyhawk', 'HL1234', '${aircraft}');
    UPDATE hired_employees SET server_instance_id = '${employee}' WHERE employee_id = 'HRM005'`);
  page.flightLog.exec(`INSERT INTO transaction_log (type, amount, description, created_at) VALUES
    ('MAINTENANCE', -9, '${aircraft}', '2026-01-02T07:00:00.000Z'),
    ('EMPLOYEE_ENHANCE', -9, '${employee} | 1 → 2', '2026-01-02 08:00:00'),
    ('CHECK_RIDE_FEE', -9, 'Jet', '2026-01-02 08:00:00'), ('AIRCRAFT_PURCHASE', -9, 'SP002 · HL1234', '2025-12-31')`);
  const descriptions = (limit?: number) =>
    (page.request('flightlog:get-transactions', limit) as { description: string }[]).map(({ description }) => description);
  expect(descriptions()).toEqual(['Jet 型式限定資格', 'ユイ | 1 → 2', 'Skyhawk · HL1234', 'Cessna 172 Skyhawk · HL1234']);
  expect(descriptions(1)).toEqual(['Jet 型式限定資格']);
});

test("the history of the company's net worth keeps only the last value of each day", () => {
  for (const net_worth of [1000, 1200]) page.request('flightlog:upsert-net-worth', { date: '2026-01-02', net_worth });
  page.request('flightlog:upsert-net-worth', { date: '2026-01-01', net_worth: 900 });
  expect(page.request('flightlog:get-net-worth-history')).toEqual([
    { date: '2026-01-01', net_worth: 900 },
    { date: '2026-01-02', net_worth: 1200 },
  ]);
  expect(page.request('flightlog:get-net-worth-history', 1)).toEqual([{ date: '2026-01-02', net_worth: 1200 }]);
});
