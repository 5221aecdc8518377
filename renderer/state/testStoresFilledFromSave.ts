/** Loads the stores for a test, as in a page that has just loaded with the given save. */
import { vi } from 'vitest';
import type { LoadSyncSnapshot } from '../../bridge/gameState.ts';
import { stubVisiblePage } from '../testSimulatedPageVisibility.ts';

type Answer = (...args: unknown[]) => unknown;

export const loadPage = async (saved: Partial<LoadSyncSnapshot> | null, answers: Readonly<Record<string, Answer>> = {}) => {
  const calls: unknown[][] = [];
  const events: string[] = [];
  let save = saved;
  // The answer is looked up at each call, because a test can change `answers` or the save between two calls.
  const answerOf = (member: string): Answer | undefined => answers[member] ?? (member === 'loadSync' ? () => save : undefined);
  // Replaces every object of `window` that leads to the main process. Each call is recorded, and returns what `answers` says, or
  // else true.
  const bridgeObject = new Proxy(
    {},
    {
      get:
        (_, member: string) =>
        (...args: unknown[]) => {
          if (member !== 'loadSync') calls.push([member, ...args]);
          const answer = answerOf(member);
          return answer ? answer(...args) : Promise.resolve(true);
        },
    },
  );
  const names = [
    'gameStateAPI',
    'emailsAPI',
    'diagnosticsAPI',
    'aircraftAuditAPI',
    'aiMissionsAPI',
    'cloudSaveAPI',
    'v1API',
    'appAPI',
    'authAPI',
    'airportsAPI',
    'aircraftAPI',
    'flightLogAPI',
    'httpAPI',
    'itemsAPI',
    'leaderboardAPI',
    'mapTilesAPI',
    'marketAPI',
  ];
  /** Lets a test dispatch events of the window, such as `focus` and `online`. */
  const triggers = new EventTarget();
  vi.resetModules();
  stubVisiblePage();
  vi.stubGlobal('window', {
    ...Object.fromEntries(names.map((name) => [name, bridgeObject])),
    dispatchEvent: ({ type }: Event) => events.push(type),
    addEventListener: triggers.addEventListener.bind(triggers),
    removeEventListener: triggers.removeEventListener.bind(triggers),
  });
  return {
    /** Returns the calls to the main process since the last `takeCalls`, each with its name and its arguments. */
    takeCalls: () => calls.splice(0),
    events,
    triggers,
    replaceSave: (next: Partial<LoadSyncSnapshot> | null) => {
      save = next;
    },
    ...(await import('./playerStore.ts')),
    ...(await import('./missionStore.ts')),
    ...(await import('./staffStore.ts')),
    ...(await import('./movementProjection.ts')),
  };
};

/**
 * Updates the stores from the server, and keeps them up to date, as after a sign-in. Returns the function that ends the updates.
 */
export const startCompanyUpdatesFromServer = async (): Promise<() => void> => {
  const { keepCompanySynced, updateCompanyFromServer } = await import('../company/useCompanySync.ts');
  const stop = keepCompanySynced();
  await updateCompanyFromServer();
  return stop;
};

/** Lets a test write only those fields of a row, a snapshot or a mission that it needs. */
export const castPartialObject = <Whole>(part: Partial<NoInfer<Whole>>): Whole => part as Whole;
