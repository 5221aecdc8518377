/** What the window learns of an announced shutdown of the game server. */

export interface MaintenanceNotice {
  readonly revision: number;
  /** False withdraws the announcement. */
  readonly enabled: boolean;
  readonly message: string;
  /** Null when withdrawn. */
  readonly shutdown_at: string | null;
  /** The server's clock when it wrote the notice. */
  readonly server_time: string;
  readonly expected_end_at?: string | null;
}

export type MaintenancePhase = 'scheduled' | 'announcing' | 'settling' | 'complete' | 'blocked' | 'failed' | 'closing';

export interface MaintenanceState {
  /** A state with a lower number than one seen before is out of date. */
  readonly sequence: number;
  readonly notice: MaintenanceNotice | null;
  readonly remainingMs: number;
  /** The program has been asked to quit. */
  readonly closing: boolean;
  readonly phase: MaintenancePhase;
  readonly result: MaintenanceSettlementResult | null;
  readonly error: string | null;
  /** Withdrawn after the settlement had begun. */
  readonly cancelled: boolean;
}

/** What became of the flight that the shutdown ended. */
export interface MaintenanceSettlementResult {
  readonly kind: 'mission' | 'checkride' | 'cancelled' | 'none' | 'closed';
  readonly cash: number;
  readonly xp: number;
  /** Share of the route that was paid. */
  readonly progressRatio: number | null;
  readonly offerToken?: string;
}
