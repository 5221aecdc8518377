/**
 * What all players share. Whoever needs more adds a field here and its first value in `emptyWorld`, as in
 * `game.ts`.
 */
import type { ServerMail, ServerRewardEvent } from '../rules/records/server/accountCalls.ts';
import type { ServerMaintenanceNotice } from '../rules/records/server/envelope.ts';
import type { BoardContract } from './contracts/board.ts';

export interface World {
  /** Null until the first announcement. */
  maintenance: ServerMaintenanceNotice | null;
  /** Revisions of shutdowns that never came. */
  withdrawnShutdowns: number[];
  rewardEvents: ServerRewardEvent[];
  players: SimulatedPlayer[];
  mails: ServerMail[];
  contracts: BoardContract[];
  /** The latest half hour for which contracts have been made, counted from the epoch. Null before anybody has asked. */
  contractSlot: number | null;
  /** For tests: so long every hired crew flies, however far it goes. Null: as long as it takes. */
  aiTotalSec: number | null;
}

/** Somebody who only seems to play. */
export interface SimulatedPlayer {
  readonly user_id: number;
  readonly captain_name: string;
  readonly company_name: string;
  readonly level: number;
  /** 0 to 100. */
  readonly reputation: number;
  readonly hub_icao: string;
  /** Of the ranking, by category. */
  readonly records: Readonly<Record<string, number>>;
}

export const worldRecordKeys: Readonly<Partial<Record<keyof World, string>>> = { contracts: 'contract_id' };

export const emptyWorld = (): World => ({
  maintenance: null,
  withdrawnShutdowns: [],
  rewardEvents: [],
  players: [],
  mails: [],
  contracts: [],
  contractSlot: null,
  aiTotalSec: null,
});
