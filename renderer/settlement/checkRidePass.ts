/** Ends a check ride that the player has passed: the server grants the rating and some miles, but no pay or experience. */
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { mailNewRating } from '../checkRide/ratingMail.ts';
import { forgetEndedCheckRide } from '../flight/cancelCheckRide.ts';
import { clearAnsweredWish, keepSendingWish, showWishRefusal } from '../flight/unansweredWish.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { settle } from '../state/settle.ts';
import { announceFlightResult, showFlightResult } from './completedFlightResult.ts';
import { completeMission } from './completeMission.ts';
import { logFlight } from './flightLogAndLedger.ts';
import { type FlownFlight, readFlownFlight } from './flownFlight.ts';
import { calculateActualFlightSeconds } from './settleWithoutServer.ts';

type Granted = Pick<
  ServerReplyData<'POST /v1/operations/check-ride/grant'>,
  'economy' | 'pilot_rating_index' | 'special_granted'
>;

const showPass = (flight: FlownFlight, granted: Granted | null): void => {
  showFlightResult({
    flight,
    settlement: null,
    flightMin: flight.flightMin,
    droppedDefs: [],
    specialCurrencyGained: granted?.special_granted ?? 0,
    acquiredRatingIndex: granted?.pilot_rating_index ?? null,
  });
};

/** To be called when the server has granted the rating, even if its answer comes long after the flight. */
export const endPassedCheckRide = (offerToken: string, granted: Granted): void => {
  const { economy, pilot_rating_index: rating } = granted;
  const { activeMission: mission, phase, report, endCheckRide } = useMissionStore.getState();
  const flight = mission?.token === offerToken && report ? readFlownFlight(mission) : null;
  usePlayerStore.getState().applyServerEconomy(economy);
  usePlayerStore.setState({ pilotRatingIndex: rating, pilotRatingUnlockLevel: rating });
  forgetEndedCheckRide(offerToken);
  mailNewRating(rating, offerToken);
  window.gameStateAPI.completeCheckRide(offerToken).catch((error) => console.error('[check ride]', error));
  if (mission?.token !== offerToken || phase === 'COMPLETED') return;
  clearAnsweredWish();
  if (!flight) {
    endCheckRide(offerToken);
    return;
  }
  announceFlightResult(mission);
  const nobody = { copilotHiredId: null, flightHours: 0, depCat: null, arrCat: null };
  completeMission(0, nobody, { userXpFromServer: true, missionXpBeforeH04: 0 });
  showPass(flight, granted);
};

const NO_RATING_WARNING = '[doComplete] 체크라이드 비적격 기체 — 레이팅 미지급 (방어 로직)';

/** Asks the server for the rating. Without an answer, `reportAgain` is called every half minute. */
export const requestCheckRideRating = async (mission: ActiveMission, reportAgain: () => unknown): Promise<void> => {
  const { token = '' } = mission;
  const flight = readFlownFlight(mission);
  const { noteReport } = useMissionStore.getState();
  // Without a recognised aircraft, nobody can tell whether the flight counts for this rating.
  if (!flight.landed?.matched) {
    console.warn(NO_RATING_WARNING);
    void noteReport(null);
    showWishRefusal('mas_rating_fail_title', { code: 'CHECK_RIDE_AIRCRAFT_MATCH_REQUIRED' }, 'mas_rating_fail_body');
    return;
  }
  // The flight log ignores a flight that it already holds, so reporting the flight several times does no harm.
  await logFlight(flight, null, flight.flightMin).catch((error) => console.error('[check ride] flight log:', error));
  if (usePlayerStore.getState().checkRideStatus?.mission.offerToken !== token) {
    console.warn(NO_RATING_WARNING);
    showPass(flight, null);
    return;
  }
  await settle(window.v1API.checkRideGrant(token, calculateActualFlightSeconds(flight)), {
    done: (granted) => endPassedCheckRide(token, granted),
    refused: (failure) => {
      void noteReport(null);
      useUnsavedFlightState.setState({ isReportRefused: true });
      showWishRefusal('mas_rating_fail_title', failure, 'mas_rating_fail_body');
    },
    unanswered: (failure) => keepSendingWish({ kind: 'report', ask: reportAgain }, failure),
  });
};
