/** Signs that nobody sees, but that turn the text around them about, or end its line; and half a sign. */
const hiddenSigns = /[\p{Bidi_Control}\p{Cc}\p{Zl}\p{Zp}\p{Cs}]/gu;

/** Longer than any name may be, so that whoever wishes for too long a one is still told; a screen full of them is soon drawn. */
const drawnLength = 160;

/** Others leave no trace, such as a joiner between two pictures, or only room. */
const seenSign = /[^\p{White_Space}\p{Default_Ignorable_Code_Point}\u2800]/u;

/** The name without what could make it pass for another player's, or hold up the page. Empty for nobody's, or when none of it shows. */
export const plainName = (name: string | null | undefined): string => {
  const plain = (name ?? '').slice(0, drawnLength).replace(hiddenSigns, '');
  return seenSign.test(plain) ? plain : '';
};
