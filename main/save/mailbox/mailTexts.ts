/** Assembles the texts of mails in the player's language. */
import type { Database } from 'better-sqlite3';
import { fill, type PlaceholderValues } from '../../../rules/fill.ts';
import { type Language, languages } from '../../../rules/records/columnTypes.ts';
import { fittingOrNull, oneOf } from '../../../rules/valueShapes.ts';

export type MailTexts<Key extends string = string> = Readonly<Record<Key, Readonly<Record<Language, string>>>>;

/** Returns the player's language, or Korean if the player has chosen none. */
export const readMailLanguage = (db: Database): Language =>
  toMailLanguage(db.prepare<[], unknown>('SELECT language FROM user_status').pluck().get());

export const toMailLanguage = (language: unknown): Language => fittingOrNull(oneOf(...languages), language) ?? 'ko';

/** Returns a function that looks up a text in this language, and fills in its placeholders, such as `{name}`, from `names`. */
export const createMailTranslator =
  <Key extends string>(texts: MailTexts<Key>, language: Language, names: PlaceholderValues = {}) =>
  (key: Key): string =>
    fill(texts[key][language], names);

/** Joins the parts with blank lines, and leaves out empty ones. */
export const joinParagraphs = (...parts: readonly string[]): string => parts.filter(Boolean).join('\n\n');
