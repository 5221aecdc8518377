/** Reads the fleet as the page shows it: the stored aircraft, with what the catalogue now says about their types. */
import type { Database } from 'better-sqlite3';
import type { ReferenceQueries } from '../../../reference/referenceQueries.ts';
import type { CatalogueAircraft, OwnedAircraftRow } from '../../../rules/records/aircraft.ts';
import { ownedAircraftUpdatedSpecs } from '../updatedAircraftSpecs.ts';
import { readAllRows } from './readAllRows.ts';

type Catalogue = Pick<ReferenceQueries, 'aircraft'>;

export const readAircraftTypes = ({ aircraft }: Catalogue): ReadonlyMap<string, CatalogueAircraft> =>
  new Map(aircraft.getAll().map((type) => [type.aircraft_id, type]));

export const readShownFleet = (db: Database, catalogue: Catalogue): readonly OwnedAircraftRow[] => {
  const types = readAircraftTypes(catalogue);
  return readAllRows<OwnedAircraftRow>(db, 'owned_aircraft').map((row) => {
    const type = types.get(row.aircraft_id);
    // The rows are changed in place, because copying them would take as long as reading them.
    return Object.assign(row, { image_key: type?.image_key || row.image_key || '' }, ownedAircraftUpdatedSpecs(row, type));
  });
};
