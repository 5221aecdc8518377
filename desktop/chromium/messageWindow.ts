import { mkdirSync, mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { removeFolder } from '../system/removeFolder.ts';
import { findBrowserReachableFolder } from './browserReachableFolder.ts';
import { createMessagePage } from './firstBrowserPageHtml.ts';
import { launchBrowser } from './launchBrowser.ts';
import { startPageServer } from './pageServer.ts';
import { prepareProfile } from './profile.ts';
import { attachToPage, waitUntilShown } from './startBrowser.ts';
import type { BrowserSetup } from './window.ts';

const size = { width: 800, height: 450 };

/** Shows a message in a window of its own, until the player has answered or closed it. Fails when the browser doesn't show it. */
export const showMessageWindow = async (title: string, message: string, locale: string, setup: BrowserSetup): Promise<void> => {
  const server = await startPageServer({ html: async () => createMessagePage(title, message), icon: setup.icon });
  // The browser's profile is in a temporary folder, because the message might say that the player's own folder can't be written.
  const folder = findBrowserReachableFolder(setup.program, tmpdir());
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const profile = mkdtempSync(path.join(folder, 'message-'));
  try {
    prepareProfile(profile);
    const { devtools, ended, close } = launchBrowser(setup.program, profile, {
      ...setup,
      title,
      size,
      locale,
      serverPort: server.port,
      isFirst: true,
    });
    // If the browser can't reach the message, the message has to be shown without it. Other errors come from a browser that shows
    // the message, but can't be controlled.
    attachToPage(devtools, close)
      .then(({ page }) => waitUntilShown(page, server.shown, setup.program))
      .catch(({ message: error }: Error) => error === 'BROWSER_SILENT' && close());
    const outcome = await Promise.race([server.shown, ended.then(() => 'ended')]);
    if (outcome === 'ended') throw new Error('BROWSER_ENDED');
    await ended;
  } finally {
    server.close();
    // The player has read the message by now. If the profile can't be deleted, a line in the log is enough.
    await removeFolder(profile).catch(({ message }: Error) => console.warn(`[window] ${message}`));
  }
};
