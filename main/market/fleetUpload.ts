/** Tells the server about the aircraft of a company that it doesn't know, and stores the ids that the server gives them. */
import type { Database } from 'better-sqlite3';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { LocalAndServerAircraftId } from '../../bridge/v1/syncWithServer.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AircraftImportedFromSave } from '../../rules/records/server/accountCalls.ts';
import { applyAircraftMapping } from '../mirror/matchAircraftWithServer.ts';
import { isNumber, textOrEmpty } from '../readUntypedValues.ts';
import type { V1Caller } from '../serverLink/v1Caller.ts';
import type { SharedServices } from '../services/sharedServices.ts';

interface FleetUploadServices extends Pick<SharedServices, 'save' | 'pushToWindow'> {
  readonly v1Caller: Pick<V1Caller, 'mutate'>;
}

export const createFleetUploadHandlers = ({ v1Caller, save, pushToWindow }: FleetUploadServices) => {
  /** Stores the server's ids of aircraft. If that fails, the next import gets the same ids and tries again. */
  const link = (updates: readonly LocalAndServerAircraftId[]): void => {
    if (updates.length === 0) return;
    try {
      applyAircraftMapping(save.getGameStateDb(), updates);
      pushToWindow('v1:aircraft-instance-map', updates);
    } catch (error) {
      console.error('[aircraft:mapping]', error);
    }
  };

  return {
    'v1:aircraft-import': async () => {
      const result = await v1Caller.mutate(
        'importAircraft',
        { aircraft: readUnlinked(save.getGameStateDb()) },
        'import-aircraft',
      );
      if (result.ok) {
        const known = result.data.imported.filter(
          ({ local_id, instance_id }) => isNumber(local_id) && typeof instance_id === 'string',
        );
        link(known.map(({ local_id, instance_id }) => ({ localId: local_id, instanceId: instance_id })));
      }
      return result;
    },
    'v1:aircraft-link-instance': (localId, instanceId) => {
      const select = 'SELECT server_instance_id FROM owned_aircraft WHERE id = ?';
      const known = save.getGameStateDb().prepare<[number], string | null>(select).pluck().get(localId);
      // A known id is never replaced. Otherwise the server would send the aircraft a second time, with a registration that the
      // save already has.
      if (known && known !== instanceId) throw new Error('AIRCRAFT_LINKED');
      link([{ localId, instanceId }]);
      return true;
    },
  } satisfies Partial<PageCallHandlers>;
};

/** Throws when the save can't be read: without its aircraft, the company must not be imported. */
const readUnlinked = (db: Database): AircraftImportedFromSave[] =>
  db
    .prepare<[], OwnedAircraftRow>("SELECT * FROM owned_aircraft WHERE COALESCE(server_instance_id, '') = '' ORDER BY id")
    .all()
    // The server would refuse the whole fleet because of an aircraft without a type.
    .filter(({ aircraft_id }) => textOrEmpty(aircraft_id))
    .map(toImportPayload);

const toImportPayload = (aircraft: OwnedAircraftRow): AircraftImportedFromSave => {
  const hobbs = isNumber(aircraft.hobbs_hours) ? Math.max(0, aircraft.hobbs_hours) : 0;
  const lastMaintenance = Number(textOrEmpty(aircraft.last_maintenance_at).trim() || Number.NaN);
  return {
    local_id: aircraft.id,
    aircraft_type_id: aircraft.aircraft_id,
    registration: textOrEmpty(aircraft.registration) || null,
    reg_country: textOrEmpty(aircraft.reg_country) || null,
    location_icao: textOrEmpty(aircraft.parked_icao) || null,
    remaining_life_hours: isNumber(aircraft.remaining_life_hours) ? aircraft.remaining_life_hours : 0,
    total_flight_sec: Math.floor(hobbs * 3600),
    hobbs_hours: hobbs,
    last_maintenance_hobbs: isNumber(lastMaintenance) ? lastMaintenance : null,
    craft_grade: textOrEmpty(aircraft.craft_grade) || null,
    hub_visited_ever: aircraft.hub_visited === 0 || aircraft.hub_visited === 1 ? aircraft.hub_visited : null,
  };
};
