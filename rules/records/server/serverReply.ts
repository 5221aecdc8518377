/** The form of every reply from the game server. */

/** The notice of a planned shutdown. Once the server has announced one, every reply contains the latest notice. */
export interface ServerMaintenanceNotice {
  /** Grows with each change. */
  readonly revision: number;
  /** False withdraws the announcement, or says that the downtime is over. */
  readonly enabled: boolean;
  readonly message: string;
  /** The time at which the server wrote the notice, by the server's own clock. */
  readonly server_time: string;
  /** Null when `enabled` is false. */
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
    /** "CONFLICT" when the game's rules refuse the call. The rule's own code is then in `message`, as JSON. */
    readonly code: string;
    readonly message: string;
    readonly retryable: boolean;
  };
  readonly maintenance?: ServerMaintenanceNotice;
}

export type ServerReply<Data> = ServerSuccess<Data> | ServerRefusal;

/** The header of a reply that only repeats an earlier one, because the server had already handled a request with the same id. */
export const REPEATED_REPLY_HEADER = 'x-idempotent-replay';
