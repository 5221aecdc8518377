/** Answers the page's calls about the company's aircraft: their state, moves and maintenance, and those built from blueprints. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { AuthorityState } from '../mirror/authorityStateMachine.ts';
import type { Mirror } from '../mirror/mirror.ts';
import type { AccountSaveOwnership } from '../save/accountSaveOwnership.ts';
import type { GameServerClient } from '../serverLink/gameServerClient.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { createAircraftRelocator } from './aircraftRelocator.ts';
import { createMaintenanceOperations } from './maintenanceOperations.ts';
import { createAircraftStateChangeHandler } from './storeAircraftStateFromPage.ts';
import { createTransitArrival } from './transitArrival.ts';

interface FleetServices {
  readonly shared: SharedServices;
  readonly ownership: Pick<AccountSaveOwnership, 'ownsCanonicalSave'>;
  readonly authority: Pick<AuthorityState, 'authorityStatus'>;
  readonly gameServer: GameServerClient;
  readonly mirror: Mirror;
}

export const createFleetHandlers = ({ shared, ownership, authority, gameServer, mirror }: FleetServices) => {
  const { v1Caller } = gameServer;
  const { relocate, retryFerries } = createAircraftRelocator({ ...shared, ...gameServer, ...mirror });
  const { arrive, retryArrival } = createTransitArrival({ ...shared, ...gameServer });
  const maintenance = createMaintenanceOperations({ ...shared, ...gameServer });

  const handlers = {
    'v1:aircraft-local-intent': createAircraftStateChangeHandler({
      ...shared,
      ...ownership,
      ...authority,
      ...gameServer,
      ...mirror,
    }),
    'v1:aircraft-relocate': relocate,
    'v1:transit-arrive': arrive,
    'v1:aircraft-craft': async (craft_type, location_icao) => {
      const wish = `craft:${craft_type}:${location_icao ?? ''}`;
      const result = await v1Caller.mutate('craftAircraft', { craft_type, location_icao }, wish);
      if (result.ok) mirror.applyEconomyMirror(result.data.economy);
      return result;
    },
    'v1:aircraft-craft-grade': (instance_id, grade) =>
      v1Caller.mutate('craftGrade', { instance_id, grade }, `craft-grade:${instance_id}`),
    ...maintenance.handlers,
  } satisfies Partial<PageCallHandlers>;
  return { handlers, retryFerries, retrySenders: { AIRCRAFT_TRANSIT_ARRIVAL: retryArrival, ...maintenance.retrySenders } };
};
