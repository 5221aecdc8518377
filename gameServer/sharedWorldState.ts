/**
 * The records that all players share. To store further data, add a field here and its initial value in `createEmptyWorldState`.
 */
import type { ServerMail, TemporaryRewardMultiplier } from '../rules/records/server/accountCalls.ts';
import type { ServerMaintenanceNotice } from '../rules/records/server/serverReply.ts';
import type { BoardContract } from './contracts/board.ts';

export interface SharedWorldState {
  /** The latest notice of a shutdown. Null until the first one is announced. */
  maintenance: ServerMaintenanceNotice | null;
  /** The revisions of announced shutdowns that were called off. */
  withdrawnShutdowns: number[];
  rewardEvents: TemporaryRewardMultiplier[];
  players: SimulatedPlayer[];
  mails: ServerMail[];
  contracts: BoardContract[];
  /** The latest half hour for which contracts have been made, counted from the epoch. Null until a player looks at the board. */
  contractSlot: number | null;
  /** For tests: the seconds that each flight of a hired crew takes, however far it goes. Null for the real time. */
  aiTotalSec: number | null;
}

/** A player whom the server has invented. */
export interface SimulatedPlayer {
  readonly user_id: number;
  readonly captain_name: string;
  readonly company_name: string;
  readonly level: number;
  /** 0 to 100. */
  readonly reputation: number;
  readonly hub_icao: string;
  /** The player's values in the ranking, by category. */
  readonly records: Readonly<Record<string, number>>;
}

export const idFieldBySharedRecord: Readonly<Partial<Record<keyof SharedWorldState, string>>> = { contracts: 'contract_id' };

export const createEmptyWorldState = (): SharedWorldState => ({
  maintenance: null,
  withdrawnShutdowns: [],
  rewardEvents: [],
  players: [],
  mails: [],
  contracts: [],
  contractSlot: null,
  aiTotalSec: null,
});
