/** Stores the names by which the program recognises the simulator's aircraft. More are added while somebody plays. */
import Sqlite from 'better-sqlite3';
import { aircraftIdentityOf } from '../../simulatedFlight/flight/aircraftIdentity.ts';
import { allAircraftStaffAndItems } from './checkAircraftStaffAndItems.ts';
import { fillTable } from './fillTable.ts';
import { simulatorAircraftNamesSchema } from './schema.ts';

export const addKnownAircraftNames = (file: string): void => {
  const db = new Sqlite(file);
  db.exec(simulatorAircraftNamesSchema);
  fillTable(db, 'aircraft_matching', allAircraftStaffAndItems.aircraft.map(describeTitle), 'INSERT OR IGNORE');
  db.close();
};

/** Returns the names under which the simulated flight reports this aircraft. */
const describeTitle = (type: (typeof allAircraftStaffAndItems)['aircraft'][number]) => {
  const { title, atcType, atcModel } = aircraftIdentityOf(type);
  return { title, atcType, atcModel, engineType: type.engine_type, aircraft_id: type.aircraft_id, snapshot_id: 'catalogue' };
};
