/** How a mission ended in a crash, from the judgement to the notice that the player confirms. */

export type CrashEvidence = {
  /** What gave the crash away. */
  readonly cause: 'CRASH' | 'SIMULATOR' | 'IMPACT' | 'TOUCHDOWN';
  readonly gForce?: number;
  /** Without its sign. */
  readonly touchdownFpm?: number;
};

/** Stored in the save until the player has confirmed it. */
export type MissionCrashNotice = {
  readonly offerToken: string;
  /** An `ActiveMission`. */
  readonly missionJson: string;
  readonly evidence: CrashEvidence;
  /** -7 to 0. */
  readonly reputationDelta: number;
  readonly acknowledged?: true;
};
