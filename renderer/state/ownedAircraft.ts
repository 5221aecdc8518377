/** Converts an aircraft's row of the save into the record that the whole page uses. */
import type { OwnedAircraftWithCatalogue } from '../../bridge/gameState.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';

type CatalogueColumns = 'mechanic_slot' | 'mechanic_mission_ok';
type AircraftRow = OwnedAircraftRow & Partial<Pick<OwnedAircraftWithCatalogue, CatalogueColumns>>;

export type OwnedAircraft = Omit<OwnedAircraftWithCatalogue, 'range_nm' | 'image_key' | 'parked_icao'> & {
  /** Nautical miles. */
  readonly range: number;
  /** The path of the aircraft's picture. Empty when there is no picture. */
  readonly image: string;
  /** The airport where the aircraft is, or last was. Never empty. */
  readonly parked_icao: string;
};

/**
 * Returns null when nobody knows where the aircraft is. An aircraft that is being delivered counts as parked where its delivery
 * began. Otherwise it would be missing in the fleet, and nobody would notice its arrival.
 */
const rowToAircraft = ({ range_nm, image_key, ...row }: AircraftRow): OwnedAircraft | null => {
  const parked_icao = [row.parked_icao, row.transit_from_icao, row.dealer_icao].map((icao) => icao?.trim()).find(Boolean);
  if (!parked_icao) {
    console.error('[playerStore] owned aircraft excluded — authoritative location missing:', row.id);
    return null;
  }
  return {
    ...row,
    parked_icao,
    range: range_nm || 0,
    image: image_key ? `/images/aircraft/${image_key}.png` : '',
    hobbs_hours: row.hobbs_hours || 0,
    ai_status: row.ai_status || 'IDLE',
    hub_visited: row.hub_visited ?? 1,
    mechanic_slot: row.mechanic_slot ?? 1,
    mechanic_mission_ok: row.mechanic_mission_ok ?? 0,
    registration: row.registration || null,
    server_instance_id: row.server_instance_id || null,
  };
};

export const rowsToFleet = (rows: readonly AircraftRow[]): OwnedAircraft[] => rows.flatMap((row) => rowToAircraft(row) ?? []);
