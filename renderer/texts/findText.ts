/** Finds a text in a table, in the player's language. */
import type { Language } from '../../rules/records/columnTypes.ts';
import { getLang } from './language.ts';

export type TranslatedText = Readonly<Record<Language, string>>;
export type TextTable = Readonly<Record<string, TranslatedText>>;

/**
 * Returns the text, or the key itself if the table doesn't have it. A text can be empty: after a rank, Korean writes 위, but
 * English writes nothing.
 */
export const findText = (texts: TextTable, key: string): string => {
  // Only the table's own keys count, since every object also has a "constructor".
  const text = Object.hasOwn(texts, key) ? texts[key] : undefined;
  return text ? text[getLang()] : key;
};
