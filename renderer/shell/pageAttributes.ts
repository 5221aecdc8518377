/** The page's colours and language follow the settings. Each function gives the one that ends it. */
import { loadSettings, type Theme } from '../state/settingsRecord.ts';
import { getLang } from '../texts/language.ts';

const getTheme = (): Theme => loadSettings().theme;

const follow = (apply: () => void): (() => void) => {
  apply();
  window.addEventListener('wl:settings-changed', apply);
  return () => window.removeEventListener('wl:settings-changed', apply);
};

export const initTheme = () =>
  follow(() => {
    document.documentElement.dataset.theme = getTheme();
  });

export const initDocumentLang = () =>
  follow(() => {
    document.documentElement.lang = getLang();
  });
