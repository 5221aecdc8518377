import type { ActiveMission } from '../../rules/records/mission.ts';
import type { CrashEvidence } from '../../rules/records/missionCrash.ts';

/** A mission that has just failed, as its notice tells it. */
export interface MissionFailure {
  readonly mission: ActiveMission;
  readonly evidence: CrashEvidence;
  readonly reputationDelta?: number;
  /** Of a notice that the main process keeps until the player has confirmed it. */
  readonly noticeOfferToken?: string;
}
