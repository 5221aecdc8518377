/** Writes the cash ledger from the server's replies. A movement of money is booked once, however often it is told. */
import type { Database } from 'better-sqlite3';
import { describeCashEntity, nameOrNothing, type ResolveName } from './cashDescriptions.ts';
import type { CashMovement } from './cashMovements.ts';
import { type CashEntry, planCashHistory, planLeaseRenewalHistory } from './planCashHistory.ts';

const nameless: ResolveName = () => '';

/** Takes the flight log. Never raises: the operation itself has succeeded. Without a request id only lease renewals count. */
export const recordCashHistory = (
  db: Database,
  movement: CashMovement | null,
  raw: unknown,
  requestId = '',
  resolveAircraft = nameless,
  resolveEmployee = nameless,
): void => {
  const planned = planCashHistory(movement, raw, requestId);
  if (planned) unlessItFails(() => record(db, planned, describeCashEntity(planned, resolveAircraft, resolveEmployee)));
  for (const renewal of planLeaseRenewalHistory(raw)) {
    unlessItFails(() => recordRenewal(db, renewal, nameOrNothing(resolveAircraft, renewal.description)));
  }
};

const unlessItFails = (write: () => void): void => {
  try {
    write();
  } catch (error) {
    console.error('[cash-history] local history write failed', error);
  }
};

/** Without a name the id is kept, so that a later display can still find one. */
const record = (db: Database, planned: CashEntry, named: CashEntry): void => {
  const [mainPart = ''] = named.description.split('|');
  const isNamed = mainPart.trim() !== '';
  writeCashHistory(db, isNamed ? named : planned);
  if (isNamed && named.description !== planned.description) describeEarlierRow(db, named, [planned.description]);
};

const recordRenewal = (db: Database, renewal: CashEntry, aircraft: string): void => {
  const named = { ...renewal, description: aircraft };
  writeCashHistory(db, named);
  if (aircraft) describeEarlierRow(db, named, [renewal.description, '']);
};

export const writeCashHistory = (db: Database, entry: CashEntry): void => {
  db.prepare(
    `INSERT INTO transaction_log (source_key, type, amount, balance_after, description, created_at)
     VALUES (@source_key, @type, @amount, @balance_after, @description, COALESCE(@created_at, datetime('now')))
     ON CONFLICT (source_key) DO NOTHING`,
  ).run({ created_at: null, ...entry });
};

/** It was written when nobody could tell the name yet. */
const describeEarlierRow = (db: Database, { source_key, type, amount, description }: CashEntry, nameless: string[]): void => {
  db.prepare(
    `UPDATE transaction_log SET description = @description
     WHERE source_key = @source_key AND type = @type AND amount = @amount
       AND description IN (SELECT value FROM json_each(@nameless))`,
  ).run({ source_key, type, amount, description, nameless: JSON.stringify(nameless) });
};
