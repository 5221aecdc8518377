/** Whether the game server can be reached, and whether the save agrees with it. */
import type { TemporaryRewardMultiplier } from './accountCalls.ts';

export type ServerAvailability = {
  /** "offline" turns into "unknown" half a minute after the last call. */
  readonly status: 'unknown' | 'online' | 'offline';
  /** When the last call to the server ended. */
  readonly checkedAt: string | null;
  /** Null unless the status is "offline". */
  readonly lastErrorCode: string | null;
};

export type AuthorityPhase = 'OFFLINE' | 'AUTHORITY_SYNC_PENDING' | 'READY' | 'SYNC_ERROR';

export type AuthorityStatus = {
  readonly phase: AuthorityPhase;
  readonly step: null;
  /** "COMPANY_GIVEN_UP" when the server has no company any more, mostly because the player gave it up on another computer. */
  readonly errorCode: string | null;
  /** When the save last agreed with the server, even if a later attempt has failed. */
  readonly syncedAt: string | null;
  readonly retryable: boolean;
  /** Absent until the server's state has been read. */
  readonly rewardEvents?: RewardEventDisplay | null;
};

export type RewardEventDisplay = {
  readonly events: readonly TemporaryRewardMultiplier[];
  /**
   * The server's time when the reward events arrived. `receivedAt` is the same moment by this computer's clock. Both in
   * milliseconds since the epoch.
   */
  readonly serverTime: number;
  readonly receivedAt: number;
};
