/**
 * Tells the page of answers that came after it had stopped waiting. Most of them came only when the main process repeated the
 * request, because the first answer got lost.
 */
import type { MovementProjection } from '../../rules/records/movement.ts';
import type { ServerCallName, ServerReplyData, ServerRequest } from '../../rules/records/server/calls.ts';
import type { StepAfterAnswer } from '../../rules/records/server/stepsAfterAnswer.ts';
import { declarePayloadType, pushChannel } from '../channelDeclarations.ts';

/**
 * The calls that the main process repeats, with the same request id, until the server gives a definite answer. Operations that
 * report their success on channels of their own aren't listed here. A request that couldn't leave this computer isn't repeated.
 * Its result has the code "NETWORK_ERROR", and `retryable` is false.
 */
export type RepeatedCall = Extract<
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

/**
 * The calls whose late answers are passed on to the page. The last two aren't in `RepeatedCall`, because they are repeated by the
 * code that moves aircraft and by the code that flies hired crews.
 */
export type ServerCallAnsweredLate = RepeatedCall | 'POST /v1/operations/relocate' | 'POST /v1/ai-missions/collect';

/** What was asked of the server. */
interface Wish<Call extends ServerCallAnsweredLate> {
  readonly call: Call;
  readonly requestId: string;
  /** Identifies the wish: requests for the same wish have the same string. */
  readonly wish: string;
  readonly request: ServerRequest<Call>;
  /** The name of the aircraft or employee, which might no longer be in the save when the answer comes. */
  readonly about?: string;
  /**
   * True when the player didn't ask for this, or asked long ago. In that case, the page only updates its stores, and shows no
   * message.
   */
  readonly isUnasked?: true;
}

interface Answered<Call extends ServerCallAnsweredLate> extends Wish<Call> {
  readonly data: ServerReplyData<Call>;
  readonly projection?: MovementProjection;
  /** What the player wants to do next. */
  readonly next?: StepAfterAnswer;
}

interface Refused<Call extends ServerCallAnsweredLate> extends Wish<Call> {
  /** The code of the game's rule that refused the request, or else the server's error code. */
  readonly refusal: string;
}

/** A late answer. Its effects are already in the save and in the ledger. */
export type LateAnswer = { [Call in ServerCallAnsweredLate]: Answered<Call> | Refused<Call> }[ServerCallAnsweredLate];

/** Operations that are repeated until the server answers, and that report their success on channels of their own. */
export type ServerCallRefusedLate = Extract<
  ServerCallName,
  'POST /v1/market/used/purchase' | 'POST /v1/maintenance/start' | 'POST /v1/maintenance/cancel'
>;

export const lateAnswerApiMembers = {
  onLateAnswer: pushChannel('v1:late-answer', declarePayloadType<[answer: LateAnswer]>()),
  /** `refusal` is the code of the game's rule that refused the operation, or else the server's error code. */
  onLateRefusal: pushChannel('v1:late-refusal', declarePayloadType<[call: ServerCallRefusedLate, refusal: string]>()),
} as const;
