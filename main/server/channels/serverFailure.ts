/** The game's own refusals stand as JSON in the message of a failure. */
import { fieldsOf } from '../../save/untypedFields.ts';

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
  try {
    const { code } = fieldsOf(JSON.parse(message));
    return { code: typeof code === 'string' ? code : null, detail };
  } catch {
    // A plain text has no code.
    return { code: null, detail };
  }
};
