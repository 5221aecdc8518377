/**
 * Numbers the messages in one direction between page and main process. The sender keeps each message until it is confirmed, so
 * that a lost connection loses none. By the number, the receiver recognises a message that arrives twice.
 */

interface Outbox {
  /** The messages that aren't confirmed yet, the oldest first. Each is a JSON list that begins with its number. */
  readonly unconfirmed: readonly string[];
  /** Returns the number and the text to send. When the parts can't be turned into JSON, it throws and uses up no number. */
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

// A confirmation is sent each time this many characters have arrived. Confirming each message by itself would double the traffic.
const confirmedTogether = 32_768;

interface Inbox {
  /** The number of the newest message that `take` has accepted. */
  readonly last: number;
  /**
   * Returns false for a message that has arrived before, or whose predecessor is missing. A message that comes too early is sent
   * again later.
   */
  take(number: number): boolean;
  /** To be called with the length of each text that arrives. Returns true when it is time to confirm. */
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
