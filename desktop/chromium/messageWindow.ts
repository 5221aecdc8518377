import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { startBrowser } from './browser.ts';
import { unlessGone } from './devtools.ts';
import { showMessage } from './pageServices.ts';
import { runInPage } from './runInPage.ts';
import type { BrowserSetup } from './window.ts';
import { createWindowPlace } from './windowPlace.ts';

const size = { width: 800, height: 450 };

// The keys that answer the message or copy its text are left.
const hideBrowserScript = `() => {
  const cancel = (event) => ['Enter', ' ', 'Escape', 'Tab', 'a', 'c'].includes(event.key) || event.preventDefault();
  for (const type of ['keydown', 'contextmenu']) addEventListener(type, cancel, true);
}`;

/** Shows a message where no window is open. Closing its window is an answer too. */
export const showMessageWindow = async (title: string, message: string, locale: string, setup: BrowserSetup): Promise<void> => {
  // Apart from the player's own folder, which may be what the message is about.
  const profile = mkdtempSync(path.join(tmpdir(), 'message-'));
  try {
    const browser = await startBrowser(setup.program, profile, { ...setup, title, background: '#0b1118', size, locale });
    const showCentred = async () => {
      await createWindowPlace(browser, size, { minimumSize: size, aspectRatio: 16 / 9 }).centre();
      await runInPage(browser.page, hideBrowserScript);
      await showMessage(browser.page, title, message);
    };
    await unlessGone(showCentred());
    browser.close();
    await browser.ended;
  } finally {
    // A helper of the browser may still be writing.
    rmSync(profile, { recursive: true, force: true, maxRetries: 5 });
  }
};
