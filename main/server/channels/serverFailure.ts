/** The game's own refusals stand as JSON in the message of a failure. */

import type { V1Failure } from '../../../rules/records/server/result.ts';
import { fields, readStored, text } from '../../../rules/shapes.ts';

interface ServerRefusal {
  /** Null for a plain text. */
  readonly code: string | null;
  /** Its beginning. */
  readonly detail: string | null;
}

const SHOWN_CHARACTERS = 300;

export const serverFailureOf = (message: string | undefined): ServerRefusal => {
  if (!message) return { code: null, detail: null };
  const detail = message.slice(0, SHOWN_CHARACTERS);
  // A plain text has no code.
  return { code: readStored(message, fields({ code: text }))?.code ?? null, detail };
};

/** The rule of the game that refused it, else the server's code. */
export const reasonOf = ({ code, message }: Pick<V1Failure, 'code' | 'message'>): string => serverFailureOf(message).code ?? code;
