/** What the main process keeps of a refusal's message. */
import { readRefusal } from '../../rules/serverRefusal.ts';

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
  const { code } = readRefusal({ message });
  return { code: typeof code === 'string' ? code : null, detail };
};
