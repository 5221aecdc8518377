/**
 * Stores small strings, such as maintenance reports, in the save and not in `localStorage`, because they belong to the career and
 * not to the computer. They are read once after each sign-in. The main process stores each change before the page uses it.
 */
import type { AccountReconcileResult } from '../../bridge/accountAndItsSave.ts';

interface ProgressSession {
  readonly snapshot: Map<string, string>;
  /**
   * The id of the sign-in after which the strings were read. The main process refuses writes that belong to an earlier sign-in.
   */
  readonly epoch: string;
}

let session: ProgressSession | null = null;

/**
 * Takes over the strings that the main process has read from the save, so that `getItem` can return them. Removes `legacyKeys`
 * from `localStorage`, because the save holds them now.
 */
export const hydrateGameProgressStorage = (
  values: AccountReconcileResult['progress'],
  progressEpoch: string,
  legacyKeys: readonly string[] = [],
): void => {
  session = { snapshot: new Map(Object.entries(values)), epoch: progressEpoch };
  for (const key of legacyKeys) localStorage.removeItem(key);
};

const write = (key: string, value: string | null): Map<string, string> => {
  if (!session) throw new Error('GAME_PROGRESS_NOT_HYDRATED');
  const answer = window.gameStateAPI.writeProgressSync(key, value, session.epoch);
  if (!answer.ok) throw new Error(answer.code || 'GAME_PROGRESS_WRITE_FAILED');
  return session.snapshot;
};

/** Until `hydrateGameProgressStorage` has been called, `getItem` returns null and writes throw. */
export const gameProgressStorage = {
  /**
   * Returns the id of the current sign-in. Code that has waited for something compares this id with the earlier one, to notice
   * that another player has signed in.
   */
  getEpoch: (): string | null => session?.epoch ?? null,
  getItem: (key: string): string | null => session?.snapshot.get(key) ?? null,
  setItem: (key: string, value: string): void => {
    write(key, value).set(key, value);
  },
  removeItem: (key: string): void => {
    write(key, null).delete(key);
  },
};

const legacyKey = /^(?:wl_ferry_pending|wl_hub_reserve|wl_maintenance_complete_notices|wl_maint_\d+|wl_craft_\w+)$/;

/** Returns the game progress that earlier versions kept in `localStorage`. */
export const collectLegacyGameProgress = (): Record<string, string> =>
  Object.fromEntries(Object.entries({ ...localStorage }).filter(([key]) => legacyKey.test(key)));
