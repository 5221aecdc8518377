/** Signs that nobody sees, but that turn the text around them about, or end its line. */
const hiddenSigns = /[\p{Bidi_Control}\p{Cc}\p{Zl}\p{Zp}]/gu;

/** The name without what could make it pass for another player's. Empty for nobody's. */
export const plainName = (name: string | null | undefined): string => (name ?? '').replace(hiddenSigns, '');
