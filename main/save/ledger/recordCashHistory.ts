/** Adds a row to the cash ledger for each payment in a server reply: only once, however often the reply arrives. */
import type { Database } from 'better-sqlite3';
import { type AircraftOrStaffNameReader, describeCashEntity, findAircraftOrStaffName } from './cashDescriptions.ts';
import { type CashEntry, planCashHistory, planLeaseRenewalHistory } from './cashEntriesFromReply.ts';
import type { PaymentReader } from './paymentsInServerReplies.ts';

const nameless: AircraftOrStaffNameReader = () => '';

/**
 * Adds a row to the cash ledger, in the flight log `db`, for each payment in the server reply `raw`. Never throws, because the
 * server has already carried out the operation. Without `requestId`, only the fees for renewed leases are added.
 */
export const recordCashHistory = (
  db: Database,
  readPayment: PaymentReader | null,
  raw: unknown,
  requestId = '',
  resolveAircraft = nameless,
  resolveEmployee = nameless,
): void => {
  const planned = planCashHistory(readPayment, raw, requestId);
  if (planned) unlessItFails(() => record(db, planned, describeCashEntity(planned, resolveAircraft, resolveEmployee)));
  for (const renewal of planLeaseRenewalHistory(raw)) {
    unlessItFails(() => recordRenewal(db, renewal, findAircraftOrStaffName(resolveAircraft, renewal.description)));
  }
};

const unlessItFails = (write: () => void): void => {
  try {
    write();
  } catch (error) {
    console.error('[cash-history] local history write failed', error);
  }
};

/**
 * Writes the row. If the name of the aircraft or employee isn't known yet, the description keeps the server's id, so that the
 * name can be added later.
 */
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

/** Adds the name of the aircraft or employee to a ledger row that was written before this name was known. */
const describeEarlierRow = (db: Database, { source_key, type, amount, description }: CashEntry, nameless: string[]): void => {
  db.prepare(
    `UPDATE transaction_log SET description = @description
     WHERE source_key = @source_key AND type = @type AND amount = @amount
       AND description IN (SELECT value FROM json_each(@nameless))`,
  ).run({ source_key, type, amount, description, nameless: JSON.stringify(nameless) });
};
