/** An aircraft has become the company's: the stores learn of it, and the player celebrates. */
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import type { V1Success } from '../../rules/records/server/result.ts';
import { formatAircraftLabel } from '../looks/aircraftNames.ts';
import { playSfx } from '../sound/soundEffects.ts';
import { bookCash } from '../state/cashBook.ts';
import { logFerryStart } from '../state/eventLogLines.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { pictureOf } from './AircraftPicture.tsx';
import { celebrate, spendCoupon } from './marketStore.ts';
import { readAircraftCoupons } from './useMarketData.ts';

type Acquired = Pick<ServerReplyData<'POST /v1/aircraft/purchase'>, 'economy' | 'aircraft'>;

/**
 * True when the player sees it. The mechanics at the hub have inspected it: what they learned comes with the movement
 * projection.
 */
export const receiveAircraft = async ({ economy, aircraft }: Acquired): Promise<boolean> => {
  const player = usePlayerStore.getState();
  player.applyServerEconomy(economy);
  player.reloadFromDb();
  playSfx('/sounds/ui/sell_item.mp3');
  const { transit_to_icao: hub, transit_arrives_at, location_icao, instance_id } = aircraft;
  const own = usePlayerStore.getState().aircraft.find(({ server_instance_id }) => server_instance_id === instance_id);
  const { name, short_name, registration, image_key } = await describeAircraft(aircraft);
  if (hub) logFerryStart(formatAircraftLabel({ name, short_name, registration }), location_icao ?? '', hub);
  // The time that the map counts to. The server's own one only says before when it can't arrive.
  const eta = hub && (own?.transit_eta ?? transit_arrives_at);
  const arrivesInMs = eta ? Date.parse(eta) - getUtcNow() : 0;
  return celebrate({ name, image: pictureOf(image_key), registration, arrivesInMs });
};

const describeAircraft = async ({ aircraft_type_id, registration }: Acquired['aircraft']) => {
  const type = await window.aircraftAPI.getById(aircraft_type_id);
  const { display_name: name = aircraft_type_id, short_name = '', image_key = '' } = type ?? {};
  return { name, short_name, image_key, registration: registration ?? '' };
};

export type NewAircraft = ServerReplyData<'POST /v1/aircraft/purchase'>;

/** `coupon`: the item that was spent on it. */
export const receiveNewAircraft = async (data: NewAircraft, coupon: string | null): Promise<boolean> => {
  const isSeen = await receiveAircraft(data);
  if (data.inventory) await readAircraftCoupons();
  // The save doesn't know yet that it is gone.
  else if (coupon) spendCoupon(coupon);
  return isSeen;
};

export type UsedAircraft = ServerReplyData<'POST /v1/market/used/purchase'>;

export const receiveUsedAircraft = async (data: UsedAircraft, { requestId }: Pick<V1Success, 'requestId'>): Promise<boolean> => {
  const { aircraft, breakdown } = data;
  const { name, registration } = await describeAircraft(aircraft);
  const life = `${t('tx_remaining_life')} ${Math.round((aircraft.remaining_life_hours / aircraft.max_life_hours) * 100)}%`;
  const entry = { type: 'AIRCRAFT_BUY_USED', amount: -breakdown.total, description: `${name} (${registration}) ${life}` };
  await bookCash({ requestId, data }, entry);
  return receiveAircraft(data);
};
