/**
 * The characters that `sanitiseName` removes: control characters, line breaks, those that change the direction of writing, and
 * broken halves of emoji.
 */
const hiddenSigns = /[\p{Bidi_Control}\p{Cc}\p{Zl}\p{Zp}\p{Cs}]/gu;

/**
 * Names are cut to this length, so that even a huge one is shown quickly. The longest allowed name is shorter, so that the form
 * still notices names that are too long.
 */
const maxKeptLength = 160;

/** Matches a visible character: neither a space nor one of the joiners between emoji. */
const seenSign = /[^\p{White_Space}\p{Default_Ignorable_Code_Point}\u2800]/u;

/** Returns the name without characters that could make it look like another player's. Empty when no visible character is left. */
export const sanitiseName = (name: string | null | undefined): string => {
  const plain = (name ?? '').slice(0, maxKeptLength).replace(hiddenSigns, '');
  return seenSign.test(plain) ? plain : '';
};
