/** Answers for which the page doesn't wait: mostly they had got lost, and came when the main process asked for them again. */
import type { MovementProjection } from '../../rules/records/movement.ts';
import type { ServerCallName, ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import type { NextStep } from '../../rules/records/server/nextSteps.ts';
import { carries, push } from '../table.ts';

/**
 * The calls that the main process asks again by itself, with the same request id, until there is a definite answer.
 * Durable operations tell of their ends on channels of their own. A wish that never left the computer is not asked
 * again: its answer says "NETWORK_ERROR" and isn't `retryable`, for nothing was booked, and nothing will be.
 */
export type AskedAgain = Extract<
  ServerCallName,
  | 'POST /v1/account/rename'
  | 'POST /v1/economy/loan/borrow'
  | 'POST /v1/economy/loan/repay'
  | 'POST /v1/economy/settle-week'
  | 'POST /v1/aircraft/purchase'
  | 'POST /v1/aircraft/sell'
  | 'POST /v1/aircraft/lease'
  | 'POST /v1/aircraft/return-lease'
  | 'POST /v1/aircraft/renew-lease'
  | 'POST /v1/shop/buy'
  | 'POST /v1/inventory/sell'
  | 'POST /v1/inventory/sell-all'
  | 'POST /v1/ai-missions/cancel'
  | 'POST /v1/ai-missions/return-hub'
  | 'POST /v1/gacha/roll'
  | 'POST /v1/employees/hire-contract'
  | 'POST /v1/employees/enhance'
  | 'POST /v1/employees/promote-manual'
  | 'POST /v1/employees/reroll-skill'
  | 'POST /v1/employees/convert-card'
  | 'POST /v1/employees/convert-all-cards'
  | 'POST /v1/employees/assign'
  | 'POST /v1/employees/assign-batch'
  | 'POST /v1/employees/fire'
  | 'POST /v1/operations/employee-bonus'
  | 'POST /v1/hubs/designate'
  | 'POST /v1/office/upgrade'
  | 'POST /v1/operations/travel'
  | 'POST /v1/operations/craft'
  | 'POST /v1/operations/craft/grade'
  | 'POST /v1/operations/check-ride/pay'
  | 'POST /v1/reward-mails/claim'
>;

/** Those that aircraft and hired crews need to go on are asked again with all that depends on them. */
export type ToldLate = AskedAgain | 'POST /v1/operations/relocate' | 'POST /v1/ai-missions/collect';

/** What was wanted. */
interface Wish<Call extends ToldLate> {
  readonly call: Call;
  readonly requestId: string;
  /** In one text. */
  readonly wish: string;
  readonly request: ServerRequest<Call>;
  /** The aircraft or the person by name: perhaps nobody else knows that any more. */
  readonly about?: string;
  /** Not by the player, or long ago: he needs no news of it, but the stores do. */
  readonly isUnasked?: true;
}

interface Answered<Call extends ToldLate> extends Wish<Call> {
  readonly data: ServerReplyData<Call>;
  readonly projection?: MovementProjection;
  /** What he wants now. */
  readonly next?: NextStep;
}

interface Refused<Call extends ToldLate> extends Wish<Call> {
  /** The server's code, or that of the game's rule. */
  readonly refusal: string;
}

/** What the answer means is already in the save, the ledger included. */
export type LateAnswer = { [Call in ToldLate]: Answered<Call> | Refused<Call> }[ToldLate];

/** Of operations that are sent until there is an answer, and tell of their success on channels of their own. */
export type SentUntilAnswered = Extract<
  ServerCallName,
  'POST /v1/market/used/purchase' | 'POST /v1/maintenance/start' | 'POST /v1/maintenance/cancel'
>;

export const lateAnswerMembers = {
  onLateAnswer: push('v1:late-answer', carries<[answer: LateAnswer]>()),
  /** `refusal`: the server's code, or that of the game's rule. */
  onLateRefusal: push('v1:late-refusal', carries<[call: SentUntilAnswered, refusal: string]>()),
} as const;
