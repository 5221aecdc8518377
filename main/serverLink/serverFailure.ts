/** Reads the code and the beginning of the text from the message of a refusal. */
import { readRefusal } from '../../rules/serverRefusalReason.ts';

interface ServerRefusal {
  /** Null when the message is a plain text without a code. */
  readonly code: string | null;
  /** The beginning of the message. */
  readonly detail: string | null;
}

const SHOWN_CHARACTERS = 300;

export const serverFailureOf = (message: string | undefined): ServerRefusal => {
  if (!message) return { code: null, detail: null };
  const detail = message.slice(0, SHOWN_CHARACTERS);
  const { code } = readRefusal({ message });
  return { code: typeof code === 'string' ? code : null, detail };
};
