/** Reads an amount while the player types it: commas group the digits, and the caret stays behind the same digit. */

export const groupDigits = (digits: string): string => digits.replace(/\B(?=(\d{3})+$)/g, ',');

interface Typed {
  readonly digits: string;
  readonly caret: number;
}

/** Returns null when anything but digits and commas was typed. */
export const readAmount = (text: string, caret: number, most = Number.POSITIVE_INFINITY): Typed | null => {
  const typed = text.replaceAll(',', '');
  if (/\D/.test(typed)) return null;
  const digits = Number(typed) > most ? String(most) : typed;
  const before = text.slice(0, caret).replaceAll(',', '').length;
  // Keeps the caret behind the same digit, although the commas before it might have changed.
  const shown = groupDigits(digits);
  let place = 0;
  for (let count = 0; count < before && place < shown.length; place++) if (shown[place] !== ',') count++;
  return { digits, caret: place };
};

/**
 * Removes the cents from "1,234.56" and "1234,56". A comma counts as a decimal sign only after at least four digits and before at
 * most two. So "1500,000" has no cents: the player has typed a 1 in front of "500,000".
 */
const withoutCents = (text: string): string => text.replace(/^(\d{4,}(?=,\d{0,2}$)|[\d,]+(?=\.))[.,]\d*$/, '$1');

interface Field {
  readonly digits: string;
  /** The whole text that the player typed, including the cents, which the field doesn't show. */
  readonly typed: string;
}

/** Returns the field's new state after the player has changed its text to `text`, or null when `text` isn't an amount. */
export const editAmountText = (before: Field, text: string, caret: number, most?: number): (Typed & Field) | null => {
  const written = text.normalize('NFKC');
  const isGoneOn =
    written.slice(0, -1) === groupDigits(before.digits) && withoutCents(before.typed).replaceAll(',', '') === before.digits;
  const typed = isGoneOn ? before.typed + written.slice(-1) : written;
  const dollars = withoutCents(typed);
  const read = readAmount(dollars, dollars === text ? caret : dollars.length, most);
  return read && { ...read, typed };
};
