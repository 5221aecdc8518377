/** How a text is found and filled, whichever table it stands in. */
import type { Language } from '../../rules/records/columns.ts';
import type { AirportsInText } from '../../rules/staff/airportCode.ts';
import { getLang } from './language.ts';

export type Text = Readonly<Record<Language, string>>;
export type Texts = Readonly<Record<string, Text>>;

/** A key without a text shows as itself. An empty text is a text: some languages write no unit. */
export const lookUp = (texts: Texts, key: string): string => {
  // Own keys only: every object also answers to "constructor".
  const text = Object.hasOwn(texts, key) ? texts[key] : undefined;
  return text ? text[getLang()] : key;
};

export type TextValues = Readonly<Record<string, string | number>> & AirportsInText;

/**
 * Puts the values in the place of their names: `fill(t('hgr_onair_n'), { n: 3 })`. All in one pass, since a player
 * may be called "{n}" or "$&".
 */
export const fill = (text: string, values: TextValues): string =>
  text.replace(/\{(\w+)\}/g, (placeholder, name: string) => String(Object.hasOwn(values, name) ? values[name] : placeholder));
