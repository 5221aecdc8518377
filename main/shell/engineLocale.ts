/** The language of the page engine. */

const ENGINE_LOCALE_ENV_KEYS = ['LANG', 'LC_ALL', 'LC_CTYPE'] as const;

type Environment = Record<string, string | undefined>;

/** Gives the tag for the engine, and writes it over those of the variables that hold no language tag. */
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
    // "Undetermined": so Node.js calls the system's language where `LC_ALL` is set, but empty.
    return canonical === 'und' ? undefined : canonical;
  } catch {
    // No language tag: "en_US.UTF-8" for one.
    return undefined;
  }
};
