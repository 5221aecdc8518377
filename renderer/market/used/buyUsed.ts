/** Buys a used aircraft. The main process stores the request until the server has answered it. */
import { usedPurchasePrice } from '../../../rules/market/aircraftPrices.ts';
import { calcUsedDeliveryCost, calcUsedDeliveryDurationMs } from '../../../rules/market/usedAircraftDelivery.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { isWishStored, settle } from '../../state/settle.ts';
import { tellOfMissingAnswer } from '../../state/wishOutcomes.ts';
import { t } from '../../texts/texts.ts';
import { receiveUsedAircraft, type UsedAircraftReply } from '../aircraftPurchaseAndLeaseAnswers.ts';
import { purchaseErrorText } from '../aircraftPurchaseRefusalTexts.ts';
import { findPurchaseObstacle } from '../purchaseObstacles.ts';
import { generateUnusedRegistration } from '../registration.ts';
import { showNoticeIfTradeFailed } from '../tradeNotices.ts';
import { removeOffer, type UsedOffer } from './usedOffers.ts';

/** Returns the price of a used aircraft, and the cost and duration of its delivery to the hub. */
export const quoteOffer = ({ price, aircraft, distNm }: UsedOffer, discount: number) => {
  const aircraftPrice = usedPurchasePrice(price, discount);
  const delivery = distNm === null ? null : calcUsedDeliveryCost(distNm, aircraft);
  const durationMs = distNm === null ? null : calcUsedDeliveryDurationMs(distNm, aircraft.cruise_speed_kts);
  return { aircraftPrice, delivery, durationMs, total: aircraftPrice + (delivery ?? 0) };
};

/** Returns true when the company has the aircraft. */
export const buyUsed = async (offer: UsedOffer, discount: number): Promise<boolean> => {
  const { aircraft, icao, life_ratio } = offer;
  const { total } = quoteOffer(offer, discount);
  const obstacle = findPurchaseObstacle(aircraft, total, true);
  if (obstacle) return showNoticeIfTradeFailed(obstacle);
  const identity = await generateUnusedRegistration(icao, aircraft);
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
  const reason = await settle<UsedAircraftReply, string | null>(window.v1API.marketUsedPurchase(purchase), {
    done: async (data, answer) => {
      await receiveUsedAircraft(data, answer);
      removeOffer(offer.id);
      return null;
    },
    refused: ({ message }) => purchaseErrorText(message, aircraft, true),
    // A purchase that the main process has stored is sent again until the server answers.
    unanswered: (failure) => {
      if (!isWishStored(failure)) return t('ans_not_now');
      tellOfMissingAnswer();
      return '';
    },
  });
  return showNoticeIfTradeFailed(reason);
};
