/** The cash ledger as the player reads it: with names where it holds the server's ids. */
import type { Database } from 'better-sqlite3';
import type { TransactionRow } from '../../../rules/records/ledger.ts';
import {
  displayCashHistory,
  resolveCashEmployeeDescription,
  resolveLeaseAircraftDescription,
} from '../ledger/cashDescriptions.ts';

/** Newest first; all of them without a limit. */
export const readTransactions = (
  flightLog: Database,
  gameState: Database,
  japaneseName: (employeeId: string) => string | null,
  limit = -1,
): TransactionRow[] => {
  const language = gameState.prepare<[], string | null>('SELECT language FROM user_status WHERE id = 1').pluck().get() || 'ko';
  const aircraftName = remembered((id) => resolveLeaseAircraftDescription(gameState, id));
  const employeeName = remembered((id) => resolveCashEmployeeDescription(gameState, id, language, japaneseName));
  return flightLog
    .prepare<[number], TransactionRow>('SELECT * FROM transaction_log ORDER BY created_at DESC, id DESC LIMIT ?')
    .all(limit)
    .map((row) => displayCashHistory(row, aircraftName, employeeName, language));
};

/** Thousands of rows tell of the same few aircraft and people. */
const remembered = (resolve: (id: string) => string) => {
  const names = new Map<string, string>();
  return (id: string): string => {
    const name = names.get(id) ?? resolve(id);
    names.set(id, name);
    return name;
  };
};
