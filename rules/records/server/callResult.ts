/**
 * The result of a call to the game server, as the main process returns it to its own code and to the page. Also describes the
 * requests that have no definite answer yet.
 */
import type { MovementProjection } from '../movement.ts';
import type { StepAfterAnswer } from './stepsAfterAnswer.ts';

export type V1Result<Data = unknown> = V1Success<Data> | V1Failure;

export type V1Success<Data = unknown> = {
  readonly ok: true;
  readonly data: Data;
  /** Whether the server had already handled this request, and only repeated its earlier answer. */
  readonly replayed: boolean;
  /** Only present for calls that change something. */
  readonly requestId?: string;
  /** Where the player, the staff and the aircraft are after the change. Only present if any of them has moved. */
  readonly projection?: MovementProjection;
  /**
   * What the player wants to happen next, such as hiring the employee who was just drawn by lot. The caller has to carry this
   * out.
   */
  readonly next?: StepAfterAnswer;
};

export type V1Failure = {
  readonly ok: false;
  /** 0 when no answer came, or when the call was refused before it was sent. */
  readonly status: number;
  readonly code: string;
  /** When the game's rules have refused the call: JSON with the rule's own `code`. */
  readonly message?: string;
  /** Whether the same request could succeed later. */
  readonly retryable: boolean;
  /** Absent for calls that only read, and for those that were refused before they got an id. */
  readonly requestId?: string;
};

/** A state-changing request that has no definite answer yet. */
export type RequestJournalEntry = {
  readonly requestId: string;
  /** The path on the server. */
  readonly endpoint: string;
  /** The player's wish as a string. If the player repeats an open wish, it is sent as the same request, with the same id. */
  readonly fingerprint: string | null;
  readonly createdAt: string;
  readonly attempts: number;
  /** The account that sent the request, such as "account:7". Null in entries from the first versions of the game. */
  readonly accountId: string | null;
  /**
   * The body of the request, if the main process can repeat the request by itself. Null until the request is sent for the first
   * time: a lease gets its request id before the player confirms it. Absent in entries from the first versions of the game.
   */
  readonly body?: unknown;
  /**
   * The name of the aircraft or employee that the request is about. It is stored because they might have left the company when
   * the answer comes.
   */
  readonly about?: string;
  /** What the player wants to happen as soon as the server has answered. */
  readonly next?: StepAfterAnswer;
  /** Set when the server has answered, and only `next` is still to be done. */
  readonly isAnswered?: true;
};

/** A step that is to follow a request, and isn't done yet. */
export type OpenStepAfterAnswer = Pick<RequestJournalEntry, 'requestId' | 'endpoint'> & { readonly next: StepAfterAnswer };

/** A request to the server without a definite answer so far. */
export interface PendingRequest {
  readonly endpoint: string;
  readonly fingerprint: string | null;
}
