/** The way to the next pilot rating: the fee, the server's offer, and the check ride that stands on the board. */
import type { CheckRideStatus } from '../../../rules/records/player.ts';
import type { RatingDefinition } from '../../../rules/staff/ratingLadder.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { parseStored } from '../../state/saveAccess.ts';
import { fill, type TextKey, t } from '../../texts/texts.ts';

/** By the server's rule. */
const refusals: Readonly<Record<string, TextKey>> = {
  NO_ROUTE: 'crm_err_no_dest',
  NO_HUB: 'crm_err_no_hub',
  MISSION_IN_PROGRESS: 'crm_err_mission_active',
  FEE_NOT_PAID: 'crm_err_fee_not_paid',
  RATING_NOT_NEXT: 'crm_err_rating_not_next',
};

/** `message` of the refusal: JSON with the code of the rule, or anything else. */
const checkRideOfferErrorText = (message: string | undefined): string => {
  const code: unknown = Object(parseStored(message)).code;
  return t((typeof code === 'string' && Object.hasOwn(refusals, code) && refusals[code]) || 'crm_err_generic');
};

/** Paid once for each rating, however often it is tried. */
export const dueFee = ({ index, fee }: RatingDefinition, paidRatings: readonly number[]): number =>
  paidRatings.includes(index) ? 0 : fee;

/** What keeps the player from applying; null when nothing does. */
const applicationObstacle = (rating: RatingDefinition): string | null => {
  const { level, balance, checkRidePaidRatings, hubIcaos } = usePlayerStore.getState();
  if (level < rating.requiredLevel) return fill(t('crm_err_level'), { lv: rating.requiredLevel });
  if (balance < dueFee(rating, checkRidePaidRatings)) return t('crm_err_balance');
  return hubIcaos.length > 0 ? null : t('crm_err_no_hub');
};

/** Gives the mission once it is stored, or the text that tells why there is none. What was paid stays paid. */
export const applyForCheckRide = async (rating: RatingDefinition): Promise<CheckRideStatus['mission'] | string> => {
  const obstacle = applicationObstacle(rating);
  if (obstacle) return obstacle;
  const { index, name, fee, categories } = rating;
  const paid = await window.v1API.checkRidePay(index);
  // In a conflict the fee has been paid before: the offer tells.
  if (!paid.ok && paid.code !== 'CONFLICT') return t('crm_err_generic');
  if (paid.ok) {
    usePlayerStore.getState().applyServerEconomy(paid.data.economy);
    usePlayerStore.getState().addCheckRidePaidRating(index);
  }
  const answer = await window.v1API.checkRideOffer(index);
  if (!answer.ok) return checkRideOfferErrorText(answer.message);
  const { dep, arr, token, offer_id, expires_at } = answer.data.offer;
  const mission = {
    ...{ ratingIndex: index, ratingName: name, fee, allowedCategories: categories },
    departureIcao: dep.icao,
    arrivalIcao: arr.icao,
    offerToken: token,
    offerId: offer_id,
    offerExpiresAt: expires_at,
  };
  const status = { status: 'ACTIVE', mission } as const;
  await window.gameStateAPI.startCheckRide(status);
  usePlayerStore.getState().setCheckRideStatus(status);
  return mission;
};
