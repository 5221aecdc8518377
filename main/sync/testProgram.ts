/** For tests: starts the whole program beside a running game server, and signs players in. */
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Sqlite, { type Database } from 'better-sqlite3';
import { afterAll, expect, vi } from 'vitest';
import type { ServerAnswerForSettle } from '../../bridge/channelDeclarations.ts';
import type { PageApis } from '../../bridge/pageApis.ts';
import { publishPageApis } from '../../bridge/publishPageApis.ts';
import { createSimulatedComputer, createSimulatedDesktop } from '../../desktop/simulated/simulatedDesktop.ts';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import type { ServerCallName, ServerReplyData } from '../../rules/records/server/calls.ts';
import { systemClock } from '../clock.ts';
import { startProgram } from '../shell/startProgram.ts';
import { shortenPauses } from '../testClock.ts';
import { describeSavedCompany, describeServerCompany } from './testCompanyDescriptions.ts';

/** The game server beside which the program runs, as `startTestGameServer` returns it. */
interface LocalWorld {
  readonly address: string;
  readonly gameSettings: Readonly<Record<string, string>>;
  readonly now: () => number;
  /** The factor by which the program's pauses are shortened. */
  readonly haste?: number;
  /** Returns the token of an account. */
  signIn(googleSub: string): string;
}

type OpenedMember<Member> = Member extends (...args: infer Args) => infer Answer
  ? Answer extends Promise<unknown>
    ? Member
    : Answer extends ServerAnswerForSettle<infer Data>
      ? (...args: Args) => Promise<V1Result<Data>>
      : Member
  : Member;

/** The objects that the program offers to the page. Unlike the page, a test can read the server's answers without `settle`. */
type Opened<Objects> = {
  readonly [Name in keyof Objects]-?: {
    readonly [Member in keyof Required<Objects>[Name]]: OpenedMember<Required<Objects>[Name][Member]>;
  };
};

/** Pass the `machine` of an earlier program to simulate its next start. Start-up steps whose names match `leftOut` don't run. */
export const startTestProgram = async (gameServer: LocalWorld, machine = createSimulatedComputer(), leftOut = /simulator/) => {
  const desktop = createSimulatedDesktop({ machine });
  const { haste = 1 } = gameServer;
  const { application, userData } = machine.folders;
  mkdirSync(path.join(application, 'dist', 'main'), { recursive: true });
  writeFileSync(path.join(application, 'dist', 'main', 'bridge.js'), '');
  await startProgram(desktop, {
    args: [],
    env: { ...gameServer.gameSettings, WL_DEV_WORLD_URL: gameServer.address },
    clock: {
      ...systemClock,
      now: gameServer.now,
      after: shortenPauses(haste),
    },
    runStep: ({ name, run }) => (leftOut.test(name) ? undefined : run()),
  });
  const [window] = desktop.windows;
  if (!window) throw new Error('NO_WINDOW');
  const openPage = (): Opened<PageApis> => {
    const published: PageApis = {};
    publishPageApis(published, window.page);
    const opened = published as Opened<PageApis>;
    opened.appAPI.onMissionCheckpointRequested(async () => undefined);
    return opened;
  };
  let page = openPage();

  /** Opens the save for each call, because the game closes and replaces the file. */
  const readSave = <Answer>(read: (db: Database) => Answer): Answer => {
    const db = new Sqlite(path.join(userData, 'save', 'game_state.db'));
    try {
      return read(db);
    } finally {
      db.close();
    }
  };

  /** Signs in through the browser, as a player does. */
  const signIn = async (googleSub: string) => {
    const { openedAddresses } = desktop;
    const before = openedAddresses.length;
    const login = page.authAPI.startGoogleLogin('en');
    await vi.waitFor(() => expect(openedAddresses.length).toBeGreaterThan(before));
    const state = new URL(openedAddresses.at(-1) ?? '').searchParams.get('state') ?? '';
    await fetch(`${gameServer.address}/auth/google/callback?${new URLSearchParams({ code: googleSub, state })}`);
    expect(await login).toMatchObject({ success: true, google_sub: googleSub });
    expect(await page.v1API.ping()).toMatchObject({ ok: true });
  };

  /** Signs in and synchronises the save, as the title screen does. */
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
    /** Loads the page again. Answers to requests of the earlier page reach nobody. */
    reloadPage: async () => {
      await window.reload();
      page = openPage();
      Object.assign(game, page);
    },
    readSave,
    /** Returns the company's first aircraft, as the page sees it. */
    readAircraft: async () => {
      const [aircraft] = (await page.v1API.getMovementProjectionAsync()).aircraft;
      if (!aircraft) throw new Error('NO_AIRCRAFT');
      return aircraft;
    },
    signIn,
    enter,
    /** Signs in a new player and founds a company. The company has only what the server gives every new company. */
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
    /** Returns the company as the save has it, and as the server has it. Both should be equal. */
    compare: async (googleSub: string) => {
      const headers = { authorization: `Bearer ${gameServer.signIn(googleSub)}` };
      const read = async <Name extends ServerCallName>(name: Name): Promise<ServerReplyData<Name>> => {
        const response = await fetch(gameServer.address + name.replace('GET ', ''), { headers });
        return ((await response.json()) as { data: ServerReplyData<Name> }).data;
      };
      const [state, { sessions }] = [await read('GET /v1/state/sync'), await read('GET /v1/ai-missions')];
      return { saved: readSave(describeSavedCompany), onServer: describeServerCompany(state, sessions) };
    },
    close,
    /** Closes the program, and deletes everything on its computer. */
    end: async () => {
      if (desktop.exitCodes.length === 0) await close();
      machine.remove();
    },
  };
  return game;
};

export type TestProgram = Awaited<ReturnType<typeof startTestProgram>>;

/**
 * Starts one program for all tests of a file. Use it at the top of the file: `const game = await startSharedProgram(gameServer)`.
 */
export const startSharedProgram = async (gameServer: LocalWorld): Promise<TestProgram> => {
  const game = await startTestProgram(gameServer);
  afterAll(game.end);
  return game;
};
