/**
 * One direction of the messages between page and main process. Both ends number what they send and
 * keep it until the other has confirmed it: so a lost line loses nothing, and what arrives twice is
 * known again.
 */

interface Outbox {
  /** Each a JSON list that begins with its number; the oldest first. */
  readonly unconfirmed: readonly string[];
  /** Gives the number and the text to send. Fails, and uses up no number, when the parts can't be copied. */
  add(...parts: readonly unknown[]): { readonly number: number; readonly text: string };
  confirm(number: number): void;
}

export const createOutbox = (): Outbox => {
  const unconfirmed: string[] = [];
  let last = 0;
  return {
    unconfirmed,
    add: (...parts) => {
      const text = JSON.stringify([last + 1, ...parts]);
      last += 1;
      unconfirmed.push(text);
      return { number: last, text };
    },
    confirm: (number) => {
      const confirmedBefore = last - unconfirmed.length;
      if (number > confirmedBefore) unconfirmed.splice(0, number - confirmedBefore);
    },
  };
};

// Confirming each message would double the traffic; this much may wait at the sender's end instead.
const confirmedTogether = 32_768;

interface Inbox {
  /** Number of the newest message taken. */
  readonly last: number;
  /** False for a message that came before, or whose predecessor is missing: it comes again. */
  take(number: number): boolean;
  /** Counts a text of the line; true when it is time to confirm. */
  isConfirmationDue(characters: number): boolean;
}

export const createInbox = (): Inbox => {
  let last = 0;
  let characters = 0;
  return {
    get last() {
      return last;
    },
    take: (number) => {
      if (number !== last + 1) return false;
      last = number;
      return true;
    },
    isConfirmationDue: (more) => {
      characters += more;
      if (characters < confirmedTogether) return false;
      characters = 0;
      return true;
    },
  };
};
