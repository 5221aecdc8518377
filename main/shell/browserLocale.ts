/** Chooses the language of the browser that draws the game's window. */

const ENGINE_LOCALE_ENV_KEYS = ['LANG', 'LC_ALL', 'LC_CTYPE'] as const;

type Environment = Record<string, string | undefined>;

/** Returns the browser's language tag. Also corrects `LANG` and similar variables in `environment` if they hold no valid tag. */
export const normalizeEngineLocaleEnvironment = (environment: Environment, systemLocale: string): string => {
  const fallback = canonicalTag(systemLocale) ?? 'en-US';
  for (const key of ENGINE_LOCALE_ENV_KEYS) {
    const value = environment[key];
    if (value && !canonicalTag(value)) environment[key] = fallback;
  }
  return fallback;
};

const canonicalTag = (tag: string): string | undefined => {
  try {
    const [canonical] = Intl.getCanonicalLocales(tag);
    // `und` means "undetermined". Node.js returns it as the system's language when `LC_ALL` is set, but empty.
    return canonical === 'und' ? undefined : canonical;
  } catch {
    // Texts such as "en_US.UTF-8" are no language tags, and end up here.
    return undefined;
  }
};
