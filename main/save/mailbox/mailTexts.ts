/** The language of the save, and how mails are put together in it. */
import type { Database } from 'better-sqlite3';
import { fill, type TextValues } from '../../../rules/fill.ts';
import { type Language, languages } from '../../../rules/records/columns.ts';
import { oneOf, sound } from '../../../rules/shapes.ts';

export type MailTexts<Key extends string = string> = Readonly<Record<Key, Readonly<Record<Language, string>>>>;

/** Korean unless the player chose another one. */
export const readMailLanguage = (db: Database): Language =>
  mailLanguage(db.prepare<[], unknown>('SELECT language FROM user_status').pluck().get());

export const mailLanguage = (language: unknown): Language => sound(oneOf(...languages), language) ?? 'ko';

/** Gives the texts of one language, with `names` in the place of `{name}` and the like. */
export const speak =
  <Key extends string>(texts: MailTexts<Key>, language: Language, names: TextValues = {}) =>
  (key: Key): string =>
    fill(texts[key][language], names);

/** Empty ones are left out. */
export const paragraphs = (...parts: readonly string[]): string => parts.filter(Boolean).join('\n\n');
