import { expect, test } from 'vitest';
import type { Browser } from './startBrowser.ts';
import { createWindowPlace } from './windowPlace.ts';

const rules = { minimumSize: { width: 1366, height: 768 }, aspectRatio: 16 / 9 };

/** Simulates a desktop that maximises the window at its start, and draws a title bar that the browser doesn't know of. */
const startMaximised = () => {
  let windowState = 'maximized';
  let bounds = { left: 0, top: 29, width: 1920, height: 1051 };
  const obeyLater = () =>
    setTimeout(() => {
      windowState = 'normal';
    }, 30);
  const answers: Record<string, (order: never) => unknown> = {
    'Browser.getWindowForTarget': () => ({ windowId: 1, bounds: { ...bounds, windowState } }),
    'Emulation.getScreenInfos': () => ({
      screenInfos: [{ isPrimary: true, availLeft: 0, availTop: 0, availWidth: 1920, availHeight: 1080 }],
    }),
    'Browser.setContentsSize': ({ width, height }: typeof bounds) => {
      if (windowState !== 'normal') throw new Error('Restore window to normal state before setting content size');
      bounds = { ...bounds, width, height };
    },
    'Browser.setWindowBounds': ({ bounds: wanted }: { readonly bounds: { readonly windowState?: string } }) => {
      if (wanted.windowState) obeyLater();
      else bounds = { ...bounds, ...wanted };
    },
  };
  const session = { send: async (method: string, order: never) => answers[method]?.(order), on: () => undefined };
  const browser = { devtools: session, page: session, targetId: 'page', lastBounds: null };
  return { browser: browser as unknown as Browser, bounds: () => bounds };
};

test('a window that is as large as the screen is shrunk until its title bar fits on the screen, too', async () => {
  const { browser, bounds } = startMaximised();
  const place = createWindowPlace(browser, { width: 1920, height: 1080 }, rules);
  await place.open(Promise.resolve());
  expect(bounds()).toEqual({ left: 35, top: 40, width: 1849, height: 1040 });
  // `pageSize` contains the new size even before the page reports it.
  await place.setOuterSize({ width: 1600, height: 900 });
  expect(place.pageSize).toEqual({ width: 1600, height: 900 });
});
