/** Gives access to the data that come with the game: airports, aircraft types, people to hire and items. */
import path from 'node:path';
import { type AircraftQueries, createAircraftQueries } from './aircraft.ts';
import { type AirportQueries, createAirportQueries } from './airports.ts';
import { createReferenceDatabases, type ReferenceDatabases, type ReferenceFiles } from './databases.ts';
import { createEmployeeQueries, type EmployeeQueries } from './employees.ts';
import { createItemQueries, type ItemQueries } from './items.ts';

export interface ReferenceQueries extends ReferenceDatabases {
  readonly airports: AirportQueries;
  readonly aircraft: AircraftQueries;
  readonly employees: EmployeeQueries;
  readonly items: ItemQueries;
}

/** Takes the folder of the databases, or the path of each. A database is opened only when it is first needed. */
export const createReferenceQueries = (files: string | ReferenceFiles): ReferenceQueries => {
  const databases = createReferenceDatabases(typeof files === 'string' ? filesIn(files) : files);
  const airports = once(() => createAirportQueries(databases.getAirportsDb()));
  const aircraft = once(() => createAircraftQueries(databases.getAircraftDb()));
  const employees = once(() => createEmployeeQueries(databases.getMasterEmployeesDb()));
  const items = once(() => createItemQueries(databases.getItemsDb()));
  return {
    ...databases,
    get airports() {
      return airports();
    },
    get aircraft() {
      return aircraft();
    },
    get employees() {
      return employees();
    },
    get items() {
      return items();
    },
  };
};

const filesIn = (folder: string): ReferenceFiles => ({
  getMasterDbPath: (name) => path.join(folder, name),
  getWritableMatchingDbPath: () => path.join(folder, 'aircraft_matching.db'),
});

/** Creates the value at the first call. After an error, the next call tries again. */
const once = <Value>(create: () => Value): (() => Value) => {
  let value: Value | undefined;
  return () => {
    value ??= create();
    return value;
  };
};
