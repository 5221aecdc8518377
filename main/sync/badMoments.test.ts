/** Makes random wishes, as players would, while something goes wrong in each round, such as a crash or a lost answer. */
import { randomUUID } from 'node:crypto';
import { EventEmitter, once } from 'node:events';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import Sqlite from 'better-sqlite3';
import { afterAll, expect, onTestFinished, test, vi } from 'vitest';
import { createSimulatedComputer, type SimulatedComputer } from '../../desktop/simulated/simulatedDesktop.ts';
import { createRandomNumberGenerator } from '../../gameServer/clockAndRandomNumbers.ts';
import type { EndpointContext } from '../../gameServer/endpointDefinition.ts';
import { createAircraft } from '../../gameServer/fleet/createAircraft.ts';
import { isAircraftInUse, putAircraftAtAirport } from '../../gameServer/fleet/fleet.ts';
import { addItems } from '../../gameServer/inventory.ts';
import { addCaptainToAircraft, createTestCompany, employ } from '../../gameServer/testCompany.ts';
import { exampleCrewFlight } from '../../gameServer/testFlightRequests.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { startBackend } from '../../simulatedFlight/backend.ts';
import { createTestMissionWishes } from '../flight/testMissionWishes.ts';
import { findCompanyChangingCall } from '../serverLink/changes.ts';
import { replacePortFile } from '../simulator/testBackend.ts';
import { startTestProgram, type TestProgram } from './testProgram.ts';
import { copySimulatedComputer, startProxyServer } from './testProgramKill.ts';
import { simulateDiskFailures } from './testSimulatedDiskFailures.ts';
import { type CompanyBeforeWish, createWishes, defineWish, readCompanyBeforeWish, type Wish } from './testWishes.ts';

/**
 * For a long run: `ROUNDS=500 SEED=3 npx vitest run main/sync/badMoments --testTimeout=0`. The same `SEED` repeats what happens.
 */
const rounds = Number(process.env.ROUNDS ?? 10);
const seed = Number(process.env.SEED);

const folder = mkdtempSync(path.join(tmpdir(), 'bad-moments-'));
afterAll(() => rmSync(folder, { recursive: true }));
const gameServer = await startTestGameServer({ folder });
const { switches } = gameServer;

const chance = createRandomNumberGenerator(seed);
const { next } = chance;
/** Each round has its own seed. Otherwise it would depend on how many random numbers the earlier rounds needed, which varies. */
const seeds = Array.from({ length: rounds }, () => next() * 2 ** 32);
const oneOf = <Value>(values: readonly Value[]): Value => values[Math.floor(next() * values.length)] as Value;

const sendCrew: Wish['ask'] = (api, { first }) => {
  const { id, ai_status: expectedState, parked_icao } = first;
  api.applyLocalAircraftIntent({ id, event: 'RETURN_TO_IDLE', expectedState, expectedCountdown: null });
  return api.aiStart(id, { ...exampleCrewFlight, departure: parked_icao ?? '' });
};

/** The wishes from which each round chooses at random. */
const wishes: readonly Wish[] = [
  ...createWishes({ clock: (wish) => switches.clock(wish) }),
  defineWish('/v1/ai-missions/start', null, sendCrew),
  defineWish(
    '/v1/ai-missions/collect',
    'AI_MISSION_REWARD',
    async (api, { session }) => {
      const { aiMissions } = await api.getMovementProjectionAsync();
      const seconds = aiMissions.find(({ server_session_id }) => server_session_id === session)?.total_sec ?? 0;
      switches.clock({ advance_sec: seconds });
      return api.aiCollect(session, seconds);
    },
    sendCrew,
  ),
  defineWish('/v1/operations/relocate', 'AIRCRAFT_RELOCATION', (api, { first }) =>
    api.aircraftRelocate(first.id, oneOf(['RKSI', 'RKSS', 'RKPC']), 'HUB_MOVE'),
  ),
  defineWish('/v1/gacha/roll', null, (api) => api.gachaRoll(oneOf(['PILOT', 'MECHANIC', 'HR']), oneOf([1, 5]))),
  defineWish(
    '/v1/maintenance/complete',
    null,
    async (api) => {
      const plan = await api.maintenanceReconcilePlan();
      const [sessionId] = plan.ok ? plan.plan.completable : [];
      if (!sessionId) throw new Error('NOTHING_DONE');
      return api.maintenanceComplete(sessionId);
    },
    async (api, { first }) => {
      await api.maintenanceStart(first.id);
      switches.clock({ advance_sec: 2 * 86_400 });
    },
  ),
];

const lookAround = async (game: TestProgram): Promise<CompanyBeforeWish> => {
  const view = await readCompanyBeforeWish(game);
  const { aircraft, employees } = view;
  const person = () => {
    const one = oneOf(employees);
    return { ...one, instance: one.server_instance_id ?? '' };
  };
  const captain = employees.find(({ pilot_slot }) => pilot_slot === 'CAPTAIN');
  const crewed = aircraft.find(({ id }) => id === captain?.assigned_aircraft_id);
  return { ...view, person, first: (next() < 0.5 && crewed) || oneOf(aircraft), last: oneOf(aircraft) };
};

/** Gives the company what most wishes need: money, aircraft, staff and items. */
const supply = (turn: EndpointContext): void => {
  const { game, book, reference } = turn;
  const { company } = game;
  if (!/RKS[IS]/.test(company.current_airport_icao ?? '')) company.current_airport_icao = 'RKSI';
  const at = company.current_airport_icao ?? '';
  const type = reference.aircraft.getById('SP002');
  if (type && game.aircraft.length < 2) game.aircraft.push(createAircraft(type, { at, registration: `HL${next()}`.slice(0, 8) }));
  for (const one of game.aircraft) if (!isAircraftInUse(game, one)) putAircraftAtAirport(turn, one, at);
  book(1e9 - game.economy.balance, 'GRANT');
  Object.assign(game.economy, { level: 20, reputation: 60, special_currency: 5000 });
  Object.assign(company, { training_manual: 10_000 });
  const isEmployed = (typeId: string) => game.employees.some(({ employee_type_id }) => employee_type_id === typeId);
  if (!isEmployed('PLT001')) {
    const [first] = game.aircraft;
    const isTaken = game.employees.some(({ assigned_aircraft_instance_id: seat }) => seat === first?.instance_id);
    if (isTaken) employ(turn, 'PLT001', { current_rating: 'Single' });
    else addCaptainToAircraft(turn);
  }
  if (!isEmployed('PLT002')) employ(turn, 'PLT002', { current_rating: 'Single' });
  if (!isEmployed('MEC001')) employ(turn, 'MEC001', { status: 'ASSIGNED', assigned_icao: company.hub?.icao ?? null });
  for (const one of game.employees) one.dup_cards = 30;
  for (const one of game.aircraft) {
    one.last_maintenance_hobbs = one.hobbs_hours;
    one.hobbs_hours += 10;
  }
  addItems(turn, ['ITM_FUEL_A', 'ITM_XP_BOOST_A', ...['ENGINE', 'PROP', 'BODY', 'GEAR'].map((part) => `ITM_BP_C172_${part}`)]);
};

/**
 * Does what the page does by itself: it lets aircraft arrive, asks about unanswered take-offs, and reports finished maintenance.
 */
const keepHouse = async ({ v1API, emailsAPI }: TestProgram, now: number): Promise<void> => {
  for (const { id, transit_to_icao, transit_eta } of (await v1API.getMovementProjectionAsync()).aircraft) {
    if (transit_to_icao && Date.parse(transit_eta ?? '') <= now) await v1API.transitArrive(id, transit_to_icao, transit_eta);
  }
  const pending = await v1API.pendingRequests();
  if (pending.some(({ endpoint }) => endpoint === '/v1/ai-missions/start')) await v1API.aiReconcile();
  const unconfirmed = pending.flatMap(({ endpoint, fingerprint }) =>
    endpoint === '/v1/maintenance/complete' ? (fingerprint?.split(':')[1] ?? []) : [],
  );
  const workshop = await v1API.maintenanceReconcilePlan();
  for (const sessionId of new Set([...unconfirmed, ...(workshop.ok ? workshop.plan.completable : [])])) {
    if (!(await v1API.maintenanceComplete(sessionId)).ok) continue;
    const mail = { type: 'MAINTENANCE', from_name: '', subject: '', body: '', related_icao: null } as const;
    await emailsAPI.add({ ...mail, auto_delete: 1, delete_trigger: `MAINTENANCE:${sessionId}` });
    await v1API.maintenanceCompleteLocalAck(sessionId);
  }
};

test('whatever goes wrong, each wish is done and booked exactly once, and the save agrees with the server afterwards', async () => {
  switches.pace({ seed });
  replacePortFile();
  const disk = simulateDiskFailures();
  const books = new Sqlite(path.join(folder, 'server.db'), { readonly: true });
  onTestFinished(() => void books.close());
  /** Creates one of the players who take turns at the computer. Their unanswered requests wait until they sign in again. */
  const createPilot = async () => {
    const { googleSub, change } = await createTestCompany(gameServer, supply);
    mkdirSync(path.join(folder, googleSub));
    const owner = books.prepare('SELECT user_id FROM accounts WHERE google_sub = ?').pluck().get(googleSub);
    /** Functions that repeat what the real page would request again by itself, such as the pay of a crew that has landed. */
    const open: (() => Promise<unknown>)[] = [];
    return { googleSub, change, owner, open, leases: '', flights: 0, left: null as unknown };
  };
  const pilots = [await createPilot(), await createPilot(), await createPilot()];
  let pilot = oneOf(pilots);
  /** Starts the simulator of the current player. Its folder keeps the flight while the simulator is closed. */
  const startSimulator = async () => {
    const backend = await startBackend({ folder: path.join(folder, pilot.googleSub), key: null });
    writeFileSync(path.join(tmpdir(), 'wingloom.port'), new URL(backend.address).port);
    return backend;
  };
  let simulator = await startSimulator();
  onTestFinished(() => simulator.close());
  /** How many milliseconds the computer's clock is ahead of the server's. */
  let skew = 0;
  /** How many more requests and answers there will be before the program is killed. */
  let callsLeft = Number.POSITIVE_INFINITY;
  /**
   * Emits "end" when the page no longer waits for answers, and "silence" when it can't get any, because the page or the program
   * is gone.
   */
  const pageEnds = new EventEmitter();
  const run = async (machine: SimulatedComputer) => {
    const proxy = await startProxyServer(gameServer.address, () => {
      callsLeft -= 1;
      if (callsLeft === 0) kill();
    });
    let left: SimulatedComputer | null = null;
    const kill = () => {
      proxy.cut();
      left ??= copySimulatedComputer(machine);
      pageEnds.emit('end');
      pageEnds.emit('silence');
    };
    const world = { ...gameServer, address: proxy.address, haste: 30, now: () => gameServer.now() + skew };
    const game = await startTestProgram(world, machine, /start the simulator/);
    await game.simAPI.setPollRate(50);
    /** `takeDisk` returns the files that a killed program has left, or null while the program runs. */
    return { game, kill, takeDisk: () => left, whenDone: proxy.whenDone };
  };
  let program = await run(createSimulatedComputer());
  const ends: Promise<unknown>[] = [];
  onTestFinished(async () => {
    switches.calm({});
    await Promise.all([...ends, program.game.end()]);
  });
  let wanted: readonly Wish[] = [];
  /** Reads the player's own flight. The server has no copy of it, so it must still be in the save when the player comes back. */
  const readFlight = () =>
    program.game.readSave((db) =>
      db
        .prepare(`SELECT active_mission_json ->> 'token', active_mission_phase, active_mission_progress_json FROM user_status`)
        .raw()
        .get(),
    );
  const findSave = async (): Promise<void> => {
    await program.game.authAPI.reconcileAccount(pilot.googleSub, {});
    if (pilot.left) expect(readFlight()).toEqual(pilot.left);
    pilot.left = null;
  };
  /** Signs in `successor`, while requests of the current player may still be under way. `signal` can stop it after each step. */
  const makeRoomFor = async (successor: typeof pilot, signal: AbortSignal): Promise<void> => {
    const { game } = program;
    const steps: readonly (() => unknown)[] = [
      () => wait(next() * 20),
      // The backup is often left out, because the real page has only a few seconds for it, and the server may be away.
      () => next() < 0.5 && game.cloudSaveAPI.triggerUpload(),
      () => game.authAPI.logout(),
      () => game.v1API.authorityLogout(),
      () => {
        // If a wish about the flight is still under way, it may change the flight. Then the flight isn't compared later.
        pilot.left = wanted.some((one) => missions.wishes.includes(one)) ? null : readFlight();
        pilot = successor;
        pageEnds.emit('end');
        return game.signIn(successor.googleSub);
      },
      findSave,
      () => game.v1API.authoritySync(),
    ];
    for (const step of steps) if (!signal.aborted) await step();
  };
  /** Signs in the current player, even if an earlier attempt was interrupted half-way. */
  const sitDown = () =>
    vi.waitFor(async () => {
      const { game } = program;
      const signedIn = await game.authAPI.getStatus();
      if (signedIn.loggedIn && signedIn.google_sub === pilot.googleSub) await game.v1API.ping();
      else await game.signIn(pilot.googleSub);
      await findSave();
    });
  /** Synchronises the save, as the page does when it has loaded and when the server is back. */
  const bringInLine = () =>
    vi.waitFor(async () => expect(await program.game.v1API.authoritySync()).toMatchObject({ phase: 'READY' }));
  await sitDown();
  await bringInLine();

  const misfortunes: Readonly<Record<string, (path: string) => unknown>> = {
    'the answer is lost': (path) => switches.drop({ path, count: oneOf([1, 2, 5]) }),
    'the answer is late': (path) => switches.delay({ path, ms: oneOf([50, 50, 500, 3000]), after_apply: next() < 0.5 }),
    'the server is busy': (path) => switches.refuse({ path, status: 503, code: 'BUSY', retryable: true }),
    'the connection is cut': async () => {
      await wait(next() * 20);
      switches.offline({ on: true });
      await wait(next() * 300);
      switches.offline({ on: false });
    },
    'the program is killed at a call': () => {
      callsLeft = oneOf([1, 2, 3, 4, 5, 6]);
    },
    'the program is killed': async () => {
      await wait(next() * 50);
      program.kill();
    },
    'the power fails': async () => {
      await wait(next() * 50);
      if (program.takeDisk()) return;
      program.kill();
      const left = program.takeDisk();
      if (left) disk.forgetUnflushed(program.game.machine.folders.userData, left.folders.userData);
    },
    'the game is closed': async () => {
      await wait(next() * 20);
      await program.game.close();
      program.kill();
    },
    'the page is loaded again': async () => {
      await wait(next() * 20);
      await program.game.reloadPage();
      pageEnds.emit('end');
      pageEnds.emit('silence');
    },
    'the clock of the computer is set': () => {
      // The computer's clock is never set behind the server's: the token that the game signs here would then be expired.
      skew = oneOf([0, 3_600_000, 400 * 86_400_000]);
    },
    'the server is killed': async () => {
      await wait(next() * 20);
      await gameServer.restart();
      switches.pace({ seed: next() * 2 ** 32 });
    },
    'the simulator is killed': async () => {
      await wait(next() * 20);
      await simulator.close();
      simulator = await startSimulator();
    },
    'the disk is full': async () => {
      await wait(next() * 20);
      disk.setFull(program.game.machine.folders.userData);
      await wait(next() * 100);
      if (next() < 0.7) return;
      await program.game.close();
      program.kill();
    },
    'much time passes': () => switches.clock({ advance_sec: next() * 10 * 86_400 }),
  };

  const missions = createTestMissionWishes({ game: () => program.game, simulator: () => simulator.address });

  const seen = new Map<string, number>();
  onTestFinished(() => console.log('What became of his wishes:', Object.fromEntries([...seen].sort())));
  const ask = async (one: Wish): Promise<void> => {
    const { game, takeDisk } = program;
    if (takeDisk()) return;
    const given = new AbortController();
    const act = async () => {
      // Prepares the wish. If this fails, the preparation is impossible or was already done, and the test goes on.
      await Promise.resolve(one.before?.(game.v1API, await lookAround(game))).catch(() => undefined);
      const view = await lookAround(game);
      if (findCompanyChangingCall(one.path)?.asksAgain !== 'late') pilot.open.push(() => one.ask(program.game.v1API, view));
      return one.ask(game.v1API, view);
    };
    const asked = act();
    const end = await Promise.race([
      asked.then((result) => (result.ok ? 'done' : (result.message ?? result.code)), String),
      once(pageEnds, 'end', given).then(() => 'nobody hears it'),
    ]);
    given.abort();
    const what = `${one.path} ${end}`;
    seen.set(what, (seen.get(what) ?? 0) + 1);
  };

  const countDone = (path: string) => books.prepare('SELECT COUNT(*) FROM answers WHERE path = ?').pluck().get(path) as number;
  const draw = () => oneOf(next() < 0.3 ? missions.wishes : wishes);
  for (const [round, seedOfRound] of seeds.entries()) {
    chance.seed(seedOfRound);
    wanted = next() < 0.5 ? [draw()] : [draw(), draw()];
    const [misfortune, befall] = oneOf(Object.entries(misfortunes));
    // The players take turns in a fixed order. A player who is away for over a month would miss renewed leases, because the
    // server reports them no longer than that.
    const successor = next() < 0.4 ? (pilots[(pilots.indexOf(pilot) + 1) % pilots.length] ?? null) : null;
    const about = `${round}: ${wanted.map((one) => one.path).join(', ')}; ${misfortune}${successor ? '; another pilot' : ''}`;
    console.log(about);
    // Counts how often the server has done these wishes so far. When another player signs in, the server also does older wishes
    // of that player, so nothing can be counted.
    const sentAgain = successor ? [] : wanted.filter(({ path }) => findCompanyChangingCall(path)?.asksAgain === 'late');
    const doneBefore = new Map(sentAgain.map(({ path }) => [path, countDone(path)]));
    const isOver = befall(wanted[0]?.path ?? '');
    const brokenOff = new AbortController();
    const breakOff = () => brokenOff.abort();
    pageEnds.once('silence', breakOff);
    const isReplaced =
      successor &&
      Promise.race([makeRoomFor(successor, brokenOff.signal), once(brokenOff.signal, 'abort')]).catch(() => undefined);
    if (next() < 0.5) await Promise.all(wanted.map(ask));
    else for (const one of wanted) await ask(one);
    await isOver;
    await isReplaced;
    pageEnds.off('silence', breakOff);

    switches.calm({});
    disk.setFull(null);
    callsLeft = Number.POSITIVE_INFINITY;
    await program.whenDone();
    const machine = program.takeDisk();
    if (machine) {
      const { game } = program;
      ends.push(game.end());
      program = await run(machine);
    }
    if (successor) {
      await simulator.close();
      simulator = await startSimulator();
    }
    if (machine || successor) await sitDown();
    const { googleSub, change, open } = pilot;
    const { game } = program;
    const readQueue = () => {
      const file = path.join(game.machine.folders.userData, 'pending-queue.json');
      const entries: { accountId: string }[] = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')).entries : [];
      return entries.filter(({ accountId }) => accountId === `account:${pilot.owner}`);
    };
    const isBehind = machine || successor || /connection|page|time|server/.test(misfortune);
    if (isBehind) await bringInLine();
    await vi.waitFor(async () => {
      await keepHouse(game, gameServer.now());
      // Two kinds of requests may stay open: leases that the player hasn't confirmed, whose body is null, and signed offers,
      // which cost nothing until one is accepted.
      const pending = (await game.v1API.pendingRequests()).filter(
        ({ body, endpoint }) => body !== null && endpoint !== '/v1/missions/sign-offers',
      );
      if (pending.length > 0) for (const askAgain of open) await askAgain().catch(() => undefined);
      expect(pending, about).toEqual([]);
      expect(readQueue(), about).toEqual([]);
    });
    open.length = 0;
    // The server renews and ends leases by itself. Only a synchronisation brings that into the save.
    const leasesNow = change(({ game: { aircraft, leaseRenewals, leaseReturns } }) => {
      const waiting = aircraft.filter(({ lease }) => lease?.renewal_pending);
      return JSON.stringify([leaseRenewals, leaseReturns, waiting.length]);
    });
    const flightsNow = missions.pilot().readUser().total_flights;
    // Items found on a flight would be added by the page, which is missing here. A synchronisation adds them, too.
    if (leasesNow !== pilot.leases || flightsNow > pilot.flights) await bringInLine();
    pilot.leases = leasesNow;
    pilot.flights = flightsNow;
    // The comparison needs the server's latest money, which `sync` writes into the save.
    expect(await game.v1API.sync(), about).toMatchObject({ ok: true });
    const { saved, onServer } = await game.compare(googleSub);
    expect(saved, about).toEqual(onServer);

    const booked = books
      .prepare<[unknown], number>(
        "SELECT amount FROM books WHERE owner = ? AND reason NOT IN ('GRANT', 'NEW_GAME') AND amount <> 0",
      )
      .pluck()
      .all(pilot.owner);
    const ledger = (await game.flightLogAPI.getTransactions(1e6)).map(({ amount }) => amount).filter((amount) => amount !== 0);
    const sorted = (amounts: readonly number[]) => [...amounts].sort((a, b) => a - b);
    expect(sorted(ledger), about).toEqual(sorted(booked));
    for (const [path, before] of doneBefore) {
      const wishedFor = wanted.filter((one) => path.startsWith(one.path)).length;
      expect(countDone(path), `${about}: ${path}`).toBeLessThanOrEqual(before + wishedFor);
    }

    // The player can go on: the next wish succeeds.
    const name = `Air ${randomUUID().slice(0, 8)}`;
    const renamed = await game.v1API.accountRename({ target: 'company_name', name });
    expect(renamed, about).toMatchObject({ ok: true });
    if (round % 5 === 4) {
      await vi.waitFor(async () => {
        if (missions.pilot().readFlight()) await missions.flyOn();
        expect(missions.pilot().readFlight(), about).toBeNull();
      });
      switches.clock({ advance_sec: 86_400 });
      switches.mail({ special_amount: 7 });
      change(supply);
      await bringInLine();
    }
  }
});
