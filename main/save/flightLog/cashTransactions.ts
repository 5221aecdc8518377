/** Reads the cash ledger for the page, with names in place of the server's ids. */
import type { Database } from 'better-sqlite3';
import type { TransactionRow } from '../../../rules/records/ledger.ts';
import {
  displayCashHistory,
  resolveCashEmployeeDescription,
  resolveLeaseAircraftDescription,
} from '../ledger/cashDescriptions.ts';

/** Each function returns the name for an id, or null when the catalogue has none. */
interface Catalogue {
  readonly japaneseName: (employeeId: string) => string | null;
  readonly aircraftType: (aircraftId: string) => string | null;
}

/** Sorts by `datetime`, because the server writes times with a "T", and the save with a space. */
const newestFirst = 'SELECT * FROM transaction_log ORDER BY datetime(created_at) DESC, id DESC LIMIT ?';

/** Returns the newest transactions first. Without a limit, it returns all of them. */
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
  // The description of a purchase begins with the id of the aircraft type, which is replaced by the type's name.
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

/** Remembers each name, because thousands of rows mention the same few aircraft and employees. */
const remembered = (resolve: (id: string) => string) => {
  const names = new Map<string, string>();
  return (id: string): string => {
    const name = names.get(id) ?? resolve(id);
    names.set(id, name);
    return name;
  };
};
