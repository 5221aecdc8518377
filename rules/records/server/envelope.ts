/** How the game server wraps what it says. */

/** An announced shutdown. It comes with every reply once there was one. */
export interface ServerMaintenanceNotice {
  /** Grows with each change. */
  readonly revision: number;
  /** False withdraws the announcement, or says that the downtime is over. */
  readonly enabled: boolean;
  readonly message: string;
  readonly server_time: string;
  /** Null when not enabled. */
  readonly shutdown_at: string | null;
  readonly expected_end_at: string | null;
}

interface ServerSuccess<Data> {
  readonly success: true;
  readonly data: Data;
  readonly maintenance?: ServerMaintenanceNotice;
}

export interface ServerRefusal {
  readonly success: false;
  readonly error: {
    /** "CONFLICT" for every refusal of the game's rules: its own code then stands in `message`, as JSON. */
    readonly code: string;
    readonly message: string;
    readonly retryable: boolean;
  };
  readonly maintenance?: ServerMaintenanceNotice;
}

export type ServerReply<Data> = ServerSuccess<Data> | ServerRefusal;

/** Of a mutation whose request id the server knows: nothing was done a second time. */
export const REPLAY_HEADER = 'x-idempotent-replay';
