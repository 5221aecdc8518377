/** A text whose first sign is drawn beside it: not every system has a picture for it. */
export const withoutEmoji = (text: string): string => text.replace(/^[^\p{L}]+/u, '');
