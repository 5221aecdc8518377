/** The page's colours and language follow the settings. Each function gives the one that ends it. */
import { getLang } from '../texts/language.ts';
import { loadSettings, settingsChanged, type Theme } from './settingsRecord.ts';

const getTheme = (): Theme => loadSettings().theme;

const follow = (apply: () => void): (() => void) => {
  apply();
  window.addEventListener(settingsChanged, apply);
  return () => window.removeEventListener(settingsChanged, apply);
};

export const initTheme = () =>
  follow(() => {
    document.documentElement.dataset.theme = getTheme();
  });

export const initDocumentLang = () =>
  follow(() => {
    document.documentElement.lang = getLang();
  });
