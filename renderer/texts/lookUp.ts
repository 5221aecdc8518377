/** How a text is found, whichever table it stands in. */
import type { Language } from '../../rules/records/columns.ts';
import { getLang } from './language.ts';

export type Text = Readonly<Record<Language, string>>;
export type Texts = Readonly<Record<string, Text>>;

/** A key without a text shows as itself. An empty text is a text: some languages write no unit. */
export const lookUp = (texts: Texts, key: string): string => {
  // Own keys only: every object also answers to "constructor".
  const text = Object.hasOwn(texts, key) ? texts[key] : undefined;
  return text ? text[getLang()] : key;
};
