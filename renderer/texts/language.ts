/** Tells which language the player reads: Korean until another one is chosen. */
import { type Language, languages } from '../../rules/records/columnTypes.ts';
import { oneOf, parseAndCheckJson, shapeWithFields } from '../../rules/valueShapes.ts';

let last: { readonly stored: string | null; readonly language: Language } = { stored: null, language: 'ko' };

/** Returns the language in the stored settings, so that a change shows in the very next text. */
export const getLang = (): Language => {
  try {
    const stored = localStorage.getItem('wl_settings');
    // A screen looks up hundreds of texts, so the stored settings are parsed again only when they have changed.
    if (stored !== last.stored) last = { stored, language: readLanguage(stored) };
    return last.language;
  } catch {
    // Texts must show even if the storage can't be read.
    return 'ko';
  }
};

const settings = shapeWithFields({ language: oneOf(...languages) });

const readLanguage = (stored: string | null): Language => parseAndCheckJson(stored, settings)?.language ?? 'ko';

/** The locale for numbers, dates and names of countries. */
export const getIntlLocale = (): string => getLang();
