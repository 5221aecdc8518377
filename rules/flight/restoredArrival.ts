/** Whether a flight that had arrived before the program was restarted still counts as arrived. */
import type { ActiveMission, MissionPhase } from '../records/mission.ts';
import type { AiProgressGate, MissionProgressParts } from '../records/missionProgress.ts';
import { type GroundContact, isArrivalGroundContact, isArrivalPrepareGroundContact } from './groundContact.ts';

type ArrivalState = Pick<MissionProgressParts, 'landingDetection' | 'landingBgm' | 'flightValidation'> & {
  readonly activeMission: ActiveMission | null;
  readonly phase: MissionPhase;
  readonly aiProgressGate: AiProgressGate;
};

/** The last landing of a signed, ordinary mission was found valid, and the aircraft had stopped. */
export const hasRecordedFinalStop = (state: ArrivalState, now: number): boolean => {
  const { activeMission: mission, phase, landingDetection, landingBgm, flightValidation, aiProgressGate: gate } = state;
  if (!mission?.token || mission.isCompetitive || mission.isCheckRide) return false;
  if (mission.isRoundTrip && mission.leg !== 2) return false;
  const stoppedAt = gate.postArrivalGraceStartedAt ?? 0;
  return (
    phase === 'APPROACHING_ARRIVAL' &&
    landingDetection.touchdownValid === true &&
    !landingDetection.crashDetected &&
    landingBgm.played &&
    !flightValidation.invalidated &&
    !gate.blockedByInvalidResume &&
    gate.postArrivalGraceGranted &&
    stoppedAt > 0 &&
    stoppedAt <= now
  );
};

/** Whether an arrival with its payment prepared may be taken up again. */
export const canRestoreReadyArrival = (
  arrival: GroundContact & {
    readonly phase: MissionPhase;
    /** The payment is prepared. */
    readonly ready: boolean;
    /** The touchdown was valid, so the aircraft may still be rolling. */
    readonly allowRollout: boolean;
    readonly invalidResume: boolean;
    readonly validatedArrivalAt: number | null | undefined;
    readonly at: number;
    readonly savedAtArrivalClose: boolean;
    readonly savedGroundSpeed: number;
  },
): boolean => {
  const { validatedArrivalAt, at, savedAtArrivalClose, savedGroundSpeed } = arrival;
  const isOnArrival = arrival.allowRollout ? isArrivalPrepareGroundContact : isArrivalGroundContact;
  return (
    arrival.phase === 'APPROACHING_ARRIVAL' &&
    arrival.ready &&
    !arrival.invalidResume &&
    typeof validatedArrivalAt === 'number' &&
    validatedArrivalAt >= 0 &&
    validatedArrivalAt <= at &&
    isOnArrival({ atArrivalClose: savedAtArrivalClose, onGround: true, groundSpeed: savedGroundSpeed }) &&
    isOnArrival(arrival)
  );
};
