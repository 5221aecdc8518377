/** Connections to the shipped databases. Each opens at its first use and stays open. */
import Sqlite, { type Database } from 'better-sqlite3';

export interface ReferenceFiles {
  readonly getMasterDbPath: (name: string) => string;
  /** Returns the path of the database that assigns the simulator's aircraft to the game's aircraft types. */
  readonly getWritableMatchingDbPath: () => string;
}

export interface ReferenceDatabases {
  getAirportsDb(): Database;
  /** Whether the airports' database is open, for code that must not be the first to open it. */
  isAirportsDbOpen(): boolean;
  getAircraftDb(): Database;
  getMasterEmployeesDb(): Database;
  getItemsDb(): Database;
  getAircraftMatchingDb(): Database;
  /** To be called when the program ends: nothing can be read after that. */
  close(): void;
}

export const createReferenceDatabases = ({ getMasterDbPath, getWritableMatchingDbPath }: ReferenceFiles): ReferenceDatabases => {
  const opened = new Map<string, Database>();
  const openOnce = (name: string, openFile: () => Database) => (): Database => {
    const db = opened.get(name) ?? openFile();
    opened.set(name, db);
    return db;
  };
  const readOnly = (name: string) =>
    openOnce(name, () => new Sqlite(getMasterDbPath(name), { readonly: true, fileMustExist: true }));

  return {
    getAirportsDb: readOnly('airports.db'),
    isAirportsDbOpen: () => opened.has('airports.db'),
    getAircraftDb: readOnly('aircraft.db'),
    getMasterEmployeesDb: readOnly('master_employees.db'),
    getItemsDb: readOnly('items.db'),
    getAircraftMatchingDb: openOnce(
      'aircraft_matching.db',
      () => new Sqlite(getWritableMatchingDbPath(), { fileMustExist: true }),
    ),
    close: () => {
      for (const [name, db] of opened) {
        try {
          db.close();
        } catch (error) {
          console.error(`[shutdown] ${name} close 실패`, error);
        }
      }
    },
  };
};
