/**
 * When the server reports a flight that it has paid, adds the flight to the flight log and its reward to the ledger, unless they
 * are there already.
 */
import type { Database } from 'better-sqlite3';
import { ledgerEntryKeyBuilders } from '../../../rules/ledgerEntryKeyBuilders.ts';
import { fieldsOf, isNumber, textOrEmpty } from '../../readUntypedValues.ts';
import { addServerFlightIdColumn } from '../schema/flightLogAndLedgerColumns.ts';
import { writeCashHistory } from './recordCashHistory.ts';

const texts = ['session_id', 'txn_id', 'aircraft_id', 'dep', 'arr', 'created_at'] as const;
const numbers = [
  'base_reward',
  'fuel_cost',
  'landing_fee',
  'lighting_fee',
  'weather_mult',
  'region_bonus',
  'net_earned',
  'xp_gained',
  'dep_lon',
  'flight_time_min',
  'distance_nm',
] as const;
const optionalTexts = ['registration', 'mission_type', 'landing_grade', 'weather_cat'] as const;

type Receipt = Readonly<
  Record<(typeof texts)[number], string> &
    Record<(typeof numbers)[number] | 'balance_after', number> &
    Record<(typeof optionalTexts)[number], string | null>
>;

/**
 * Stores the flights of all receipts in the flight log `db`, or none: the server sends the receipts again until they are stored.
 */
export const projectRecoveredFlights = (db: Database, receipts: readonly unknown[]): void => {
  if (receipts.length === 0) return;
  addServerFlightIdColumn(db);
  db.transaction(() => {
    for (const receipt of receipts) project(db, readReceipt(receipt));
  })();
};

const readReceipt = (raw: unknown): Receipt => {
  const fields = fieldsOf(raw);
  const isValid =
    texts.every((name) => textOrEmpty(fields[name])) &&
    numbers.every((name) => isNumber(fields[name])) &&
    !Number.isNaN(Date.parse(isoTime(textOrEmpty(fields.created_at))));
  if (!isValid) throw new Error('INVALID_RECOVERED_FLIGHT');
  return {
    ...(fields as Receipt),
    ...Object.fromEntries(optionalTexts.map((name) => [name, fields[name] ?? null])),
    balance_after: isNumber(fields.balance_after) ? fields.balance_after : 0,
  };
};

/** Returns an ISO string in UTC. The server also sends times with a space instead of the "T", and without the "Z". */
const isoTime = (time: string): string => time.replace(' ', 'T').replace(/Z?$/, 'Z');

const project = (db: Database, receipt: Receipt): void => {
  if (!isLogged(db, receipt) && !adoptLoggedFlight(db, receipt)) insertFlight(db, receipt);
  if (receipt.net_earned === 0) return;
  writeCashHistory(db, {
    source_key: ledgerEntryKeyBuilders.transaction(receipt.txn_id),
    type: 'MISSION_REWARD',
    amount: receipt.net_earned,
    balance_after: receipt.balance_after,
    description: `${receipt.dep}→${receipt.arr}`,
    created_at: receipt.created_at,
  });
};

const isLogged = (db: Database, { session_id }: Receipt): boolean =>
  db.prepare('SELECT 1 FROM flight_log WHERE recovery_session_id = ?').get(session_id) !== undefined;

/** Finds the flight that the page logged without the server's id, and adds the id. Returns false when there is no such flight. */
const adoptLoggedFlight = (db: Database, receipt: Receipt): boolean => {
  const [flight, ...others] = db
    .prepare<[Receipt], number>(
      `SELECT id FROM flight_log
       WHERE recovery_session_id IS NULL AND is_ai_mission = 0 AND is_check_ride = 0
         AND dep = @dep AND arr = @arr AND aircraft_id = @aircraft_id AND mission_type = @mission_type
         AND created_at = @created_at AND net_earned = @net_earned AND xp_gained = @xp_gained AND distance_nm = @distance_nm
         AND registration IS @registration AND abs(flight_time_min - @flight_time_min) < 0.000001`,
    )
    .pluck()
    .all(receipt);
  if (flight === undefined) return false;
  if (others.length > 0) throw new Error('AMBIGUOUS_RECOVERED_FLIGHT');
  db.prepare('UPDATE flight_log SET recovery_session_id = ? WHERE id = ?').run(receipt.session_id, flight);
  return true;
};

const insertFlight = (db: Database, receipt: Receipt): void => {
  db.prepare(
    `INSERT INTO flight_log (recovery_session_id, dep, arr, aircraft_id, registration, mission_type, base_reward, fuel_cost,
       landing_fee, lighting_fee, weather_mult, region_bonus, net_earned, xp_gained, landing_grade, landed_fpm, dep_lon,
       distance_nm, flight_time_min, weather_cat, created_at, is_ai_mission, is_check_ride)
     VALUES (@session_id, @dep, @arr, @aircraft_id, @registration, @mission_type, @base_reward, @fuel_cost,
       @landing_fee, @lighting_fee, @weather_mult, @region_bonus, @net_earned, @xp_gained, @landing_grade, NULL, @dep_lon,
       @distance_nm, @flight_time_min, @weather_cat, @created_at, 0, 0)`,
  ).run(receipt);
};
