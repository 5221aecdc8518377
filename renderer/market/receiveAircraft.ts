/** An aircraft has become the company's: the stores learn of it, and the player celebrates. */
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { ServerAircraft, ServerEconomy } from '../../rules/records/server/company.ts';
import type { V1Failure, V1Result } from '../../rules/records/server/result.ts';
import { playSfx } from '../hub/soundEffects.ts';
import { formatAircraftLabel, logFerryStart } from '../state/eventLogLines.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { pictureOf } from './AircraftPicture.tsx';
import { followLostDeal } from './lostDeals.ts';
import { celebrate } from './marketStore.ts';

/** A call that the main process refused is a failure like any other. */
export const orFailure = async <Data>(call: Promise<V1Result<Data>>): Promise<V1Result<Data>> => {
  const result = await call.catch((error): V1Failure => {
    console.error('[MarketTab]', error);
    return { ok: false, status: 0, code: 'NETWORK_ERROR', message: String(error), retryable: true };
  });
  if (!result.ok && result.code === 'NETWORK_ERROR') followLostDeal();
  return result;
};

interface Delivery {
  readonly from: string;
  readonly durationMs: number;
}

/** The mechanics at the hub have inspected it: what they learned comes with the movement projection. */
export const receiveAircraft = (
  type: Pick<CatalogueAircraft, 'display_name' | 'short_name' | 'image_key'>,
  { economy, aircraft }: { readonly economy: ServerEconomy; readonly aircraft: ServerAircraft },
  { from, durationMs }: Delivery,
): void => {
  const player = usePlayerStore.getState();
  player.applyServerEconomy(economy);
  player.reloadFromDb();
  playSfx('/sounds/ui/sell_item.mp3');
  const { registration, transit_to_icao: hub } = aircraft;
  const name = type.display_name;
  if (hub) logFerryStart(formatAircraftLabel({ name, short_name: type.short_name, registration }), from, hub);
  celebrate({
    name,
    image: pictureOf(type.image_key),
    registration: registration ?? '',
    arrivesInMs: hub ? durationMs : 0,
  });
};
