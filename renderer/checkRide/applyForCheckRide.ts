/** Applies for the check ride to the next pilot rating: pays the fee, asks the server for a flight and stores it. */
import { create } from 'zustand';
import type { CheckRideStatus } from '../../rules/records/player.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { readRefusalCode } from '../../rules/serverRefusalReason.ts';
import { RATING_DEFS, type RatingDefinition } from '../../rules/staff/playerLicenceRatings.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { tellPlayerIfAnswerPending } from '../state/serverAnswers.ts';
import { settle } from '../state/settle.ts';
import { carryOutNextStep, type StepOutcome } from '../state/stepsAfterAnswer.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';

/** What the player reads when the server refuses to offer a check ride, by the reason that the server names. */
const refusals: ReadonlyMap<string, TextKey> = new Map([
  ['NO_ROUTE', 'crm_err_no_dest'],
  ['NO_HUB', 'crm_err_no_hub'],
  ['MISSION_IN_PROGRESS', 'crm_err_mission_active'],
  ['FEE_NOT_PAID', 'crm_err_fee_not_paid'],
  ['RATING_NOT_NEXT', 'crm_err_rating_not_next'],
]);

/** Returns what the player still has to pay. A rating's fee is due only once, however often the check ride is tried. */
export const dueFee = ({ index, fee }: RatingDefinition, paidRatings: readonly number[]): number =>
  paidRatings.includes(index) ? 0 : fee;

/** Returns the reason why the player can't apply now, or null. */
const applicationObstacle = (rating: RatingDefinition): string | null => {
  const { level, balance, checkRidePaidRatings, hubIcaos, checkRideStatus } = usePlayerStore.getState();
  if (checkRideStatus) return t('crm_err_mission_active');
  if (level < rating.requiredLevel) return fill(t('crm_err_level'), { lv: rating.requiredLevel });
  if (balance < dueFee(rating, checkRidePaidRatings)) return t('crm_err_balance');
  return hubIcaos.length > 0 ? null : t('crm_err_no_hub');
};

/** Copies the server's answer about a paid fee into the store, whether the answer comes at once or late. */
export const receiveCheckRideFeeAnswer = ({
  economy,
  check_ride,
}: ServerReplyData<'POST /v1/operations/check-ride/pay'>): void => {
  usePlayerStore.getState().applyServerEconomy(economy);
  usePlayerStore.getState().addCheckRidePaidRating(check_ride.rating_index);
};

type Offer = ServerReplyData<'POST /v1/missions/check-ride/offer'>['offer'];

const storeCheckRide = async (rating: RatingDefinition, offer: Offer): Promise<CheckRideStatus['mission']> => {
  // If another application was quicker, its check ride stays, because the player might already be flying it.
  const { checkRideStatus: running } = usePlayerStore.getState();
  if (running) return running.mission;
  const { index, name, fee, categories } = rating;
  const mission = {
    ratingIndex: index,
    ratingName: name,
    fee,
    allowedCategories: categories,
    departureIcao: offer.dep.icao,
    arrivalIcao: offer.arr.icao,
    offerToken: offer.token,
    offerId: offer.offer_id,
    offerExpiresAt: offer.expires_at,
  };
  const status = { status: 'ACTIVE', mission } as const;
  await window.gameStateAPI.startCheckRide(status);
  usePlayerStore.getState().setCheckRideStatus(status);
  return mission;
};

type Applied = CheckRideStatus['mission'] | string;

/** Asks the server for a check ride whose fee is paid. Returns the mission, or a text that tells why there is none. */
const askForOffer = (rating: RatingDefinition): Promise<Applied> =>
  settle<{ readonly offer: Offer }, Applied>(window.v1API.checkRideOffer(rating.index), {
    done: ({ offer }) => storeCheckRide(rating, offer),
    refused: (refusal) => t(refusals.get(readRefusalCode(refusal)) ?? 'crm_err_generic'),
    unanswered: () => t('ans_not_now'),
  });

const apply = async (rating: RatingDefinition): Promise<Applied> => {
  const obstacle = applicationObstacle(rating);
  if (obstacle !== null) return obstacle;
  const { index: ratingIndex } = rating;
  const goOn = () => askForOffer(rating);
  return settle(window.v1API.checkRidePay(ratingIndex, { kind: 'CHECK_RIDE', ratingIndex }), {
    done: (paid, { requestId = '' }) => {
      receiveCheckRideFeeAnswer(paid);
      return carryOutNextStep(requestId, goOn);
    },
    // CONFLICT usually means that the fee has been paid before, so the page asks for the check ride. If the fee hasn't been paid,
    // the server refuses that request.
    refused: ({ code }) => (code === 'CONFLICT' ? goOn() : t('crm_err_generic')),
    unanswered: (failure) => (tellPlayerIfAnswerPending(failure) ? '' : t('ans_not_now')),
  });
};

/**
 * Whether an application is under way. The dialog itself can't remember this: the player could close it, open it again and apply
 * twice.
 */
export const useCheckRideApplication = create<{ readonly isRunning: boolean }>(() => ({ isRunning: false }));

const unlessOneRuns = async (application: () => Promise<Applied>): Promise<Applied> => {
  if (useCheckRideApplication.getState().isRunning) return '';
  useCheckRideApplication.setState({ isRunning: true });
  try {
    return await application();
  } finally {
    useCheckRideApplication.setState({ isRunning: false });
  }
};

/**
 * Resolves to the mission once it is stored, or to a text that tells why there is none. The text is empty when another
 * application is under way, or when the player already knows that an answer is missing. A paid fee also counts for the next try.
 */
export const applyForCheckRide = (rating: RatingDefinition): Promise<Applied> => unlessOneRuns(() => apply(rating));

/** To be called when the server confirms late that the fee is paid. Asks for the check ride, unless one is under way. */
export const requestPaidCheckRide = async (ratingIndex: number): Promise<StepOutcome> => {
  const hasRide = usePlayerStore.getState().checkRideStatus?.status === 'ACTIVE';
  const rating = RATING_DEFS.find(({ index }) => index === ratingIndex);
  const offered = rating && !hasRide && (await unlessOneRuns(() => askForOffer(rating)));
  return typeof offered === 'string' ? offered : null;
};
