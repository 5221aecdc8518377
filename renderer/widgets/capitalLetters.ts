/**
 * Turns the player's input into capitals, and full-width letters into normal ones. The result must not be written back into the
 * input field: if an input method is still composing the text, letters would be doubled. The field's class `in-capitals` shows
 * capitals without changing the text.
 */
export const toCapitalLetters = (written: string): string => written.normalize('NFKC').trim().toUpperCase();
