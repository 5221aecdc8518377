/** The real desktop: this computer's services, and a window in one of its browsers. */
import path from 'node:path';
import { findProfilesFolder } from './chromium/browserReachableFolder.ts';
import { findBrowsers } from './chromium/findBrowser.ts';
import { showMessageWindow } from './chromium/messageWindow.ts';
import { replaceProfileInSave } from './chromium/profile.ts';
import { type BrowserSetup, type ChromiumWindow, openWindow } from './chromium/window.ts';
import type { Desktop } from './desktop.ts';
import { showNativeMessageBox } from './system/nativeMessageBox.ts';
import { openExternal } from './system/openWebAddressInBrowser.ts';
import { findFoldersOfThisProgram, isPackaged, readProgramVersion } from './system/programFoldersAndVersion.ts';
import { createProgramUpdater } from './system/programUpdater.ts';
import { createSecretStore } from './system/secretStore.ts';
import { createSingleInstanceLock } from './system/singleInstance.ts';
import { createUpdaterThatAlwaysFails } from './system/updaterThatAlwaysFails.ts';
import { watchComputerSleep } from './system/watchComputerSleep.ts';

// SIGHUP comes when the terminal of the program is closed.
const quitSignals = ['SIGINT', 'SIGTERM', 'SIGHUP'] as const;

export const createRealDesktopServices = (): Desktop => {
  let folders = findFoldersOfThisProgram();
  const lock = createSingleInstanceLock(folders.userData);
  const packaged = isPackaged(folders.application);
  // `Intl.DateTimeFormat` returns the same locale, but takes 20 ms.
  const { locale } = new Intl.PluralRules().resolvedOptions();
  // On Linux one of these variables is set when there is a display. Other systems always have a display, but tests can still hide
  // the window there with an empty `DISPLAY`.
  const { DISPLAY = process.platform === 'linux' ? '' : 'the only one', WAYLAND_DISPLAY } = process.env;
  const headless = !DISPLAY && !WAYLAND_DISPLAY;
  let window: ChromiumWindow | undefined;

  /** Returns a setup for each browser of this computer, the best first. Each browser needs a profile of its own. */
  const setUpBrowsers = (): BrowserSetup[] =>
    findBrowsers().map((program, place) => ({
      program,
      profile: path.join(
        findProfilesFolder(program, folders.userData),
        place === 0 ? 'browser' : `browser-${path.parse(program).name}`,
      ),
      icon: path.join(folders.resources, 'icon.ico'),
      headless,
      debuggingPort: !packaged && process.env.WL_DEVTOOLS === '1',
    }));

  const exit = async (code: number): Promise<void> => {
    window?.destroy();
    await window?.ended;
    lock.release();
    process.exit(code);
  };
  const createUpdater = () =>
    createProgramUpdater({
      application: folders.application,
      // Each download empties this folder, so no folder of the player's own may have its name.
      workFolder: () => path.join(folders.userData, 'Wingloom-updates'),
      keyFile: path.join(folders.resources, 'update-key.pem'),
      start: { program: process.execPath, args: [...process.execArgv, ...process.argv.slice(1)] },
      exit: () => void exit(0),
    });

  return {
    packaged,
    version: readProgramVersion(folders.application),
    locale,
    secrets: createSecretStore(() => folders.userData),
    // A program that was started from the project folder never updates itself.
    updater: packaged ? createUpdater() : createUpdaterThatAlwaysFails(),
    get folders() {
      return folders;
    },
    useUserDataFolder: (userData) => {
      folders = { ...folders, userData };
    },
    takeSingleInstanceLock: lock.take,
    openWindow: async (options) => {
      await window?.ended;
      if (headless) console.log('[window] There is no display: the game runs without a visible window.');
      window = await showInAny(setUpBrowsers(), (setup) => {
        replaceProfileInSave(path.join(folders.userData, path.basename(setup.profile)), setup.profile);
        return openWindow(options, setup);
      });
      return window;
    },
    showMessage: async (title, message, english) => {
      // Without a display, nobody could answer the message.
      if (headless) return;
      try {
        await showInAny(setUpBrowsers(), (setup) => showMessageWindow(title, message, locale, setup));
      } catch (error) {
        if (!(await showNativeMessageBox(title, message, english))) throw error;
      }
    },
    openExternal,
    watchPower: watchComputerSleep,
    onQuitRequested: (listener) => {
      for (const signal of quitSignals) process.on(signal, listener);
    },
    exit,
  };
};

const browserFaults = ['BROWSER_SILENT', 'BROWSER_ENDED'];

/** Tries one browser after another, since a computer's policies might block only some of them. */
const showInAny = async <Shown>(
  setups: readonly BrowserSetup[],
  show: (setup: BrowserSetup) => Promise<Shown>,
): Promise<Shown> => {
  for (const [place, setup] of setups.entries()) {
    try {
      return await show(setup);
    } catch (error) {
      const mayGoOn = error instanceof Error && browserFaults.includes(error.message) && place < setups.length - 1;
      if (!mayGoOn) throw error;
      console.warn(`[window] ${error.message}: ${setup.program}`);
    }
  }
  throw new Error('BROWSER_MISSING');
};
