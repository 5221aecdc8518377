import { startBrowser } from './browser.ts';
import { unlessGone } from './devtools.ts';
import { showMessage } from './pageServices.ts';
import type { BrowserSetup } from './window.ts';
import { createWindowPlace } from './windowPlace.ts';

const size = { width: 640, height: 360 };

/** Shows a message where no window is open. Closing its window is an answer too. */
export const showMessageWindow = async (
  title: string,
  message: string,
  locale: string,
  { program, profile, ...setup }: BrowserSetup,
): Promise<void> => {
  const browser = await startBrowser(program, profile, { ...setup, title, background: '#0b1118', size, locale });
  const showCentred = async () => {
    await createWindowPlace(browser, size, { minimumSize: size, aspectRatio: 16 / 9 }).centre();
    await showMessage(browser.page, title, message);
  };
  await unlessGone(showCentred());
  browser.close();
  await browser.ended;
};
