/** Reads the company for the page: from the save, completed from the catalogues. */
import type { Database } from 'better-sqlite3';
import type { LoadSyncSnapshot, OwnedAircraftWithCatalogue } from '../../../bridge/gameState.ts';
import type { ReferenceQueries } from '../../../reference/referenceQueries.ts';
import type { OwnedAircraftRow } from '../../../rules/records/aircraft.ts';
import type { UserStatusRow } from '../../../rules/records/player.ts';
import type { HiredEmployeeRow } from '../../../rules/records/staff.ts';
import { rebuildSkillsFromMaster } from '../staffSkillsFromCatalogue.ts';
import { ownedAircraftUpdatedSpecs } from '../updatedAircraftSpecs.ts';
import { readAllRows } from './readAllRows.ts';
import { readAircraftTypes, readShownFleet } from './shownFleet.ts';

type Catalogues = Pick<ReferenceQueries, 'aircraft' | 'employees'>;

export const readCompanyForPageStart = (db: Database, catalogues: Catalogues): LoadSyncSnapshot => {
  const user = db.prepare<[], UserStatusRow>('SELECT * FROM user_status WHERE id = 1').get();
  // The spread leaves `user` out altogether when the save has no row with id 1. `hubs` is in
  // `rowid` order, so its first entry is the hub that `readMainHub` returns. The employees' rows
  // are fresh objects from `readAllRows`, so they can be completed in place; an employee missing
  // from the catalogue gets an empty `name_jp`.
  return {
    ...(user && { user }),
    visited: db.prepare<[], string>('SELECT icao FROM visited_airports').pluck().all(),
    hubs: db.prepare<[], string>('SELECT icao FROM hubs ORDER BY rowid').pluck().all(),
    aircraft: readShownFleet(db, catalogues),
    employees: readAllRows<HiredEmployeeRow>(db, 'hired_employees').map((row) =>
      Object.assign(row, {
        skills: rebuildSkillsFromMaster(catalogues, row),
        name_jp: catalogues.employees.getById(row.employee_id)?.name_jp ?? '',
      }),
    ),
  };
};

/** Returns the fleet, with what the catalogue says about each type. */
export const readAircraft = (db: Database, catalogues: Catalogues): OwnedAircraftWithCatalogue[] => {
  // Read once for the whole fleet, so that each row needs only a lookup in the map.
  const types = readAircraftTypes(catalogues);
  return db
    .prepare<[], OwnedAircraftRow>('SELECT * FROM owned_aircraft ORDER BY id')
    .all()
    .map((row) => {
      const type = types.get(row.aircraft_id);
      // The order matters: `ownedAircraftUpdatedSpecs` comes last, so its values replace stored
      // ones of the same name. The defaults 1 and 0 are for types that the catalogue lacks; a
      // catalogue value of 0 is kept, because `??` replaces only null and undefined.
      return {
        ...row,
        mechanic_slot: type?.mechanic_slot ?? 1,
        mechanic_mission_ok: type?.mechanic_mission_ok ?? 0,
        ...ownedAircraftUpdatedSpecs(row, type),
      };
    });
};
