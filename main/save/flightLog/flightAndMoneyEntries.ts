/**
 * Stores what the page reports about the career: flights, transactions, the costs of each week, net worth, and which employees
 * the player got by random recruitment.
 */
import type { Database } from 'better-sqlite3';
import type { ColumnValues } from '../../../rules/records/columnTypes.ts';
import type { FlightLogRow, NetWorth, SettlementRow, TransactionRow } from '../../../rules/records/ledger.ts';
import { addUniqueFlightKeyColumn } from '../schema/flightLogAndLedgerColumns.ts';
import { insertColumns, refuseUnknownColumns } from '../writeRowsWithPermittedColumns.ts';

type Columns<Row> = Readonly<Record<keyof Row, true>>;

const flightColumns: Columns<Required<FlightLogRow>> = {
  id: true,
  dep: true,
  arr: true,
  aircraft_id: true,
  base_reward: true,
  fuel_cost: true,
  landing_fee: true,
  weather_mult: true,
  region_bonus: true,
  net_earned: true,
  xp_gained: true,
  landing_grade: true,
  created_at: true,
  lighting_fee: true,
  dep_lon: true,
  distance_nm: true,
  flight_time_min: true,
  registration: true,
  landed_fpm: true,
  weather_cat: true,
  mission_type: true,
  is_check_ride: true,
  is_ai_mission: true,
  source_key: true,
  recovery_session_id: true,
};

const transactionColumns: Columns<TransactionRow> = {
  id: true,
  type: true,
  amount: true,
  description: true,
  created_at: true,
  balance_after: true,
  source_key: true,
};

const settlementColumns: Columns<SettlementRow> = {
  interest: true,
  salary: true,
  parking_fee: true,
  rent_fee: true,
  total: true,
  settled_at: true,
  landing_fee: true,
  lighting_fee: true,
};

const drawColumns: Columns<{ id: number; employee_id: string; created_at: string }> = {
  id: true,
  employee_id: true,
  created_at: true,
};

/** Adds a row. Throws when `entry` names a column that isn't in `columns`. */
const append = (
  db: Database,
  table: string,
  columns: Readonly<Record<string, true>>,
  entry: ColumnValues,
  onConflict = '',
): void => {
  refuseUnknownColumns(table, columns, entry);
  insertColumns(db, table, entry, onConflict);
};

/** Adds a flight, unless one with the same `source_key` exists, because the page might report the end of a flight repeatedly. */
export const addFlight = (db: Database, entry: ColumnValues): void => {
  addUniqueFlightKeyColumn(db);
  append(db, 'flight_log', flightColumns, entry, 'ON CONFLICT (source_key) DO NOTHING');
};

export const addSettlement = (db: Database, entry: ColumnValues): void => append(db, 'settlement_log', settlementColumns, entry);

export const logRecruitmentDraw = (db: Database, entry: ColumnValues): void => append(db, 'gacha_log', drawColumns, entry);

/**
 * Adds a transaction. If a server reply has already added a row with this `source_key`, that row only gets the page's more
 * detailed description.
 */
export const addTransaction = (db: Database, entry: ColumnValues): void => {
  if (entry.amount === 0) return;
  append(
    db,
    'transaction_log',
    transactionColumns,
    entry,
    `ON CONFLICT (source_key) DO UPDATE SET
       type = excluded.type, description = COALESCE(NULLIF(excluded.description, ''), description)
     WHERE amount = excluded.amount`,
  );
};

export const upsertNetWorthHistory = (db: Database, { date, net_worth }: NetWorth): void => {
  db.prepare(
    `INSERT INTO net_worth_history (date, net_worth, updated_at) VALUES (?, ?, datetime('now'))
     ON CONFLICT (date) DO UPDATE SET net_worth = excluded.net_worth, updated_at = excluded.updated_at`,
  ).run(date, net_worth);
};
