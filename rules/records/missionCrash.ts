/** A crash that ended a mission: how it was noticed, and what the player is told. */

export type CrashEvidence = {
  /** How the crash was noticed. */
  readonly cause: 'CRASH' | 'SIMULATOR' | 'IMPACT' | 'TOUCHDOWN';
  readonly gForce?: number;
  /** Feet per minute, never negative. */
  readonly touchdownFpm?: number;
};

/** What the player is told about a crash. The save keeps the last notice, even after the player has confirmed it. */
export type MissionCrashNotice = {
  readonly offerToken: string;
  /** The `ActiveMission` as JSON. */
  readonly missionJson: string;
  readonly evidence: CrashEvidence;
  /** -7 to 0. */
  readonly reputationDelta: number;
  readonly acknowledged?: true;
};
