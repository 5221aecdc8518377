/**
 * The game server on the player's own computer. A test starts one with `const gameServer = await startGameServer({ folder })`,
 * and sends its requests to `gameServer.address`.
 */
import { randomBytes } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { createReferenceQueries } from '../reference/referenceQueries.ts';
import { createRandomNumberGenerator, createServerClock } from './clockAndRandomNumbers.ts';
import type { EndpointContext } from './endpointDefinition.ts';
import { sendLostProgressMail } from './lostProgressMail.ts';
import { createMapServer } from './maps/mapServer.ts';
import { nameRoutesForSignedInPlayers, nicknameRoutesWithoutSignIn } from './older/playerAndCompanyNameRoutes.ts';
import { createCloudSaveRoutes } from './older/unversionedCloudSaveRoutes.ts';
import { rankingRoutesWithoutSignIn, signedInRankingRoutes } from './older/unversionedRankingRoutes.ts';
import { createUnversionedRoutes, mapAccessAndProgramUpdates } from './older/unversionedRoutes.ts';
import { createSignInRoutes } from './older/unversionedSignInRoutes.ts';
import { inventPlayers } from './players/inventPlayers.ts';
import { createLiveMap, describeCompany } from './players/liveMap.ts';
import { createRequestTurns } from './requestTurns.ts';
import { createSimulatedOutsideServices } from './simulatedOutsideServices.ts';
import { createAnswerStore } from './store/answersForRepeatedRequests.ts';
import { openDatabase, shortenWriteAheadLog } from './store/database.ts';
import { openOrRepairDatabase } from './store/databaseBackup.ts';
import { createTesterSwitches, type TesterSwitches } from './testerSwitches.ts';
import { createDeliberateRequestFaults } from './transport/deliberateRequestFaults.ts';
import { createEventSocket } from './transport/eventSocket.ts';
import type { IncomingRequest } from './transport/httpRequestAndResponse.ts';
import { type ServerWithAddress, startHttpServer } from './transport/httpServer.ts';
import { createRequestLog } from './transport/requestLog.ts';
import { createRequestRouter } from './transport/requestRouter.ts';
import { createTesterSwitchRoutes } from './transport/testerSwitchRoutes.ts';
import { createTokenSigner } from './transport/tokenSigner.ts';
import { createV1RequestHandler } from './transport/v1RequestHandler.ts';

export interface GameServerOptions {
  /** The folder for accounts and games. It is created when it is missing. */
  readonly folder: string;
  /** The HTTP server to use, with its address. Without it, the game server opens one of its own at any free port. */
  readonly listener?: ServerWithAddress;
  /** The secret with which the game signs its tokens. Without it, a random one is made. */
  readonly saveSecret?: string;
  /** Signs the player in with the first test account, without asking. */
  readonly autoSignIn?: boolean;
  /** Also answers calls to "/_test/", with which anybody on this computer can change every game. */
  readonly openSwitches?: boolean;
  /** Unless this is false, each change waits a few milliseconds until it is safe on the disk. */
  readonly survivesPowerCut?: boolean;
  /**
   * Keeps a second server from opening the folder. Each server keeps the games in its memory, and would overwrite what the other
   * one has written.
   */
  readonly isAlone?: boolean;
  /** The least number of simulated players. */
  readonly players?: number;
  /** Where the reference databases are. The default is the project's `DB` folder. */
  readonly referenceFolder?: string;
}

export interface GameServer {
  /** Such as "http://127.0.0.1:4000". */
  readonly address: string;
  readonly switches: TesterSwitches;
  /** The environment variables that a game needs to play on this server. The server refuses a game without them. */
  readonly gameSettings: { readonly WL_DEV_WORLD_URL: string; readonly WL_DEV_SAVE_SECRET: string };
  /** Returns a token for the player's requests, without the sign-in in the browser. Creates the account if there is none. */
  signIn(googleSub: string): string;
  /** Brings a player's game into any state: `change('tester', ({ game }) => game.aircraft.push(...))`. */
  change<Answer>(googleSub: string, work: (context: EndpointContext) => Answer): Answer;
  close(): Promise<void>;
}

const createSecret = (): string => randomBytes(32).toString('base64url');

/** Returns the secret with which offers are signed. It is stored, so that offers stay valid after a restart of the server. */
const readSecret = (db: Database): string => {
  db.prepare("INSERT INTO settings VALUES ('save_secret', ?) ON CONFLICT DO NOTHING").run(createSecret());
  return String(db.prepare("SELECT value FROM settings WHERE name = 'save_secret'").pluck().get());
};

export const startGameServer = async (options: GameServerOptions): Promise<GameServer> => {
  // Only this user is allowed to read the folder, because others on a shared computer must not see who plays here.
  mkdirSync(options.folder, { recursive: true, mode: 0o700 });
  const { survivesPowerCut = true, isAlone = false } = options;
  const { db, isCopy, keepCopy } = openOrRepairDatabase(path.join(options.folder, 'server.db'), (file) =>
    openDatabase(file, { survivesPowerCut, isAlone }),
  );
  const referenceFolder = options.referenceFolder ?? path.join(import.meta.dirname, '../DB');
  const reference = createReferenceQueries(referenceFolder);
  const maps = createMapServer(referenceFolder);
  const clock = createServerClock();
  const chance = createRandomNumberGenerator(Math.random() * 2 ** 32);
  const saveSecret = options.saveSecret ?? createSecret();
  const tokens = createTokenSigner(saveSecret);
  const faults = createDeliberateRequestFaults();
  const log = createRequestLog();

  const turns = createRequestTurns({
    db,
    reference,
    clock,
    chance,
    tokens: createTokenSigner(readSecret(db)),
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
    // The map has random numbers of its own. If it used those of `chance`, a test with a seed wouldn't get the same numbers each
    // time.
    rng: Math.random,
    simulatedPlayers: () => turns.runWorld(({ world }) => world.players),
    describe: (account) => turns.run(account, describeCompany, (_, company) => company),
  });
  const events = createEventSocket({ clock, identify, ...faults, ...liveMap });
  const switches = createTesterSwitches({ turns, clock, chance, faults, log, events, liveMap });
  if (isCopy) turns.runWorld(sendLostProgressMail);
  turns.runWorld(({ world, rng }) => inventPlayers(world, (options.players ?? 0) - world.players.length, rng));
  const signInPages = createSignInRoutes(options.autoSignIn ?? false);
  const olderRoutes = createUnversionedRoutes(
    turns,
    { ...signInPages, ...nicknameRoutesWithoutSignIn, ...rankingRoutesWithoutSignIn },
    { ...nameRoutesForSignedInPlayers, ...signedInRankingRoutes, ...createCloudSaveRoutes(db), ...mapAccessAndProgramUpdates },
  );
  const requestRouter = createRequestRouter({
    turns,
    tokens,
    clock,
    faults,
    log,
    serverCalls: createV1RequestHandler({ turns, answers: createAnswerStore(db) }),
    olderRoutes,
  });
  const testerSwitchRoutes = options.openSwitches ? createTesterSwitchRoutes(switches) : () => null;
  const outsideServices = createSimulatedOutsideServices({ reference, clock, maps });
  const answer = async (incoming: IncomingRequest) => (await outsideServices(incoming)) ?? requestRouter(incoming);
  const http = await startHttpServer(
    {
      // The switches answer even while a tester has taken the server offline. Otherwise nobody could bring it back online.
      answer: async (incoming) => testerSwitchRoutes(incoming) ?? (faults.isOffline() ? null : answer(incoming)),
      isKnown: (authorization) => readToken(authorization) !== null,
    },
    options.listener,
  );
  events.listen(http.server);
  const heartbeat = setInterval(() => {
    try {
      turns.runWorld(() => undefined);
      liveMap.passTime();
      shortenWriteAheadLog(db);
    } catch (error) {
      console.error('[sandbox] the world stands still:', error);
    }
  }, 1000);
  // Makes a new copy of the games even without changes, because the older copy might have been damaged unnoticed. The delay keeps
  // this work out of the game's start.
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
