/** Returns the catalogue's corrected data for aircraft that were stored before the correction. */
import type { CatalogueAircraft, OwnedAircraftRow } from '../../rules/records/aircraft.ts';

const UPDATED_CARGO_CAPACITY_IDS: ReadonlySet<string> = new Set([
  'AL009',
  'AL016',
  'AL018',
  'AL019',
  'AL022',
  'AL023',
  'AL031',
  'JT003',
  'JT004',
  'SP003',
  'SP011',
  'TP001',
  'TP004',
  'TP005',
  'TP006',
  'TP007',
]);
const UPDATED_CABIN_IDS: ReadonlySet<string> = new Set(['AL022', 'AL023']);

type Specs = Pick<OwnedAircraftRow, 'cargo_capacity_kg' | 'name' | 'max_pax' | 'range_nm'>;

/** Returns the data to show for an aircraft. The save stays as it is. */
export const ownedAircraftUpdatedSpecs = (
  row: Specs & Pick<OwnedAircraftRow, 'aircraft_id'>,
  master: CatalogueAircraft | undefined,
): Pick<Specs, 'cargo_capacity_kg'> & Partial<Specs> => {
  const capacity = UPDATED_CARGO_CAPACITY_IDS.has(row.aircraft_id) ? master?.cargo_capacity_kg : null;
  return {
    cargo_capacity_kg: capacity ?? row.cargo_capacity_kg,
    ...(master &&
      UPDATED_CABIN_IDS.has(row.aircraft_id) && {
        name: master.display_name ?? row.name,
        max_pax: master.max_pax ?? row.max_pax,
        range_nm: master.range_nm ?? row.range_nm,
      }),
  };
};
