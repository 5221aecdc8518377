/**
 * Small texts that belong to the save and not to the machine. Read once, when the save is known to be the
 * signed-in account's; every write passes the main process first.
 */
import type { AccountReconcileResult } from '../../bridge/auth.ts';

interface ProgressSession {
  readonly snapshot: Map<string, string>;
  /** Names the sign-in for which the texts were read: the main process refuses writes of an earlier one. */
  readonly epoch: string;
}

let session: ProgressSession | null = null;

/** `legacyKeys` have moved into the save and leave the window's storage. */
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

/** Reads give null before the texts are there, but writes throw. */
export const gameProgressStorage = {
  /** Whoever awaits something compares it before and after. */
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

/** What earlier versions kept in the window's storage. */
export const collectLegacyGameProgress = (): Record<string, string> =>
  Object.fromEntries(Object.entries({ ...localStorage }).filter(([key]) => legacyKey.test(key)));
