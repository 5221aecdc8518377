/**
 * The errors with which a rule refuses a request: `throw conflict('INSUFFICIENT_FUNDS')`. All changes of that request are undone.
 */

export class Refusal extends Error {
  readonly status: number;
  readonly code: string;
  readonly retryable: boolean;

  constructor(status: number, code: string, message = code, retryable = false) {
    super(message);
    this.status = status;
    this.code = code;
    this.retryable = retryable;
  }
}

/** For a request that the game's rules forbid, so that asking again is useless. Screens read the code and the details. */
export const conflict = (code: string, details: object = {}): Refusal =>
  new Refusal(409, 'CONFLICT', JSON.stringify({ code, ...details }));

/** For a request that comes too early: the client keeps it, and sends it again later. */
export const tooEarlyRequest = (): Refusal => new Refusal(409, 'CONFLICT', JSON.stringify({ code: 'NOT_YET' }), true);

/** For a request whose content is invalid. `what` names the wrong part. */
export const invalidRequest = (what: string): Refusal => new Refusal(400, 'INVALID_REQUEST', what);

/** Returns the value that was looked up, or refuses the request when there is none. */
export const refuseIfMissing = <Value>(value: Value | null | undefined, code = 'NOT_FOUND'): Value => {
  if (value === null || value === undefined) throw conflict(code);
  return value;
};

/**
 * Returns the code of a refusal. If `conflict` has made the refusal, the code is inside its message. Throws any other error
 * again.
 */
export const refusalCodeOf = (error: unknown): string => {
  if (!(error instanceof Refusal)) throw error;
  return error.code === 'CONFLICT' ? JSON.parse(error.message).code : error.code;
};
