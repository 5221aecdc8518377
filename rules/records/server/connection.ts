/** How far the game server can be reached, and how far the save agrees with it. */
import type { ServerRewardEvent } from './accountCalls.ts';

export type ServerAvailability = {
  /** "offline" is believed for half a minute only. */
  readonly status: 'unknown' | 'online' | 'offline';
  /** Time of the call from which this is known. */
  readonly checkedAt: string | null;
  /** Only while offline. */
  readonly lastErrorCode: string | null;
};

export type AuthorityPhase = 'OFFLINE' | 'AUTHORITY_SYNC_PENDING' | 'READY' | 'SYNC_ERROR';

export type AuthorityStatus = {
  readonly phase: AuthorityPhase;
  readonly step: null;
  /** "COMPANY_GIVEN_UP": the server has none any more, mostly since the player gave it up on another computer. This save belongs to no company any more. */
  readonly errorCode: string | null;
  /** Of the last success, also after a later failure. */
  readonly syncedAt: string | null;
  readonly retryable: boolean;
  /** Absent until the server's state has been read. */
  readonly rewardEvents?: RewardEventDisplay | null;
};

export type RewardEventDisplay = {
  readonly events: readonly ServerRewardEvent[];
  /** Both in milliseconds since the epoch: the server's clock, and ours at that moment. */
  readonly serverTime: number;
  readonly receivedAt: number;
};
