import type { ActiveMission } from '../../rules/records/mission.ts';
import type { CrashEvidence } from '../../rules/records/missionCrash.ts';

/** The last two are judged by the page alone, and never sent. */
export interface FailureEvidence extends Omit<CrashEvidence, 'cause'> {
  readonly cause: CrashEvidence['cause'] | 'SIM_DISCONNECT' | 'CHECK_RIDE_G_FORCE';
}

/** A mission that has just failed, as its notice tells it. */
export interface MissionFailure {
  readonly mission: ActiveMission;
  readonly evidence: FailureEvidence;
  readonly reputationDelta?: number;
  /** Of a notice that the main process keeps until the player has confirmed it. */
  readonly noticeOfferToken?: string;
}
