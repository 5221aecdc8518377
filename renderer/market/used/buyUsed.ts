/** Buys a used aircraft. The main process keeps the purchase until the server has answered it. */
import { usedPurchasePrice } from '../../../rules/market/aircraftPrices.ts';
import { calcUsedDeliveryCost, calcUsedDeliveryDurationMs } from '../../../rules/market/usedDelivery.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { t } from '../../texts/texts.ts';
import { showNotice } from '../Notice.tsx';
import { findObstacle } from '../obstacles.ts';
import { orFailure, receiveAircraft } from '../receiveAircraft.ts';
import { purchaseErrorText } from '../refusals.ts';
import { registerAt } from '../registration.ts';
import { removeOffer, type UsedOffer } from './usedOffers.ts';

/** What it costs where it stands, and what it costs to bring it home. */
export const quoteOffer = ({ price, aircraft, distNm }: UsedOffer, discount: number) => {
  const aircraftPrice = usedPurchasePrice(price, discount);
  const delivery = distNm === null ? null : calcUsedDeliveryCost(distNm, aircraft);
  const durationMs = distNm === null ? null : calcUsedDeliveryDurationMs(distNm, aircraft.cruise_speed_kts);
  return { aircraftPrice, delivery, durationMs, total: aircraftPrice + (delivery ?? 0) };
};

/** True when it is the company's. */
export const buyUsed = async (offer: UsedOffer, discount: number): Promise<boolean> => {
  const { aircraft, icao, life_ratio } = offer;
  const { total, durationMs } = quoteOffer(offer, discount);
  const obstacle = findObstacle(aircraft, total, true);
  if (obstacle) {
    showNotice(obstacle);
    return false;
  }
  const identity = await registerAt(icao, aircraft);
  if (!identity) return false;
  const purchase = {
    listingId: offer.id,
    aircraftTypeId: aircraft.aircraft_id,
    pickupIcao: icao,
    lifeRatio: life_ratio,
    destinationIcao: usePlayerStore.getState().hubIcaos[0] ?? icao,
    registration: identity.registration,
    regCountry: identity.country,
  };
  const result = await orFailure(window.v1API.marketUsedPurchase(purchase));
  if (!result.ok) {
    // The main process goes on asking for it.
    showNotice(result.retryable ? t('mkt_buy_waiting') : purchaseErrorText(result.message, aircraft, true));
    return false;
  }
  const { data, requestId } = result;
  receiveAircraft(aircraft, data, { from: icao, durationMs: durationMs ?? 0 });
  const life = `${t('tx_remaining_life')} ${Math.round(life_ratio * 100)}%`;
  const entry = {
    source_key: requestId ? `request:${requestId}` : null,
    type: 'AIRCRAFT_BUY_USED',
    amount: -data.breakdown.total,
    balance_after: data.economy.balance,
    description: `${aircraft.display_name} (${data.aircraft.registration ?? identity.registration}) ${life}`,
    created_at: new Date().toISOString(),
  };
  // The main process has booked it already, without the words.
  window.flightLogAPI.addTransaction(entry).catch((error) => console.warn('[MarketTab] ledger', error));
  removeOffer(offer.id);
  return true;
};
