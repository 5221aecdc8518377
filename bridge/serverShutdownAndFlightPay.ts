/** What the main process tells the page about an announced shutdown of the game server. */
import type { ServerMaintenanceNotice } from '../rules/records/server/serverReply.ts';

export interface MaintenanceNotice extends Omit<ServerMaintenanceNotice, 'expected_end_at'> {
  readonly expected_end_at?: string | null;
}

export type ShutdownPhase = 'scheduled' | 'announcing' | 'settling' | 'complete' | 'blocked' | 'failed' | 'closing';

export interface MaintenanceState {
  /** Increases with each new state. A state with a lower number than the page has already received is out of date. */
  readonly sequence: number;
  readonly notice: MaintenanceNotice | null;
  readonly remainingMs: number;
  /** Whether the program is about to quit because of the shutdown. */
  readonly closing: boolean;
  readonly phase: ShutdownPhase;
  readonly result: MaintenanceSettlementResult | null;
  readonly error: string | null;
  /** Whether the shutdown was called off after the program had begun to settle the player's flight. */
  readonly cancelled: boolean;
}

/** What became of the flight that the shutdown ended. */
export interface MaintenanceSettlementResult {
  readonly kind: 'mission' | 'checkride' | 'cancelled' | 'none' | 'closed';
  readonly cash: number;
  readonly xp: number;
  /** The share of the route that was paid for, from 0 to 1. */
  readonly progressRatio: number | null;
  readonly offerToken?: string;
}
