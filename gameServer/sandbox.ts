/**
 * The game server on the player's own machine. A test starts one with
 * `const sandbox = await startSandbox({ folder })` and asks it at `sandbox.address`.
 */
import { randomBytes } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { createReference } from '../reference/reference.ts';
import { createChance, createServerClock } from './clock.ts';
import type { Turn } from './endpoint.ts';
import { tellOfLostHours } from './lostHours.ts';
import { createMaps } from './maps/maps.ts';
import { createCloudSaveRoutes } from './older/cloudSaves.ts';
import { nameRoutes, openNameRoutes } from './older/names.ts';
import { openRankingRoutes, rankingRoutes } from './older/ranking.ts';
import { createOlderRoutes, smallRoutes } from './older/routes.ts';
import { createSignIn } from './older/signIn.ts';
import { createOutsideServices } from './outsideServices.ts';
import { addPlayers } from './players/inventPlayers.ts';
import { createLiveMap, describeCompany } from './players/liveMap.ts';
import { createAnswers } from './store/answers.ts';
import { openDatabase, shortenLog } from './store/database.ts';
import { openWithCopy } from './store/keptCopy.ts';
import { createSwitches, type Switches } from './switches.ts';
import { createEventSocket } from './transport/eventSocket.ts';
import { createFaults } from './transport/faults.ts';
import { createGateway } from './transport/gateway.ts';
import { type Door, startHttpServer } from './transport/httpServer.ts';
import type { Incoming } from './transport/message.ts';
import { createRequestLog } from './transport/requestLog.ts';
import { createServerCalls } from './transport/serverCalls.ts';
import { createSwitchboard } from './transport/switchboard.ts';
import { createTokens } from './transport/tokens.ts';
import { createTurns } from './turns.ts';

export interface SandboxOptions {
  /** Of the accounts and games; made when it is missing. */
  readonly folder: string;
  /** One that is open already. Absent: one of its own, at any free port. */
  readonly door?: Door;
  /** Under which the game signs its tokens. Absent: any. */
  readonly saveSecret?: string;
  /** Signs the first test account in without asking. */
  readonly autoSignIn?: boolean;
  /** Answers "/_test/" too: anybody on this machine may then change every game. */
  readonly openSwitches?: boolean;
  /** Unless this is false, each change waits for the disk: a few milliseconds. */
  readonly survivesPowerCut?: boolean;
  /** No second server can open the folder. It would undo what this one writes: both keep the games in their memory. */
  readonly isAlone?: boolean;
  /** So many simulated players there are at least. */
  readonly players?: number;
  /** Of the reference databases. */
  readonly referenceFolder?: string;
}

export interface Sandbox {
  /** Such as "http://127.0.0.1:4000". */
  readonly address: string;
  readonly switches: Switches;
  /** The environment of a game that plays here. No other one gets in. */
  readonly gameSettings: { readonly WL_DEV_WORLD_URL: string; readonly WL_DEV_SAVE_SECRET: string };
  /** A save token without the way through the browser; the account is made when it is new. */
  signIn(googleSub: string): string;
  /** Brings a player's game into any state: `change('tester', ({ game }) => game.aircraft.push(...))`. */
  change<Answer>(googleSub: string, work: (turn: Turn) => Answer): Answer;
  close(): Promise<void>;
}

const createSecret = (): string => randomBytes(32).toString('base64url');

/** Under which offers are signed: they outlive the server. */
const readSecret = (db: Database): string => {
  db.prepare("INSERT INTO settings VALUES ('save_secret', ?) ON CONFLICT DO NOTHING").run(createSecret());
  return String(db.prepare("SELECT value FROM settings WHERE name = 'save_secret'").pluck().get());
};

export const startSandbox = async (options: SandboxOptions): Promise<Sandbox> => {
  // Who plays here, and what of, is nobody else's business on a shared computer.
  mkdirSync(options.folder, { recursive: true, mode: 0o700 });
  const { survivesPowerCut = true, isAlone = false } = options;
  const { db, isCopy, keepCopy } = openWithCopy(path.join(options.folder, 'server.db'), (file) =>
    openDatabase(file, { survivesPowerCut, isAlone }),
  );
  const referenceFolder = options.referenceFolder ?? path.join(import.meta.dirname, '../DB');
  const reference = createReference(referenceFolder);
  const maps = createMaps(referenceFolder);
  const clock = createServerClock();
  const chance = createChance(Math.random() * 2 ** 32);
  const saveSecret = options.saveSecret ?? createSecret();
  const tokens = createTokens(saveSecret);
  const faults = createFaults();
  const log = createRequestLog();

  const turns = createTurns({
    db,
    reference,
    clock,
    chance,
    tokens: createTokens(readSecret(db)),
    announce: (...event) => events.announce(...event),
    onFounding: keepCopy,
  });
  const readToken = (authorization: string | undefined) => tokens.verify(authorization?.replace(/^Bearer /, '') ?? '');
  const identify = (authorization: string | undefined) => {
    const claims = readToken(authorization);
    return claims && turns.accounts.find(claims.google_sub);
  };
  const liveMap = createLiveMap({
    clock,
    reference,
    // Not the chance of the game, which a test may want to repeat.
    rng: Math.random,
    simulatedPlayers: () => turns.runWorld(({ world }) => world.players),
    describe: (account) => turns.run(account, describeCompany, (_, company) => company),
  });
  const events = createEventSocket({ clock, identify, ...faults, ...liveMap });
  const switches = createSwitches({ turns, clock, chance, faults, log, events, liveMap });
  if (isCopy) turns.runWorld(tellOfLostHours);
  turns.runWorld(({ world, rng }) => addPlayers(world, (options.players ?? 0) - world.players.length, rng));
  const signInPages = createSignIn(options.autoSignIn ?? false);
  const olderRoutes = createOlderRoutes(
    turns,
    { ...signInPages, ...openNameRoutes, ...openRankingRoutes },
    { ...nameRoutes, ...rankingRoutes, ...createCloudSaveRoutes(db), ...smallRoutes },
  );
  const gateway = createGateway({
    turns,
    tokens,
    clock,
    faults,
    log,
    serverCalls: createServerCalls({ turns, answers: createAnswers(db) }),
    olderRoutes,
  });
  const switchboard = options.openSwitches ? createSwitchboard(switches) : () => null;
  const outsideServices = createOutsideServices({ reference, clock, maps });
  const answer = async (incoming: Incoming) => (await outsideServices(incoming)) ?? gateway(incoming);
  const http = await startHttpServer(
    {
      // Whoever cut the server off has to reach the switch.
      answer: async (incoming) => switchboard(incoming) ?? (faults.isOffline() ? null : answer(incoming)),
      isKnown: (authorization) => readToken(authorization) !== null,
    },
    options.door,
  );
  events.listen(http.server);
  const heartbeat = setInterval(() => {
    try {
      turns.runWorld(() => undefined);
      liveMap.passTime();
      shortenLog(db);
    } catch (error) {
      console.error('[sandbox] the world stands still:', error);
    }
  }, 1000);
  // Not while the game starts. The older copy may have gone bad, which would only show when it is needed.
  const copying = setTimeout(keepCopy, 10_000);

  return {
    address: http.address,
    switches,
    gameSettings: { WL_DEV_WORLD_URL: http.address, WL_DEV_SAVE_SECRET: saveSecret },
    signIn: (googleSub) => tokens.issue(googleSub, turns.accounts.open(googleSub).userId),
    change: (googleSub, work) => turns.change(turns.accounts.open(googleSub), work),
    close: async () => {
      clearInterval(heartbeat);
      clearTimeout(copying);
      events.cut();
      await http.close();
      await maps.close();
      reference.close();
      keepCopy();
      db.close();
    },
  };
};
