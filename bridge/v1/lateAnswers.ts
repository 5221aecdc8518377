/** Answers that got lost, and came when the main process asked for them again. */
import type { MovementProjection } from '../../rules/records/movement.ts';
import type { ServerCallName, ServerReplyData } from '../../rules/records/server/calls.ts';
import { carries, push } from '../table.ts';

/**
 * The calls that the main process asks again by itself, with the same request id, until there is a definite answer.
 * Durable operations tell of their ends on channels of their own.
 */
export type AskedAgain = Extract<
  ServerCallName,
  | 'POST /v1/economy/loan/borrow'
  | 'POST /v1/economy/loan/repay'
  | 'POST /v1/shop/buy'
  | 'POST /v1/inventory/sell'
  | 'POST /v1/inventory/sell-all'
>;

interface Answered<Call extends AskedAgain> {
  readonly call: Call;
  readonly requestId: string;
  /** What the player wanted, in one text. */
  readonly wish: string;
  readonly data: ServerReplyData<Call>;
  readonly projection?: MovementProjection;
}

interface Refused {
  readonly call: AskedAgain;
  readonly requestId: string;
  readonly wish: string;
  /** The server's code, or that of the game's rule. */
  readonly refusal: string;
}

/** What the answer means is already in the save, the ledger included. */
export type LateAnswer = { [Call in AskedAgain]: Answered<Call> }[AskedAgain] | Refused;

export const lateAnswerMembers = {
  onLateAnswer: push('v1:late-answer', carries<[answer: LateAnswer]>()),
} as const;
