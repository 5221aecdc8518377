/** How a rule says no: `throw conflict('INSUFFICIENT_FUNDS')`. Nothing that it has changed before is kept. */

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

/** The game's rules forbid it, for good. Screens read the code and the details. */
export const conflict = (code: string, details: object = {}): Refusal =>
  new Refusal(409, 'CONFLICT', JSON.stringify({ code, ...details }));

/** Too early: the client keeps the request and asks again. */
export const notYet = (): Refusal => new Refusal(409, 'CONFLICT', JSON.stringify({ code: 'NOT_YET' }), true);

/** The request itself is wrong. */
export const invalid = (what: string): Refusal => new Refusal(400, 'INVALID_REQUEST', what);

/** What the player owns, or the refusal for an id that he doesn't. */
export const found = <Value>(value: Value | null | undefined, code = 'NOT_FOUND'): Value => {
  if (value === null || value === undefined) throw conflict(code);
  return value;
};

/** The game's own code where there is one. What is no refusal is raised again. */
export const codeOf = (error: unknown): string => {
  if (!(error instanceof Refusal)) throw error;
  return error.code === 'CONFLICT' ? JSON.parse(error.message).code : error.code;
};
