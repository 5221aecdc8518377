/** Starts the page. This file stays small, because the interface is only loaded after the first paint. */
import { loadAirports } from './shell/startup/airportList.ts';
import { startStartupLoading } from './shell/startup/startupLoading.ts';
import { getLang } from './texts/language.ts';

// The start-up overlay needs these fonts if the system has none for the game's language, but it doesn't wait for them.
Promise.all([
  import('pretendard/dist/web/variable/pretendardvariable-dynamic-subset.css'),
  getLang() === 'ja' && import('./fonts/fonts.css'),
]).catch((error: unknown) => console.error('[Fonts] Load failed:', error));

const completeFlag = 'wl_startup_complete';

const wasShown = (): boolean => {
  try {
    return sessionStorage.getItem(completeFlag) === '1';
  } catch {
    return false;
  }
};

startStartupLoading(document, {
  showLoading: !wasShown() && document.documentElement.dataset.wlStartup !== 'skip',
  onPrepared: () => sessionStorage.setItem(completeFlag, '1'),
  loadRenderer: () => import('./shell/mountRenderer.tsx'),
  loadAirports,
  reload: () => location.reload(),
  onAirportError: (error) => console.error('[Airports] Load failed:', error),
});
