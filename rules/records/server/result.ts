/** What became of a call to the game server, as the main process tells it to everybody, the page included. */
import type { MovementProjection } from '../movement.ts';
import type { NextStep } from './nextSteps.ts';

export type V1Result<Data = unknown> = V1Success<Data> | V1Failure;

export type V1Success<Data = unknown> = {
  readonly ok: true;
  readonly data: Data;
  /** The server had done it before, and answered again. */
  readonly replayed: boolean;
  /** Of a mutation. */
  readonly requestId?: string;
  /** What the mutation changed in the save, when it moved somebody or something. */
  readonly projection?: MovementProjection;
  /** What the player wanted after it. Whoever gets the answer goes on with that. */
  readonly next?: NextStep;
};

export type V1Failure = {
  readonly ok: false;
  /** 0 when no answer came, or when the call was refused before it was sent. */
  readonly status: number;
  readonly code: string;
  /** Of a refusal by the game's rules: JSON with the rule's own `code`. */
  readonly message?: string;
  /** Whether the same request may succeed later. */
  readonly retryable: boolean;
  /** Of a mutation that got as far as having one. */
  readonly requestId?: string;
};

/** A state-changing request that has no definite answer yet. */
export type RequestJournalEntry = {
  readonly requestId: string;
  /** Path on the server. */
  readonly endpoint: string;
  /** What the player wanted, in one text: the same wish again is the same request. */
  readonly fingerprint: string | null;
  readonly createdAt: string;
  readonly attempts: number;
  /** Scope of the account. Null in entries of the first versions. */
  readonly accountId: string | null;
  /**
   * What was sent, of a request that the main process asks again by itself. Null for one that is only reserved, and was
   * never sent. Absent in entries of the first versions.
   */
  readonly body?: unknown;
  /** The aircraft or the person that it is about, by name: with the answer both may leave the company. */
  readonly about?: string;
  /** What the player wants after it. */
  readonly next?: NextStep;
  /** It has been booked, and only the next step is still to be done. */
  readonly isAnswered?: true;
};

/** It has been booked. What was to follow isn't done yet. */
export type OpenStep = Pick<RequestJournalEntry, 'requestId' | 'endpoint'> & { readonly next: NextStep };

/** A request to the server without a definite answer so far. */
export interface PendingRequest {
  readonly endpoint: string;
  readonly fingerprint: string | null;
}
