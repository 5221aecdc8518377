/** Removes the emoji at the beginning of a text. Screens draw a picture instead, because not every system has the emoji. */
export const removeLeadingEmoji = (text: string): string => text.replace(/^[^\p{L}]+/u, '');
