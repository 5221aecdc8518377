/** The end of a check ride: the server grants the rating, and nothing else is earned. */
import type { ActiveMission } from '../../../rules/records/mission.ts';
import { mailRating } from '../../hub/checkRide/ratingMail.ts';
import { clearCheckRide } from '../../shell/effects/serverMaintenance.ts';
import { completeMission } from '../../state/completeMission.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { announceCompletion, showCompletion } from './completion.ts';
import { logFlight } from './flightRecords.ts';
import { readFlownFlight } from './flownFlight.ts';
import { realFlightSeconds } from './settleLocally.ts';

/** Gives its place on the ladder and the miles. Null: not now, and the ride can be reported again. */
const askForRating = async (offerToken: string, flightSeconds: number) => {
  const answer = await window.v1API.checkRideGrant(offerToken, flightSeconds).catch(() => null);
  // The player may have given it up meanwhile, or a repeated request may have ended it.
  if (!answer?.ok || useMissionStore.getState().activeMission?.token !== offerToken) return null;
  const { economy, pilot_rating_index: rating, special_granted: miles } = answer.data;
  return { economy, rating, miles };
};

/** Gives the code of what the player has to mend, or null. */
export const passCheckRide = async (mission: ActiveMission): Promise<string | null> => {
  const flight = readFlownFlight(mission);
  // Nobody could say that it was an aircraft of the rating.
  if (!flight.landed?.matched) return 'CHECK_RIDE_AIRCRAFT_MATCH_REQUIRED';
  const { token = '' } = mission;
  const { checkRideStatus, pilotRatingIndex: before } = usePlayerStore.getState();
  const isUnderWay = token !== '' && checkRideStatus?.mission.offerToken === token;
  const granted = isUnderWay ? await askForRating(token, realFlightSeconds(flight)) : null;
  // The main process asks again, and the ride can be reported again.
  if (isUnderWay && !granted) return null;

  announceCompletion(mission);
  if (granted) {
    const { economy, rating } = granted;
    usePlayerStore.getState().applyServerEconomy(economy);
    const nobody = { copilotHiredId: null, flightHours: 0, depCat: null, arrCat: null };
    completeMission(0, nobody, { userXpFromServer: true, missionXpBeforeH04: 0 });
    await window.gameStateAPI.completeCheckRide(token).catch((error) => console.error('[check ride]', error));
    usePlayerStore.setState({ pilotRatingIndex: rating, pilotRatingUnlockLevel: rating });
    clearCheckRide(token);
    mailRating(before, rating);
  } else {
    console.warn('[check ride] no rating: another one is under way');
  }
  // Only now: a ride that is reported twice is logged once.
  await logFlight(flight, null, flight.flightMin).catch((error) => console.error('[check ride] flight log:', error));
  showCompletion({
    ...{ flight, settlement: null, flightMin: flight.flightMin, droppedDefs: [] },
    specialCurrencyGained: granted?.miles ?? 0,
    acquiredRatingIndex: granted?.rating ?? null,
  });
  return null;
};
