/** For tests: a page that has just loaded, over the save that the test gives it. */
import { vi } from 'vitest';
import type { LoadSyncSnapshot } from '../../bridge/gameState.ts';
import { showPage } from '../testAttention.ts';

type Answer = (...args: unknown[]) => unknown;

export const loadPage = async (saved: Partial<LoadSyncSnapshot> | null, answers: Readonly<Record<string, Answer>> = {}) => {
  const calls: unknown[][] = [];
  const events: string[] = [];
  let save = saved;
  // Looked up with each call: a test may change its mind.
  const answerOf = (member: string): Answer | undefined => answers[member] ?? (member === 'loadSync' ? () => save : undefined);
  // Every member of every bridge object: reads answer as told, everything else is noted and succeeds.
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
  /** Of the window: its focus, the connection. */
  const triggers = new EventTarget();
  vi.resetModules();
  showPage();
  vi.stubGlobal('window', {
    ...Object.fromEntries(names.map((name) => [name, bridgeObject])),
    dispatchEvent: ({ type }: Event) => events.push(type),
    addEventListener: triggers.addEventListener.bind(triggers),
    removeEventListener: triggers.removeEventListener.bind(triggers),
  });
  return {
    /** What the page asked for since the last look: each member with its arguments. */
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

/** The player is signed in: the company is brought in line with the server. Gives what ends that, once it has been tried. */
export const keepInLine = async (): Promise<() => void> => {
  const { keepCompanyInLine, bringCompanyInLine } = await import('../company/useCompanyData.ts');
  const stop = keepCompanyInLine();
  await bringCompanyInLine();
  return stop;
};

/** As much of a row, a snapshot or a mission as a test is about. */
export const partly = <Whole>(part: Partial<NoInfer<Whole>>): Whole => part as Whole;
