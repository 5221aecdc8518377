/** For tests: the whole program beside a running game server, and the players who take turns at it. */
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { afterAll, expect, vi } from 'vitest';
import type { BridgeObjects } from '../../bridge/objects.ts';
import { publishBridgeObjects } from '../../bridge/publish.ts';
import type { SealedAnswer } from '../../bridge/table.ts';
import { createMemoryDesktop, createMemoryMachine } from '../../desktop/memory/memoryDesktop.ts';
import type { ServerCallName, ServerReplyData } from '../../rules/records/server/calls.ts';
import type { V1Result } from '../../rules/records/server/result.ts';
import { systemClock } from '../clock.ts';
import { startProgram } from '../shell/program.ts';
import { afterInHaste } from '../testClock.ts';
import { describeSavedCompany, describeServerCompany } from './testComparedCompany.ts';

/** The running sandbox. */
interface LocalWorld {
  readonly address: string;
  readonly gameSettings: Readonly<Record<string, string>>;
  readonly now: () => number;
  /** How many times faster the program waits than it would. */
  readonly haste?: number;
  /** Gives the token of an account. */
  signIn(googleSub: string): string;
}

type OpenedMember<Member> = Member extends (...args: infer Args) => infer Answer
  ? Answer extends Promise<unknown>
    ? Member
    : Answer extends SealedAnswer<infer Data>
      ? (...args: Args) => Promise<V1Result<Data>>
      : Member
  : Member;

/** The page has to say what follows from each end of a call. A test looks at the server's answers itself. */
type Opened<Objects> = {
  readonly [Name in keyof Objects]-?: {
    readonly [Member in keyof Required<Objects>[Name]]: OpenedMember<Required<Objects>[Name][Member]>;
  };
};

/** With the machine of an earlier one, it is the next start of the program. `leftOut`: steps that don't run. */
export const startTestProgram = async (sandbox: LocalWorld, machine = createMemoryMachine(), leftOut = /simulator/) => {
  const desktop = createMemoryDesktop({ machine });
  const { haste = 1 } = sandbox;
  const { application, userData } = machine.folders;
  mkdirSync(path.join(application, 'dist', 'main'), { recursive: true });
  writeFileSync(path.join(application, 'dist', 'main', 'bridge.js'), '');
  await startProgram(desktop, {
    args: [],
    env: { ...sandbox.gameSettings, WL_DEV_WORLD_URL: sandbox.address },
    clock: {
      ...systemClock,
      now: sandbox.now,
      after: afterInHaste(haste),
    },
    runStep: ({ name, run }) => (leftOut.test(name) ? undefined : run()),
  });
  const [window] = desktop.windows;
  if (!window) throw new Error('NO_WINDOW');
  const openPage = (): Opened<BridgeObjects> => {
    const published: BridgeObjects = {};
    publishBridgeObjects(published, window.page);
    const opened = published as Opened<BridgeObjects>;
    opened.appAPI.onMissionCheckpointRequested(async () => undefined);
    return opened;
  };
  let page = openPage();

  /** The game closes the file when it replaces the save, so it is opened anew each time. */
  const readSave = <Answer>(read: (db: Database) => Answer): Answer => {
    const db = new Sqlite(path.join(userData, 'save', 'game_state.db'));
    try {
      return read(db);
    } finally {
      db.close();
    }
  };

  /** In the browser, as one of the sandbox's accounts. */
  const signIn = async (googleSub: string) => {
    const { openedAddresses } = desktop;
    const before = openedAddresses.length;
    const login = page.authAPI.startGoogleLogin('en');
    await vi.waitFor(() => expect(openedAddresses.length).toBeGreaterThan(before));
    const state = new URL(openedAddresses.at(-1) ?? '').searchParams.get('state') ?? '';
    await fetch(`${sandbox.address}/auth/google/callback?${new URLSearchParams({ code: googleSub, state })}`);
    expect(await login).toMatchObject({ success: true, google_sub: googleSub });
    expect(await page.v1API.ping()).toMatchObject({ ok: true });
  };

  /** As the title screen does it. */
  const enter = async (googleSub: string) => {
    await signIn(googleSub);
    const reconciled = await page.authAPI.reconcileAccount(googleSub, {});
    return { ...reconciled, ...(await page.v1API.authoritySync()) };
  };

  const close = async () => {
    window.closeByPlayer();
    await vi.waitFor(() => expect(desktop.exitCodes).toEqual([0]));
  };

  const game = {
    ...page,
    machine,
    /** What the page before has asked for, nobody hears any more. */
    reloadPage: async () => {
      await window.reload();
      page = openPage();
      Object.assign(game, page);
    },
    readSave,
    /** The company's first one, as the page sees it. */
    readAircraft: async () => {
      const [aircraft] = (await page.v1API.getMovementProjectionAsync()).aircraft;
      if (!aircraft) throw new Error('NO_AIRCRAFT');
      return aircraft;
    },
    signIn,
    enter,
    /** A new player, whose company has nothing but what the server gives it. */
    foundCompany: async (googleSub: string, hubIcao = 'RKSI') => {
      await enter(googleSub);
      expect(page.gameStateAPI.newGame({ hubIcao })).toEqual({ ok: true });
      expect(await page.v1API.accountNewGame()).toMatchObject({ ok: true });
      expect(await page.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
    },
    signOut: async () => {
      await page.v1API.authorityLogout();
      await page.authAPI.logout();
    },
    /** Both should be equal. */
    compare: async (googleSub: string) => {
      const headers = { authorization: `Bearer ${sandbox.signIn(googleSub)}` };
      const read = async <Name extends ServerCallName>(name: Name): Promise<ServerReplyData<Name>> => {
        const response = await fetch(sandbox.address + name.replace('GET ', ''), { headers });
        return ((await response.json()) as { data: ServerReplyData<Name> }).data;
      };
      const [state, { sessions }] = [await read('GET /v1/state/sync'), await read('GET /v1/ai-missions')];
      return { saved: readSave(describeSavedCompany), onServer: describeServerCompany(state, sessions) };
    },
    close,
    /** Nothing is left of the player's computer. */
    end: async () => {
      if (desktop.exitCodes.length === 0) await close();
      machine.remove();
    },
  };
  return game;
};

export type TestProgram = Awaited<ReturnType<typeof startTestProgram>>;

/** For all tests of a file: `const game = await startSharedProgram(sandbox)` at its top. */
export const startSharedProgram = async (sandbox: LocalWorld): Promise<TestProgram> => {
  const game = await startTestProgram(sandbox);
  afterAll(game.end);
  return game;
};
