import type { ActiveMission } from '../../rules/records/mission.ts';
import type { CrashEvidence } from '../../rules/records/missionCrash.ts';

/**
 * Why a mission has failed, and what was measured. Only the page detects "SIM_DISCONNECT" and "CHECK_RIDE_G_FORCE", and it never
 * sends them to the server.
 */
export interface FailureEvidence extends Omit<CrashEvidence, 'cause'> {
  readonly cause: CrashEvidence['cause'] | 'SIM_DISCONNECT' | 'CHECK_RIDE_G_FORCE';
}

/** What the notice of a failed mission tells the player. */
export interface MissionFailure {
  readonly mission: ActiveMission;
  readonly evidence: FailureEvidence;
  readonly reputationDelta?: number;
  /** The mission's token, if the main process keeps the notice until the player has confirmed it. */
  readonly noticeOfferToken?: string;
}
