/** A placeholder for programs that can't update themselves: every attempt to find or install a new version fails. */
import type { ShellUpdater } from '../programUpdaterTypes.ts';

export const createUpdaterThatAlwaysFails = (): ShellUpdater => {
  const refuse = (): never => {
    throw new Error('UPDATER_NOT_AVAILABLE');
  };
  const ignore = (): void => undefined;
  return {
    setFeedURL: ignore,
    setRequestHeaders: ignore,
    checkForUpdates: async () => refuse(),
    downloadUpdate: async () => refuse(),
    takeInstallFailure: () => null,
    quitAndInstall: refuse,
    onProgress: () => ignore,
    onError: () => ignore,
  };
};
