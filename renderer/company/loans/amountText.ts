/** An amount as it is typed: grouped by commas, and the caret stays behind the same digit. */

export const groupDigits = (digits: string): string => digits.replace(/\B(?=(\d{3})+$)/g, ',');

interface Typed {
  readonly digits: string;
  readonly caret: number;
}

/** Null: something else than a number was typed. */
export const readAmount = (text: string, caret: number, most = Number.POSITIVE_INFINITY): Typed | null => {
  const typed = text.replaceAll(',', '');
  if (/\D/.test(typed)) return null;
  const digits = Number(typed) > most ? String(most) : typed;
  const before = text.slice(0, caret).replaceAll(',', '').length;
  // From the shortest beginning that holds as many digits.
  const shown = groupDigits(digits);
  let place = 0;
  for (let count = 0; count < before && place < shown.length; place++) if (shown[place] !== ',') count++;
  return { digits, caret: place };
};

/**
 * "1,234.56" and "1234,56" without what follows the decimal sign. A comma behind fewer digits groups them, or is about to. So
 * does one before three: a digit has been put in front of "500,000".
 */
const withoutCents = (text: string): string => text.replace(/^(\d{4,}(?=,\d{0,2}$)|[\d,]+(?=\.))[.,]\d*$/, '$1');

interface Field {
  readonly digits: string;
  /** With the signs that it doesn't show. */
  readonly typed: string;
}

/** `text`: the amount as it stood there, changed by the player. Null: nothing that could be one. */
export const changeAmount = (before: Field, text: string, caret: number, most?: number): (Typed & Field) | null => {
  const written = text.normalize('NFKC');
  const isGoneOn =
    written.slice(0, -1) === groupDigits(before.digits) && withoutCents(before.typed).replaceAll(',', '') === before.digits;
  const typed = isGoneOn ? before.typed + written.slice(-1) : written;
  const dollars = withoutCents(typed);
  const read = readAmount(dollars, dollars === text ? caret : dollars.length, most);
  return read && { ...read, typed };
};
