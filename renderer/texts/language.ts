/** The language that the player reads. Korean until another one is chosen. */
import { type Language, languages } from '../../rules/records/columns.ts';
import { fields, oneOf, readStored } from '../../rules/shapes.ts';

let last: { readonly stored: string | null; readonly language: Language } = { stored: null, language: 'ko' };

/** Of the settings as they are stored now: a change shows in the very next text. */
export const getLang = (): Language => {
  try {
    const stored = localStorage.getItem('wl_settings');
    // A screen looks up hundreds of texts: read the record again only when it changed.
    if (stored !== last.stored) last = { stored, language: readLanguage(stored) };
    return last.language;
  } catch {
    // A locked storage: texts must show all the same.
    return 'ko';
  }
};

const settings = fields({ language: oneOf(...languages) });

const readLanguage = (stored: string | null): Language => readStored(stored, settings)?.language ?? 'ko';

/** For numbers, dates and names of countries. */
export const getIntlLocale = (): string => getLang();
