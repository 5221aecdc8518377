/**
 * Disturbs random flights around their landing. Checks that each flight that has landed is paid exactly once, and that the player
 * can always go on.
 */
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type ActiveMission, type LandingGrade, landingGrades } from '../../rules/records/mission.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import { createSimulatedFlight } from '../../simulatedFlight/requestsForSimulatedFlight.ts';
import { createTestFlight, referenceQueriesForTests } from '../flight/testFlight.ts';
import { castPartialObject } from '../state/testStoresFilledFromSave.ts';

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2026, 0, 1) });
  // Each failed flight writes a warning, which would fill the output.
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => void vi.useRealTimers());
afterAll(() => referenceQueriesForTests.close());

/** For a long run: `ROUNDS=500 SEED=3 npx vitest run --project page renderer/mission/landedFlights --testTimeout=0`. */
const rounds = Number(process.env.ROUNDS ?? 10);

const toJeju = { from: 'RKPU', to: 'RKPC', aircraft: 'SP002', landing: 'Good', simRate: 16 } as const;
const minutes = (count: number): number => count * 60_000;
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

const priceOfEveryFlight = castPartialObject<ServerSettlement>({
  time_policy: 'COMPLETE_CLICK_V1',
  net_earned: 100,
  base_reward: 100,
  weather_bonus: 0,
  xp_gained: 10,
  txn_id: 'x',
});

/** Imitates the game server, and the main process that passes the server's answers on to the page. */
const createServer = () => {
  const state = { isAway: false, losesAnswers: false, isDiskFull: false, isPriced: false, timesPaid: 0, isAskedForPrice: false };
  /** The price of the landing for which the server was first asked. */
  const settlement = { ...priceOfEveryFlight, landing_grade: undefined as LandingGrade | undefined };
  let tellPrice = (_news: object): void => undefined;
  const missing = { ok: false, code: 'NETWORK_ERROR', retryable: true };
  const answer = async (data: () => object) => {
    await new Promise((resolve) => setTimeout(resolve, 300));
    if (state.isAway) return missing;
    const answered = { ok: true, data: data() };
    return state.losesAnswers ? missing : answered;
  };
  const price = () => {
    state.isPriced = true;
    return { settlement };
  };
  /**
   * Imitates the main process, which stores the request before it asks the server. With a full disk, the request can't be stored.
   */
  const askForPrice = async ({ landingGrade }: { readonly landingGrade?: LandingGrade } = {}) => {
    if (state.isDiskFull) throw new Error('ENOSPC');
    state.isAskedForPrice = true;
    settlement.landing_grade ??= landingGrade;
    return answer(price);
  };
  let isPaid = false;
  const pay = <Paid extends object>(paid: Paid) => {
    if (!isPaid) state.timesPaid += 1;
    isPaid = true;
    return paid;
  };
  const economy = { balance: 100 };
  return {
    state,
    settlement,
    /** Lets all requests succeed again. If the page has asked for a price, it receives the price now. */
    answerAll: async () => {
      Object.assign(state, { isAway: false, losesAnswers: false, isDiskFull: false });
      if (state.isAskedForPrice) tellPrice({ offerToken: 't', ...price() });
      await wait(0);
    },
    answers: {
      missionPrepareComplete: askForPrice,
      missionPrepareStatus: async (flown: Parameters<typeof askForPrice>[0]) => {
        if (!state.isAskedForPrice) await askForPrice(flown);
        return { state: state.isPriced ? 'READY' : 'PREPARING', settlement, code: null };
      },
      missionComplete: () => answer(() => pay({ settlement, economy, career: null, visited_airports: [], movement: null })),
      checkRideGrant: () => answer(() => pay({ economy, pilot_rating_index: 1, special_granted: 0 })),
      missionLeaseAbandon: () => answer(() => ({ economy })),
      competitiveContractAbandon: () => answer(() => ({ contract: null, economy })),
      getTransactions: () => Promise.resolve([]),
      matchAtcType: async (_: string, title: string) => {
        const type = referenceQueriesForTests.aircraft.getAll().find(({ display_name }) => display_name === title);
        return { matched: true, aircraft_id: type?.aircraft_id, category: type?.category, score: 1 };
      },
      getMovementProjection: () => ({ epoch: 'A', sequence: 1, aircraft: [], employees: [], aiMissions: [] }),
      onMissionPrepareReady: (listener: typeof tellPrice) => {
        tellPrice = listener;
        return () => undefined;
      },
    },
  };
};

const kinds: Readonly<Record<string, Partial<ActiveMission>>> = {
  'ordinary flight': {},
  contract: { isCompetitive: true, competitiveContractId: 'c', competitiveStartedAt: '2026-01-01T00:00:00Z' },
  'check ride': { isCheckRide: true },
  'way back': { isRoundTrip: true, leg: 2 },
};

type Server = ReturnType<typeof createServer>;
type Flight = Awaited<ReturnType<typeof createTestFlight>>;

const report = async () => {
  const { handleRealComplete } = await import('../settlement/priceAndReportLandedFlight.ts');
  const reporting = handleRealComplete();
  await wait(1000);
  await reporting;
};

const giveUp = async () => {
  const { handleAbandon } = await import('../settlement/abandonCurrentMission.ts');
  const leaving = handleAbandon(() => undefined);
  await wait(1000);
  await leaving;
};

const isCruising = (flight: Flight) => flight.simulator.report().flight?.phase === 'cruise';
const hasCrashed = ({ simulator }: Flight) => simulator.report().flight?.phase === 'crashed';
const stands = ({ screen }: Flight) => screen.arrivalLandingEligible;

/** The moments at which a flight is disturbed, from the earliest to the latest. */
const moments: Readonly<Record<string, (flight: Flight, server: Server) => Promise<unknown>>> = {
  'it cruises': (flight) => flight.flyUntil(() => isCruising(flight)),
  'it rolls out': (flight) => flight.flyUntil(() => flight.mission.landingDetection.touchdownFpm > 0),
  'it stands at the arrival, and the server is away': async (flight, server) => {
    server.state.isAway = true;
    await flight.flyUntil(() => stands(flight));
    await wait(2000);
  },
  'it stands at the arrival, and the disk is full': async (flight, server) => {
    server.state.isDiskFull = true;
    await flight.flyUntil(() => stands(flight));
    await wait(2000);
  },
  'it can be reported': (flight) => flight.flyUntil(() => flight.mission.canComplete),
  'it is reported, and the answer is missing': async (flight, server) => {
    await flight.flyUntil(() => flight.mission.canComplete);
    Object.assign(server.state, Math.random() < 0.5 ? { isAway: true } : { losesAnswers: true });
    await report();
  },
};

const load = ({ simulator }: Flight, from: string, to: string, parkedSec = 20) =>
  simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...toJeju, from, to, parkedSec }));

const events: Readonly<Record<string, (flight: Flight, server: Server) => unknown>> = {
  'nothing happens': () => undefined,
  'it crashes': ({ simulator }) => simulator.obey({ crash: 'CRASHED' }),
  'another flight is loaded': (flight) => load(flight, 'RKSI', 'RKPU', 9000),
  'it is moved by hand': async ({ simulator }) => {
    simulator.obey({ slewing: true });
    await wait(3000);
    simulator.obey({ slewing: false });
  },
  'it is paused': async ({ simulator }) => {
    simulator.obey({ paused: true });
    await wait(minutes(3));
    simulator.obey({ paused: false });
  },
  'the simulator is closed': async ({ simulator }) => {
    simulator.obey({ connected: false });
    await wait(minutes(12));
    simulator.obey({ connected: true });
  },
  'the game is closed for a moment': (flight) => flight.restart(3000),
  'the game is closed for a night': (flight) => flight.restart(minutes(600)),
  'the server is back': (_, server) => server.answerAll(),
  'it is given up': () => giveUp(),
  'the aircraft flies on': (flight) => load(flight, 'RKPC', 'RKPU'),
};

/** Does what the screen says, until there is no mission any more. */
const goOn = async (flight: Flight, server: Server): Promise<void> => {
  for (let tries = 0; tries < 40; tries += 1) {
    const { activeMission, phase, canComplete } = flight.mission;
    if (!activeMission || phase === 'COMPLETED') return;
    const { step } = flight;
    if (flight.screen.notice) (await import('../flight/unsavedFlightState.ts')).useUnsavedFlightState.setState({ notice: null });
    if (flight.screen.cheatWarning) await giveUp();
    else if (step === 'mas_unanswered') await server.answerAll();
    else if (canComplete) await report();
    else if (step === 'mas_next_show') load(flight, 'RKPC', 'RKPU', 9000);
    else if (step === 'mas_next_land') load(flight, 'RKPC', 'RKPC');
    else if (step === 'mas_next_elsewhere') load(flight, 'RKSI', 'RKPC');
    else if (step === 'mas_next_depart' || step === 'mas_next_park' || hasCrashed(flight)) load(flight, 'RKPU', 'RKPC');
    else if (step) await server.answerAll();
    else if (phase === 'IDLE' || phase === 'AT_DEPARTURE') load(flight, 'RKPU', 'RKPC');
    await wait(minutes(2));
  }
  throw new Error(`STUCK: ${flight.step}`);
};

const oneOf = <Value>(record: Readonly<Record<string, Value>> | readonly Value[]): readonly [string, Value, number] => {
  const names = Object.keys(record);
  const index = Math.floor(Math.random() * names.length);
  const name = names[index] ?? '';
  return [name, Reflect.get(record, name) as Value, index];
};

test('whatever a player does after passing a check ride, the ride is booked with its own aircraft, landing and time', async () => {
  const { 'it is given up': _, ...harmless } = events;
  const later: typeof events = {
    ...harmless,
    'another aircraft lands there': ({ simulator }) =>
      simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...toJeju, aircraft: 'SP005', landing: 'Hard' })),
  };
  for (let round = 0; round < rounds; round += 1) {
    const server = createServer();
    const booked: object[] = [];
    const book = {
      addFlight: async (flown: object) => booked.push(flown),
      checkRideGrant: (_token: string, seconds: number) => {
        booked.push({ seconds });
        return server.answers.checkRideGrant();
      },
    };
    const flight = await createTestFlight(toJeju, { isCheckRide: true }, 10, { ...server.answers, ...book } as never);
    await flight.flyUntil(() => flight.mission.canComplete);
    const flownMin = (Date.now() - (flight.mission.landingDetection.flightStartAt ?? 0)) / 60_000;
    const happened = [oneOf(later), oneOf(later), oneOf(later)];
    for (const [, event] of happened) {
      await event(flight, server);
      await wait(minutes(Math.random() * 60));
    }
    await goOn(flight, server);
    flight.end();
    const [logged, granted] = booked as [{ flight_time_min: number }, { seconds: number }];
    const waitedMin = [logged.flight_time_min, granted.seconds / 60].map((min) => min - flownMin);
    const story = happened.map(([name]) => name).join(', then ');
    expect({ story, ...logged }).toMatchObject({ story, aircraft_id: 'SP002', landing_grade: 'Good', landed_fpm: 150 });
    expect(Math.min(...waitedMin), story).toBeGreaterThan(-1);
    // Waiting for the report counts as flight time for half an hour at most.
    expect(Math.max(...waitedMin), story).toBeLessThan(31);
  }
});

test('however often a player lands, the flight is booked with the landing for which it was priced', async () => {
  const { 'it is given up': _, ...harmless } = events;
  const { 'check ride': __, ...pricedKinds } = kinds;
  const later: typeof events = {
    ...harmless,
    'it lands again': ({ simulator }) => {
      const [[, to], [, landing], [, aircraft]] = [oneOf(airports), oneOf(landingGrades), oneOf(['SP002', 'SP005'])];
      simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...toJeju, from: 'RKPC', to, landing, aircraft }));
    },
    'the player is promoted': (flight) => {
      flight.saved.level = 40;
      return flight.restart();
    },
  };
  for (let round = 0; round < rounds; round += 1) {
    const [kind, accepted] = oneOf<Partial<ActiveMission>>(pricedKinds);
    const level = Math.random() < 0.3 ? 5 : 10;
    // Only a beginner's flight goes on after a crash.
    const fpm = 50 + Math.random() * (level === 5 ? 2000 : 1300);
    const happened = ['it lands again', ...Array.from({ length: 3 }, () => oneOf(later)[0])];
    const story = `${kind} at level ${level}, landed at ${fpm} fpm: ${happened.join(', then ')}`;
    const server = createServer();
    const booked: object[] = [];
    const addFlight = async (flown: object) => booked.push({ story, ...flown });
    const answers = { ...server.answers, addFlight } as never;
    const flight = await createTestFlight({ ...toJeju, landing: { fpm } }, accepted, level, answers);
    Object.assign(server.state, { isAway: Math.random() < 0.5, isDiskFull: Math.random() < 0.2 });
    // With only one sample each second, a touchdown can't be measured.
    if (Math.random() < 0.2) vi.spyOn(flight.simulator, 'setPollRate').mockReturnValue();
    await flight.flyUntil(() => flight.mission.settlementPrep.requested);
    const landed_fpm = flight.mission.landingDetection.touchdownFpm || null;
    await wait(minutes(Math.random()));
    for (const name of happened) {
      await later[name]?.(flight, server);
      await wait(minutes(Math.random() * 30));
    }
    await goOn(flight, server);
    flight.end();
    const flown = { aircraft_id: 'SP002', landing_grade: server.settlement.landing_grade, landed_fpm };
    expect.soft(booked).toMatchObject([{ story, ...flown }]);
  }
});

test.each<[string, Partial<ActiveMission>]>([
  ['passed check ride', { isCheckRide: true }],
  ['flight that the server doesn’t know', { token: '' }],
])(
  'if the game is closed for a night after the landing, at most half an hour is added to the flight time (%s)',
  async (_, accepted) => {
    const flight = await createTestFlight(toJeju, accepted, 10, createServer().answers as never);
    await flight.flyUntil(() => flight.mission.canComplete);
    const readSeconds = async () => {
      const { readFlownFlight } = await import('../settlement/flownFlight.ts');
      const { calculateActualFlightSeconds } = await import('../settlement/settleWithoutServer.ts');
      return calculateActualFlightSeconds(readFlownFlight(flight.mission.activeMission as ActiveMission));
    };
    const flownSec = await readSeconds();
    await flight.restart(minutes(600));
    await flight.flyUntil(() => flight.mission.canComplete);
    const seconds = await readSeconds();
    flight.end();
    expect(seconds - flownSec).toBeCloseTo(1800, -1);
  },
);

test('a passed check ride can be completed while the simulator is disconnected, even after a restart of the game', async () => {
  const { answers, state } = createServer();
  const flight = await createTestFlight(toJeju, { isCheckRide: true }, 10, answers as never);
  await flight.flyUntil(() => flight.mission.canComplete);
  flight.simulator.obey({ connected: false });
  await wait(minutes(12));
  await flight.restart();
  await report();
  flight.end();
  expect(state.timesPaid).toBe(1);
});

test('whatever happens after the landing, the player is paid once, and can always go on to the next mission', async () => {
  for (let round = 0; round < rounds; round += 1) {
    const [kind, accepted] = oneOf(kinds);
    const [moment, arrive, step] = oneOf(moments);
    const happened = [oneOf(events), oneOf(events)];
    const level = Math.random() < 0.3 ? 5 : 10;
    const story = `${kind} at level ${level}: ${moment}, ${happened.map(([name]) => name).join(', then ')}`;
    const server = createServer();
    const flight = await createTestFlight(toJeju, accepted, level, server.answers as never);
    try {
      await arrive(flight, server);
      for (const [, event] of happened) {
        await event(flight, server);
        await wait(10_000);
      }
      await goOn(flight, server);
      // The player can give up an ordinary flight until it has a price, and a contract or check ride until it is completed.
      const isGivenUp = happened.some(([name]) => name === 'it is given up');
      const isSafe = step >= (!isGivenUp ? 2 : accepted.isCheckRide || accepted.isCompetitive ? 5 : 4);
      const outcome = { story, timesPaid: server.state.timesPaid, failures: flight.failures.length };
      if (isSafe || outcome.timesPaid > 0) expect.soft(outcome).toEqual({ story, timesPaid: 1, failures: 0 });
    } catch (error) {
      expect.soft(`${story}: ${error}`).toBe(story);
    }
    flight.end();
  }
});

const airports = { Ulsan: 'RKPU', Jeju: 'RKPC', Incheon: 'RKSI' };

/** Who or what crashes, and the airports at which the simulator can begin the flight again afterwards. */
const crashes = {
  'a beginner': { level: 5, order: { crash: 'CRASHED' }, beginnings: airports },
  'a simulator': { level: 10, order: { connected: false }, beginnings: { Ulsan: 'RKPU' } },
} as const;
type Crash = (typeof crashes)[keyof typeof crashes];

const crash = async (flight: Flight, { order, beginnings }: Crash): Promise<void> => {
  const mayRestart = async () => {
    if (Math.random() < 0.3) await flight.restart(minutes(Math.random() * 20));
  };
  load(flight, 'RKPU', 'RKPC');
  await wait(5000);
  await flight.flyUntil(() => flight.mission.phase === 'IN_FLIGHT');
  await wait(minutes(Math.random() * 5));
  flight.simulator.obey(order);
  await wait(5000);
  await mayRestart();
  const [, from] = oneOf<string>(beginnings);
  load(flight, from, 'RKPC', 9000);
  flight.simulator.obey({ connected: true });
  await wait(minutes(Math.random() * 10));
  await mayRestart();
};

/**
 * Crashes `times` times on the same mission, and then flies it to its end. Returns what was sent to the server and to the flight
 * log, in order of time.
 */
const flyAfterCrashes = async (accepted: Partial<ActiveMission>, kind: Crash, times: number): Promise<readonly object[]> => {
  const { answers } = createServer();
  const heard: object[] = [];
  const hear =
    <Answer>(answer: () => Answer) =>
    (told: object) => {
      heard.push(told);
      return answer();
    };
  const { missionPrepareComplete: price, missionComplete: pay } = answers;
  const listeners = { missionPrepareComplete: hear(price), missionComplete: hear(pay), addFlight: hear(async () => 1) };
  const flight = await createTestFlight(toJeju, accepted, kind.level, { ...answers, ...listeners } as never);
  for (let i = 0; i < times; i += 1) await crash(flight, kind);
  heard.push({ crashes: 'are over', cheatWarning: flight.screen.cheatWarning });
  load(flight, 'RKPU', 'RKPC');
  await flight.flyUntil(() => flight.mission.canComplete);
  await report();
  flight.end();
  return heard;
};

test('a player whose crash is forgiven can fly the mission again, and is paid as much as without the crash', async () => {
  /** Allows small differences in the numbers. Samples come only once a second, so no two flights are exactly equal. */
  const about = (flown: object) =>
    Object.fromEntries(
      Object.entries(flown).map(([name, value]) => [
        name,
        typeof value === 'number' ? expect.closeTo(value, name === 'flight_time_min' ? 1 : -1) : value,
      ]),
    );
  // A crash ends a check ride, even for a beginner.
  const { 'check ride': _, ...forgivenKinds } = kinds;
  for (let round = 0; round < rounds; round += 1) {
    const [who, crashed] = oneOf<Crash>(crashes);
    const [kind, accepted] = oneOf<Partial<ActiveMission>>(who === 'a beginner' ? forgivenKinds : kinds);
    const fair = await flyAfterCrashes(accepted, crashed, 0);
    const times = Math.ceil(Math.random() * 3);
    const story = `${kind}, after ${who} has crashed ${times} times`;
    expect(await flyAfterCrashes(accepted, crashed, times).catch(String), story).toEqual(fair.map(about));
  }
});
