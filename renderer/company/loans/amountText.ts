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
