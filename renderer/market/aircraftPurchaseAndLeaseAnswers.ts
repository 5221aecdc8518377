/** Updates the stores when the company has got an aircraft, and opens the dialog that presents it to the player. */

import type { V1Success } from '../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { formatAircraftLabel } from '../looks/aircraftNames.ts';
import { playSfx } from '../sound/soundEffects.ts';
import { bookCash } from '../state/cashBook.ts';
import { logFerryStart } from '../state/eventLogLines.ts';
import { findAircraftByServerId, usePlayerStore } from '../state/playerStore.ts';
import { t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { aircraftPictureSrc } from './AircraftPicture.tsx';
import { removeUsedCoupon, showAcquiredAircraftDialog } from './marketStore.ts';
import { readAircraftCoupons } from './useMarketData.ts';

type Acquired = Pick<ServerReplyData<'POST /v1/aircraft/purchase'>, 'economy' | 'aircraft'>;

/**
 * Returns true when the player sees the dialog that presents the aircraft. The experience that the hub's mechanics gain from
 * inspecting the aircraft isn't handled here: it arrives with the movement projection.
 */
export const receiveAircraft = async ({ economy, aircraft }: Acquired): Promise<boolean> => {
  const player = usePlayerStore.getState();
  player.applyServerEconomy(economy);
  player.reloadFromDb();
  playSfx('/sounds/ui/sell_item.mp3');
  const { transit_to_icao: hub, transit_arrives_at, location_icao, instance_id } = aircraft;
  const own = findAircraftByServerId(instance_id);
  const { name, short_name, registration, image_key } = await describeAircraft(aircraft);
  if (hub) logFerryStart(formatAircraftLabel({ name, short_name, registration }), location_icao ?? '', hub);
  // This is the arrival time that the map shows, too. `transit_arrives_at` is only the earliest time at which the server accepts
  // the arrival.
  const eta = hub && (own?.transit_eta ?? transit_arrives_at);
  const arrivesInMs = eta ? Date.parse(eta) - getUtcNow() : 0;
  return showAcquiredAircraftDialog({ name, image: aircraftPictureSrc(image_key), registration, arrivesInMs });
};

const describeAircraft = async ({ aircraft_type_id, registration }: Acquired['aircraft']) => {
  const type = await window.aircraftAPI.getById(aircraft_type_id);
  const { display_name: name = aircraft_type_id, short_name = '', image_key = '' } = type ?? {};
  return { name, short_name, image_key, registration: registration ?? '' };
};

export type FactoryNewAircraftReply = ServerReplyData<'POST /v1/aircraft/purchase'>;

/** Like `receiveAircraft`, for a new aircraft. `coupon` is the id of the item that was spent on the purchase. */
export const receiveNewAircraft = async (data: FactoryNewAircraftReply, coupon: string | null): Promise<boolean> => {
  const isSeen = await receiveAircraft(data);
  if (data.inventory) await readAircraftCoupons();
  // If the answer contains no inventory, the save still contains the spent coupon. So the coupon is removed from the store here.
  else if (coupon) removeUsedCoupon(coupon);
  return isSeen;
};

export type UsedAircraftReply = ServerReplyData<'POST /v1/market/used/purchase'>;

export const receiveUsedAircraft = async (
  data: UsedAircraftReply,
  { requestId }: Pick<V1Success, 'requestId'>,
): Promise<boolean> => {
  const { aircraft, breakdown } = data;
  const { name, registration } = await describeAircraft(aircraft);
  const life = `${t('tx_remaining_life')} ${Math.round((aircraft.remaining_life_hours / aircraft.max_life_hours) * 100)}%`;
  const entry = { type: 'AIRCRAFT_BUY_USED', amount: -breakdown.total, description: `${name} (${registration}) ${life}` };
  await bookCash({ requestId, data }, entry);
  return receiveAircraft(data);
};
