/**
 * What all players share. Whoever needs more adds a field here and its first value in `emptyWorld`, as in
 * `game.ts`.
 */
import type { ServerRewardEvent } from '../rules/records/server/accountCalls.ts';
import type { ServerMaintenanceNotice } from '../rules/records/server/envelope.ts';

export interface World {
  /** Null until the first announcement. */
  maintenance: ServerMaintenanceNotice | null;
  rewardEvents: ServerRewardEvent[];
}

export const worldRecordKeys: Readonly<Partial<Record<keyof World, string>>> = {};

export const emptyWorld = (): World => ({ maintenance: null, rewardEvents: [] });
