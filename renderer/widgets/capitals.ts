/**
 * What was written in a field of the class `in-capitals`, such as an airport's code. The field itself only looks like
 * capitals: whoever changes a text while an input method still composes it doubles its letters. Some write wide ones.
 */
export const inCapitals = (written: string): string => written.normalize('NFKC').trim().toUpperCase();
