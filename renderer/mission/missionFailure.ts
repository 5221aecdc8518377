/** What the mission's screen hands over when the flight has failed. */
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { CrashEvidence } from '../../rules/records/missionCrash.ts';

/** The last two are judged by the page alone, and never sent. */
export interface FailureEvidence extends Omit<CrashEvidence, 'cause'> {
  readonly cause: CrashEvidence['cause'] | 'SIM_DISCONNECT' | 'CHECK_RIDE_G_FORCE';
}

export interface MissionFailure {
  readonly mission: ActiveMission;
  readonly evidence: FailureEvidence;
  /** What the server took for a reported crash, -7 to 0. */
  readonly reputationDelta?: number | undefined;
  /** Of the crash notice that the main process keeps until the player has confirmed it. */
  readonly noticeOfferToken?: string | undefined;
}
