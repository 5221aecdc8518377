/** The cash ledger as the player reads it: with names where it holds the server's ids. */
import type { Database } from 'better-sqlite3';
import type { TransactionRow } from '../../../rules/records/ledger.ts';
import {
  displayCashHistory,
  resolveCashEmployeeDescription,
  resolveLeaseAircraftDescription,
} from '../ledger/cashDescriptions.ts';

/** Names by their ids, null where it has none. */
interface Catalogue {
  readonly japaneseName: (employeeId: string) => string | null;
  readonly aircraftType: (aircraftId: string) => string | null;
}

/** The server's times are written with a T, the save's own ones with a blank. */
const newestFirst = 'SELECT * FROM transaction_log ORDER BY datetime(created_at) DESC, id DESC LIMIT ?';

/** Newest first; all of them without a limit. */
export const readTransactions = (
  flightLog: Database,
  gameState: Database,
  catalogue: Catalogue,
  limit = -1,
): TransactionRow[] => {
  const language = gameState.prepare<[], string | null>('SELECT language FROM user_status WHERE id = 1').pluck().get() || 'ko';
  const aircraftName = remembered((id) => resolveLeaseAircraftDescription(gameState, id));
  const employeeName = remembered((id) => resolveCashEmployeeDescription(gameState, id, language, catalogue.japaneseName));
  const firstWord = remembered((id) => catalogue.aircraftType(id) ?? id);
  // A purchase begins with the id of what was bought.
  const nameType = (row: TransactionRow): TransactionRow => {
    const description = row.description?.replace(/^\S+/, firstWord) ?? null;
    return { ...row, description };
  };
  return flightLog
    .prepare<[number], TransactionRow>(newestFirst)
    .all(limit)
    .map((row) => displayCashHistory(row, aircraftName, employeeName, language))
    .map(nameType);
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
