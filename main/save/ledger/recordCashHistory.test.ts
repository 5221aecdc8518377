/*
 * Runs `recordCashHistory` against the databases of a temporary save and checks the rows that end
 * up in `transaction_log`. Each test gets a new `save`, and `run` stands for one start of the
 * program on it, so a test can replace `run` to imitate a restart. Replies go in through `record`,
 * which finds the payment reader by the path of the call.
 */
import type { Database } from 'better-sqlite3';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { findCompanyChangingCall } from '../../serverLink/changes.ts';
import type { SaveDatabaseAccess } from '../saveDatabaseAccess.ts';
import { createTemporarySave, type TemporarySave } from '../testSave.ts';
import { resolveCashEmployeeDescription, resolveLeaseAircraftDescription } from './cashDescriptions.ts';
import { recordCashHistory } from './recordCashHistory.ts';

const economy = { balance: 2000 };
const aircraftId = '0b0e7a52-9c1c-4f0e-8a53-6a0f1f1d2c01';
const employeeId = '0b0e7a52-9c1c-4f0e-8a53-6a0f1f1d2c02';

const error = vi.spyOn(console, 'error');
let save: TemporarySave;
let run: SaveDatabaseAccess;

beforeEach(() => {
  // Forgets the calls of earlier tests and keeps expected errors out of the test output.
  error.mockReset().mockReturnValue(undefined);
  save = createTemporarySave();
  run = save.start();
});
afterEach(() => save.remove());

/**
 * Without `requestId`, only lease renewals can be booked. The databases are fetched from `run` on
 * each call, because a restart replaces it. The last callback supplies the localised name that
 * shows up instead of the stored `Hana`.
 */
const record = (path: string, reply: object, requestId?: string) => {
  const db = run.getGameStateDb();
  recordCashHistory(
    run.getFlightLogDb(),
    findCompanyChangingCall(path)?.money ?? null,
    { economy, ...reply },
    requestId,
    (id) => resolveLeaseAircraftDescription(db, id),
    (id) => resolveCashEmployeeDescription(db, id, 'ja', () => 'ハナ'),
  );
};

const readLedger = () => run.getFlightLogDb().prepare('SELECT type, amount, description FROM transaction_log').all();

const addAircraft = (db: Database) =>
  db.prepare("INSERT INTO owned_aircraft (name, reg, server_instance_id) VALUES ('Cessna', 'HL1001', ?)").run(aircraftId);

/**
 * The figures fit the `economy` above: 2000 - 40 = 1960.
 */
const renewal = {
  txn_id: 't9',
  aircraft_instance_id: aircraftId,
  created_at: '2026-01-02 03:04:05',
  delta: -40,
  balance_after: 1960,
};

test("a payment is booked only once, even if the server's reply arrives several times, or again after a restart", () => {
  // The second renewal has a delta of 0, so it must never appear in the ledger.
  const reply = { loan: { amount: 500 }, lease_renewals: [renewal, { ...renewal, txn_id: 't10', delta: 0 }] };
  record('/v1/economy/loan/borrow', reply, 'r1');
  record('/v1/economy/loan/borrow', reply, 'r1');
  run.finalizeAllSaves();
  run = save.start();
  record('/v1/economy/loan/borrow', reply, 'r1');
  // This reply has no request id, so the loan is skipped, and the renewal meets the row it already
  // has.
  record('/v1/state/sync', reply);

  expect(readLedger()).toEqual([
    { type: 'LOAN_TAKEN', amount: 500, description: '' },
    { type: 'AIRCRAFT_LEASE_RENEWAL', amount: -40, description: '' },
  ]);
});

test("a ledger entry without the name of its aircraft or employee gets the name when the server's reply arrives again", () => {
  const maintenance = { session: { cost: 90, aircraft_instance_id: aircraftId }, lease_renewals: [renewal] };
  const promotion = { enhance: { money_cost: 7, instance_id: employeeId, from_tier: 1, to_tier: 2 } };
  record('/v1/maintenance/start', maintenance, 'r1');
  record('/v1/employees/enhance', promotion, 'r2');
  // The aircraft and the employee aren't in the game yet. An operation's row then keeps the
  // server's id, while a renewal's row is written with an empty description.
  expect(readLedger()).toMatchObject([
    { description: aircraftId },
    { description: '' },
    { description: `${employeeId} | 1 → 2` },
  ]);

  addAircraft(run.getGameStateDb());
  run
    .getGameStateDb()
    .prepare(
      "INSERT INTO hired_employees (employee_id, name, current_rating, server_instance_id) VALUES ('PLT001', 'Hana', '', ?)",
    )
    .run(employeeId);
  // The same request ids lead to the existing rows, so nothing is inserted and only the
  // descriptions are filled in.
  record('/v1/maintenance/start', maintenance, 'r1');
  record('/v1/employees/enhance', promotion, 'r2');
  expect(readLedger()).toMatchObject([
    { description: 'Cessna · HL1001' },
    { description: 'Cessna · HL1001' },
    { description: 'ハナ | 1 → 2' },
  ]);
});

test("when one ledger entry can't be written, the error is logged, and the next entry is still written", () => {
  // The trigger refuses only the loan, which is written first. The renewal shows that each write
  // is caught separately.
  run.getFlightLogDb().exec(`CREATE TRIGGER refuse BEFORE INSERT ON transaction_log WHEN NEW.type = 'LOAN_TAKEN'
    BEGIN SELECT RAISE(ABORT, 'refused'); END`);
  record('/v1/economy/loan/borrow', { loan: { amount: 500 }, lease_renewals: [renewal] }, 'r1');
  expect(readLedger()).toMatchObject([{ type: 'AIRCRAFT_LEASE_RENEWAL' }]);
  expect(error).toHaveBeenCalledWith('[cash-history] local history write failed', expect.any(Error));
});
