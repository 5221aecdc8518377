import Sqlite, { type Database } from 'better-sqlite3';
import { beforeEach, expect, test } from 'vitest';
import { tableDefinitionsOfEmptySave } from '../schema/emptySaves.ts';
import { upgradeFlightLog } from '../upgradeFlightLog.ts';
import { projectRecoveredFlights } from './addFlightsRecoveredFromServer.ts';

const flight = {
  dep: 'RKSS',
  arr: 'RKPC',
  aircraft_id: 'SP002',
  mission_type: 'PAX',
  registration: null,
  created_at: '2026-01-02 03:04:05',
  net_earned: 900,
  xp_gained: 30,
  distance_nm: 245.5,
  flight_time_min: 61.5,
};
const receipt = {
  ...flight,
  session_id: 's1',
  txn_id: 't1',
  base_reward: 1000,
  fuel_cost: 80,
  landing_fee: 20,
  lighting_fee: 0,
  weather_mult: 1,
  region_bonus: 0,
  dep_lon: 126.8,
  landing_grade: 'Smooth',
  weather_cat: null,
  balance_after: 5900,
};

let db: Database;
beforeEach(() => {
  db = new Sqlite(':memory:');
  db.exec(tableDefinitionsOfEmptySave['flight_log.db']);
  upgradeFlightLog(db);
});

/** Logs a flight as the page does when the flight ends. */
const logFlight = (changes: object = {}) =>
  db
    .prepare(
      `INSERT INTO flight_log (dep, arr, aircraft_id, mission_type, registration, created_at, net_earned, xp_gained, distance_nm,
         flight_time_min, is_ai_mission, is_check_ride)
       VALUES (@dep, @arr, @aircraft_id, @mission_type, @registration, @created_at, @net_earned, @xp_gained, @distance_nm,
         @flight_time_min, @is_ai_mission, @is_check_ride)`,
    )
    .run({ ...flight, is_ai_mission: 0, is_check_ride: 0, ...changes });

const readRows = () => ({
  flights: db.prepare('SELECT * FROM flight_log').all(),
  rewards: db.prepare('SELECT source_key, type, amount, balance_after, description, created_at FROM transaction_log').all(),
});

test('a flight that the server has paid is logged once, with its reward, however often the server reports it', () => {
  projectRecoveredFlights(db, [receipt]);
  const rows = readRows();
  projectRecoveredFlights(db, [receipt]);
  expect(readRows()).toEqual(rows);
  expect(rows.flights).toMatchObject([{ ...flight, recovery_session_id: 's1', landing_grade: 'Smooth', is_ai_mission: 0 }]);
  expect(rows.rewards).toEqual([
    {
      source_key: 'txn:t1',
      type: 'MISSION_REWARD',
      amount: 900,
      balance_after: 5900,
      description: 'RKSS→RKPC',
      created_at: '2026-01-02 03:04:05',
    },
  ]);
});

test.each([
  ['the same flight', { flight_time_min: 61.5000001 }, 1],
  ['a longer flight', { flight_time_min: 61.501 }, 2],
  ['the flight of a hired crew', { is_ai_mission: 1 }, 2],
  ['a check ride', { is_check_ride: 1 }, 2],
])(
  'a flight that the server has paid is logged, unless the page has already logged it (logged before: %s, with these differences: %o)',
  (_name, changes, count) => {
    logFlight(changes);
    projectRecoveredFlights(db, [receipt]);
    expect(readRows().flights).toHaveLength(count);
  },
);

test.each([
  ['no pay', { net_earned: 0 }, []],
  ['a loss, and no balance in the reply', { net_earned: -50, balance_after: undefined }, [{ amount: -50, balance_after: 0 }]],
])(
  'the net earnings of a flight that the server has paid are booked unless they are zero (case: %s)',
  (_name, changes, rewards) => {
    projectRecoveredFlights(db, [{ ...receipt, ...changes }]);
    expect(readRows()).toMatchObject({ flights: [{ dep: 'RKSS' }], rewards });
  },
);

test.each([
  ['INVALID_RECOVERED_FLIGHT', { session_id: 's2', txn_id: 't2', created_at: 'yesterday' }],
  ['INVALID_RECOVERED_FLIGHT', { session_id: 's2', txn_id: 't2', xp_gained: '30' }],
  ['AMBIGUOUS_RECOVERED_FLIGHT', { session_id: 's2', txn_id: 't2' }],
])(
  "if one flight in the server's report is invalid, or matches several logged flights, no flight of the report is stored (error: %s)",
  (code, changes) => {
    logFlight();
    logFlight();
    const rows = readRows();
    expect(() =>
      projectRecoveredFlights(db, [
        { ...receipt, dep: 'RKSI' },
        { ...receipt, ...changes },
      ]),
    ).toThrow(code);
    expect(readRows().rewards).toEqual(rows.rewards);
    expect(readRows().flights).toHaveLength(2);
  },
);
