/**
 * Keeps the page's colours and language in line with the settings. Each function starts this, and returns another function, which
 * stops it.
 */

import { onEventWithinPage } from '../state/eventsWithinPage.ts';
import { loadSettings, type Theme } from '../state/settingsRecord.ts';
import { getLang } from '../texts/language.ts';

const getTheme = (): Theme => loadSettings().theme;

const follow = (apply: () => void): (() => void) => {
  apply();
  return onEventWithinPage('wl:settings-changed', apply);
};

export const initTheme = () =>
  follow(() => {
    document.documentElement.dataset.theme = getTheme();
  });

export const initDocumentLang = () =>
  follow(() => {
    document.documentElement.lang = getLang();
  });
