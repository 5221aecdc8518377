/** What the player can do next for his flight, in one sentence. Null while he flies, and while a button says it. */
import type { FlightStage } from '../../rules/flight/flightStage.ts';
import type { MissionState } from '../state/missionState.ts';
import type { TextKey } from '../texts/texts.ts';
import type { FlightScreen } from './flightScreen.ts';
import { currentStage } from './ownFlight.ts';

type Seen = Pick<FlightScreen, 'landedAt' | 'isAircraftMismatch' | 'isAwayFromDeparture' | 'openWish'>;
type Step = (flight: MissionState, seen: Seen) => TextKey | null;

const report: Step = ({ canComplete }) => (canComplete ? null : 'mas_next_show');

/** The server prices all but check rides. Its price isn't asked for as long as nobody knows which aircraft has landed. */
const awaitPrice: Step = (flight, seen) => {
  const { activeMission, settlementPrep } = flight;
  if (settlementPrep.blockedCode) return 'mas_prep_blocked';
  if (settlementPrep.requested) return 'mas_prep_preparing';
  if (seen.isAircraftMismatch) return 'mas_next_aircraft';
  return activeMission?.isCheckRide ? report(flight, seen) : null;
};

const steps: Readonly<Record<FlightStage, Step>> = {
  FLYING: ({ phase }, { landedAt, isAircraftMismatch, isAwayFromDeparture }) => {
    if (phase === 'AT_DEPARTURE') return isAwayFromDeparture ? 'mas_next_depart' : null;
    const standsAtArrival = phase === 'APPROACHING_ARRIVAL' && landedAt !== null;
    if (!standsAtArrival) return null;
    return isAircraftMismatch ? 'mas_next_aircraft' : 'mas_next_land';
  },
  LANDED: awaitPrice,
  STOPPED: awaitPrice,
  PRICED: report,
  REPORTED: () => null,
  PAID: () => null,
};

export const nextStepOf = (flight: MissionState, seen: Seen): TextKey | null =>
  seen.openWish ? 'mas_unanswered' : steps[currentStage(flight)](flight, seen);
