/** Simulates a whole desktop, without processes or network, for tests of the main process. */
import { randomBytes } from 'node:crypto';
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import type { Desktop, ProgramFolders } from '../desktop.ts';
import { createSecretStore, type SecretKeyStorage } from '../system/secretStore.ts';
import { createUpdaterThatAlwaysFails } from '../system/updaterThatAlwaysFails.ts';
import { createSimulatedWindow, type SimulatedWindow } from './simulatedWindow.ts';

/**
 * What stays on a computer between two runs of the program: folders, the key for secrets, and the lock against a second program.
 */
export interface SimulatedComputer {
  readonly folders: ProgramFolders;
  readonly credentialStore: SecretKeyStorage;
  /** Tells the running program that the program was started again. Null while no program holds the lock. */
  lockHolder: (() => void) | null;
  /** Deletes the folders. */
  remove(): void;
}

interface SimulatedDesktop extends Desktop {
  readonly machine: SimulatedComputer;
  /** All windows that were ever opened, the oldest first. */
  readonly windows: readonly SimulatedWindow[];
  readonly openedAddresses: readonly string[];
  readonly shownMessages: readonly { readonly title: string; readonly message: string }[];
  readonly exitCodes: readonly number[];
  requestQuit(): void;
}

export interface SimulatedDesktopOptions extends Partial<Pick<Desktop, 'packaged' | 'version' | 'locale' | 'updater'>> {
  /** Pass the machine of an earlier desktop to simulate another start of the program on the same computer. */
  readonly machine?: SimulatedComputer;
}

/** Tries several times, because a program that has just ended might still be writing into the folder. */
const removeFolder = (folder: string, tries = 10): void => {
  try {
    rmSync(folder, { recursive: true, force: true });
  } catch (error) {
    if (tries === 1) throw error;
    removeFolder(folder, tries - 1);
  }
};

export const createSimulatedComputer = (): SimulatedComputer => {
  const root = mkdtempSync(path.join(tmpdir(), 'memory-desktop-'));
  const createFolder = (name: string) => {
    const folder = path.join(root, name);
    mkdirSync(folder);
    return folder;
  };
  const key = randomBytes(32);
  return {
    folders: {
      application: createFolder('application'),
      resources: createFolder('resources'),
      userData: createFolder('userData'),
    },
    credentialStore: { read: () => key, write: () => undefined },
    lockHolder: null,
    remove: () => {
      try {
        removeFolder(root);
      } catch (error) {
        // Windows can't delete files that a running program still has open, so they are left behind.
        if (process.platform !== 'win32') throw error;
      }
    },
  };
};

export const createSimulatedDesktop = (options: SimulatedDesktopOptions = {}): SimulatedDesktop => {
  const { machine = createSimulatedComputer() } = options;
  let { folders } = machine;
  let tellOfSecondStart: (() => void) | undefined;
  const windows: SimulatedWindow[] = [];
  const openedAddresses: string[] = [];
  const shownMessages: { title: string; message: string }[] = [];
  const exitCodes: number[] = [];
  const quitListeners = new Set<() => void>();

  return {
    packaged: false,
    version: '1.2.3',
    locale: 'en',
    updater: createUpdaterThatAlwaysFails(),
    ...options,
    machine,
    windows,
    openedAddresses,
    shownMessages,
    exitCodes,
    secrets: createSecretStore(() => folders.userData, machine.credentialStore),
    get folders() {
      return folders;
    },
    useUserDataFolder: (userData) => {
      folders = { ...folders, userData };
    },
    takeSingleInstanceLock: async (onSecondStart) => {
      if (machine.lockHolder) {
        machine.lockHolder();
        return false;
      }
      tellOfSecondStart = onSecondStart;
      machine.lockHolder = onSecondStart;
      return true;
    },
    openWindow: async (windowOptions) => {
      windowOptions.onStarting?.();
      const window = createSimulatedWindow(windowOptions.size, await windowOptions.contents);
      windows.push(window);
      return window;
    },
    showMessage: async (title, message) => {
      shownMessages.push({ title, message });
    },
    openExternal: async (url) => {
      openedAddresses.push(url);
    },
    watchPower: () => () => undefined,
    onQuitRequested: (listener) => {
      quitListeners.add(listener);
    },
    exit: (code) => {
      exitCodes.push(code);
      if (machine.lockHolder === tellOfSecondStart) machine.lockHolder = null;
    },
    requestQuit: () => {
      for (const listener of quitListeners) listener();
    },
  };
};
