import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { FlightDiagnosticRecord } from '../../bridge/diagnosticLog.ts';
import type { CrewSnapshot, MissionPhase } from '../../rules/records/mission.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import { createSimulatedFlight } from '../../simulatedFlight/requestsForSimulatedFlight.ts';
import { createTestFlight, referenceQueriesForTests } from '../flight/testFlight.ts';
import { castPartialObject } from '../state/testStoresFilledFromSave.ts';

let end = (): void => undefined;
const begin = async (...flight: Parameters<typeof createTestFlight>) => {
  const started = await createTestFlight(...flight);
  end = started.end;
  return started;
};

beforeEach(() => void vi.useFakeTimers({ now: Date.UTC(2026, 0, 1) }));
afterEach(() => {
  end();
  vi.useRealTimers();
});
afterAll(() => referenceQueriesForTests.close());

type Flight = Awaited<ReturnType<typeof createTestFlight>>;

const toJeju = { from: 'RKPU', to: 'RKPC', aircraft: 'SP002', landing: 'Good', simRate: 16 } as const;
const minutes = (count: number): number => count * 60_000;
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const isCruising = (flight: Flight) => flight.simulator.report().flight?.phase === 'cruise';
const isFlaring = (flight: Flight) => {
  const { phase, agl = 0 } = flight.simulator.report().flight ?? {};
  return phase === 'approach' && agl < 60;
};
const isRollingOut = (flight: Flight) => flight.mission.landingDetection.touchdownFpm > 0;
const hasArrived = ({ screen }: Flight) => screen.arrivalLandingEligible;
const isAskedForPrice = ({ prepared }: Flight) => prepared.mock.calls.length > 0;
const pause = async ({ simulator }: Flight, ms: number) => {
  simulator.obey({ paused: true });
  await wait(ms);
  simulator.obey({ paused: false });
};
/** Closes the simulator for ten seconds. */
const load = async (simulator: Flight['simulator'], change: () => unknown) => {
  simulator.obey({ connected: false });
  await wait(10_000);
  change();
  simulator.obey({ connected: true });
  await wait(5000);
};
/** Lets the simulator crash, and load this state of the flight. */
const loadState = (simulator: Flight['simulator'], state: object) =>
  load(simulator, () => Object.assign(simulator.session?.state ?? {}, state));
/** Lets the player end the flight through the simulator's menu, and begin another one. */
const startAnotherFlight = async ({ simulator }: Flight, way: Parameters<typeof createSimulatedFlight>[1]) => {
  simulator.obey({ end: true });
  await wait(20_000);
  simulator.load(createSimulatedFlight(referenceQueriesForTests, way));
};

test('after a normal flight to the destination, the page asks the server to compute the pay', async () => {
  const flight = await begin(toJeju);
  const phases: MissionPhase[] = [flight.mission.phase];
  await flight.flyUntil(() => {
    if (phases.at(-1) !== flight.mission.phase) phases.push(flight.mission.phase);
    return hasArrived(flight);
  });
  expect(phases).toEqual(['AT_DEPARTURE', 'IN_FLIGHT', 'APPROACHING_ARRIVAL']);
  expect(flight.prepared).toHaveBeenCalled();
  expect(flight.mission.landingDetection).toMatchObject({ touchdownValid: true, touchdownFpm: 150 });
  expect(flight.screen).toMatchObject({ landingGrade: 'Good', cheatWarning: null });
});

test.each<[string, string, (flight: Flight) => unknown]>([
  ['the server hasn’t confirmed the crew yet', 'mas_departure_crew_unconfirmed', () => undefined],
  ['the server can’t be reached', 'mas_departure_server_away', ({ setPhase }) => setPhase('SYNC_ERROR')],
])('a player whose mission can’t begin yet reads the reason before the take-off (%s)', async (_, text, hold) => {
  const crewSnapshot = castPartialObject<CrewSnapshot>({ state: 'SYNC_REQUIRED', locked: false, aircraftLocalId: 7 });
  const flight = await begin(toJeju, { crewSnapshot });
  hold(flight);
  await wait(2000);
  expect(flight.step).toBe(text);
  await flight.flyUntil(() => isCruising(flight));
  expect([flight.mission.phase, flight.step]).toEqual(['IDLE', 'mas_next_begin']);
});

test.each([
  ['agrees', { ok: true, data: { bound: true, lease_due_at: null } }, 'AT_DEPARTURE', null],
  ['refuses, and the player reads why', { ok: false, code: 'LEASE_START_BLOCKED' }, 'IDLE', 'mas_lease_start_blocked'],
])('a contract can be flown in a leased aircraft only if the server agrees (the server %s)', async (_, answer, phase, text) => {
  const contract = { isCompetitive: true, competitiveStartedAt: '2026-01-01T00:00:00Z' };
  const flight = await begin(toJeju, contract, 10, { missionLeaseBind: async () => answer });
  Object.assign(flight.aircraft, { lease_due_at: '2026-01-02T00:00:00Z' });
  Object.assign(flight.saved, flight.accepted);
  await flight.restart();
  await wait(5000);
  expect([flight.mission.phase, flight.step]).toEqual([phase, text]);
});

test.each<[string, (flight: Flight) => boolean, (flight: Flight) => Promise<unknown>]>([
  ['it was paused for 45 minutes', isCruising, (flight) => pause(flight, minutes(45))],
  ['it was paused during the landing roll', isRollingOut, (flight) => pause(flight, minutes(2))],
  [
    'the game was restarted before the take-off',
    ({ mission }) => mission.phase === 'AT_DEPARTURE',
    (flight) => flight.restart(2000),
  ],
  ['the game was restarted in the climb', ({ mission }) => mission.phase === 'IN_FLIGHT', (flight) => flight.restart(20_000)],
  ['the game was restarted in cruise', isCruising, (flight) => flight.restart(minutes(1))],
  ['the game was restarted during the landing roll', isRollingOut, (flight) => flight.restart(3000)],
  [
    'the simulator was disconnected at the touchdown',
    isFlaring,
    async ({ simulator }) => {
      simulator.obey({ connected: false });
      await wait(3500);
      simulator.obey({ connected: true });
    },
  ],
  [
    'the simulator was disconnected during the landing roll',
    isRollingOut,
    async ({ simulator }) => {
      simulator.obey({ connected: false });
      await wait(8000);
      simulator.obey({ connected: true });
    },
  ],
  [
    'the game was restarted while the flight was paused',
    isCruising,
    async (flight) => {
      flight.simulator.obey({ paused: true });
      await flight.restart(minutes(5));
      await wait(minutes(30));
      flight.simulator.obey({ paused: false });
    },
  ],
  [
    'the simulator was disconnected for a minute',
    isCruising,
    async ({ simulator }) => {
      simulator.obey({ connected: false });
      await wait(minutes(1));
      simulator.obey({ connected: true });
    },
  ],
  [
    'the simulator showed a menu for a moment',
    isCruising,
    async () => {
      const { useSimConnectStore } = await import('../state/simConnectStore.ts');
      const { flightData } = useSimConnectStore.getState();
      if (!flightData) throw new Error('NO_SAMPLE');
      useSimConnectStore.setState({ flightData: { ...flightData, latitude: 0, longitude: 0, simStateAtReceipt: 0 } });
    },
  ],
  ['the player began it again through the simulator’s menu', isCruising, (flight) => startAnotherFlight(flight, toJeju)],
  [
    'the simulator crashed on final, and the player loaded the state after the take-off by mistake, and then a newer one',
    ({ simulator }) => simulator.report().flight?.phase === 'climb',
    async (flight) => {
      const { simulator } = flight;
      const old = { ...simulator.session?.state };
      await wait(minutes(2));
      const newer = { ...simulator.session?.state };
      await flight.flyUntil(() => isFlaring(flight));
      for (const state of [old, newer]) {
        await loadState(simulator, state);
        // The player may fly on from the old state for some minutes.
        if (state === old) await wait(minutes(6));
      }
    },
  ],
  [
    'the simulator crashed, and the player took off again from the departure airport, and then loaded a later state of the flight',
    isCruising,
    async (flight) => {
      const { simulator } = flight;
      await wait(minutes(2));
      const later = { ...simulator.session?.state };
      await startAnotherFlight(flight, toJeju);
      await flight.flyUntil(() => simulator.report().flight?.phase === 'climb');
      await loadState(simulator, later);
    },
  ],
  [
    'the simulator crashed, and the player loaded the state right after the take-off',
    ({ mission }) => mission.phase === 'IN_FLIGHT',
    async ({ simulator }) => {
      const early = { ...simulator.session?.state };
      await wait(minutes(2));
      await loadState(simulator, early);
    },
  ],
  [
    'the simulator crashed, and the player took off again from an airport further back',
    isCruising,
    async (flight) => {
      await wait(minutes(2));
      await startAnotherFlight(flight, { ...toJeju, from: 'RKPK' });
    },
  ],
  [
    'the simulator first showed the departure airport after a crash, and then the last state of the flight',
    isCruising,
    async ({ simulator }) => {
      const state = { ...simulator.session?.state };
      await load(simulator, () => simulator.load(createSimulatedFlight(referenceQueriesForTests, toJeju)));
      await loadState(simulator, state);
    },
  ],
  [
    'the simulator first loaded an old state, and then one that it had saved while the game was closed',
    isCruising,
    async (flight) => {
      const { simulator } = flight;
      simulator.obey({ simRate: 1 });
      await wait(5000);
      const old = { ...simulator.session?.state };
      let newest = old;
      setTimeout(() => {
        newest = { ...simulator.session?.state };
        Object.assign(simulator.session?.state ?? {}, old);
      }, minutes(6));
      await flight.restart(minutes(6) + 1000);
      await wait(5000);
      await loadState(simulator, newest);
    },
  ],
  [
    'the game was restarted in a pause, in which the computer then slept',
    isCruising,
    async (flight) => {
      const { simulator } = flight;
      simulator.obey({ simRate: 1 });
      await wait(5000);
      setTimeout(() => simulator.obey({ paused: true }), minutes(5));
      await flight.restart(minutes(5) + 1000);
      await wait(5000);
      vi.setSystemTime(Date.now() + minutes(480));
      await wait(5000);
      simulator.obey({ paused: false });
    },
  ],
  ['the computer’s clock was put forward', isCruising, async () => void vi.setSystemTime(Date.now() + minutes(180))],
])('a flight still counts if %s', async (_, when, disturb) => {
  const flight = await begin(toJeju);
  await flight.flyUntil(() => when(flight));
  await disturb(flight);
  await flight.flyUntil(() => hasArrived(flight) || flight.screen.cheatWarning !== null || flight.failures.length > 0);
  expect(flight.screen.cheatWarning).toBeNull();
  expect(flight.failures).toEqual([]);
  expect(flight.prepared).toHaveBeenCalled();
  // From this time on, the minutes for the flight log are counted.
  expect(flight.mission.landingDetection.flightStartAt).not.toBeNull();
});

test.each<[string, 'slew' | 'teleport' | 'unseen', (flight: Flight) => Promise<unknown>]>([
  ['the aircraft was moved by hand', 'slew', async ({ simulator }) => simulator.obey({ slewing: true })],
  ['the aircraft was set down at the destination', 'teleport', async ({ simulator }) => simulator.obey({ teleport: true })],
  [
    'the aircraft was set down at the destination while the simulator was paused',
    'teleport',
    async ({ simulator }) => {
      simulator.obey({ paused: true });
      await wait(5000);
      simulator.obey({ teleport: true });
      await wait(5000);
      simulator.obey({ paused: false });
    },
  ],
  [
    'the aircraft was set down at the destination while the game was closed',
    'unseen',
    async (flight) => {
      flight.simulator.obey({ teleport: true });
      await flight.restart(minutes(2));
    },
  ],
  [
    'the aircraft was moved on while the game was closed for a night, and the simulator was paused',
    'unseen',
    async (flight) => {
      const { simulator } = flight;
      simulator.obey({ simRate: 1 });
      await wait(5000);
      simulator.obey({ paused: true, teleport: true });
      await flight.restart(minutes(480));
      await wait(5000);
      simulator.obey({ paused: false });
    },
  ],
  [
    'the game was closed for too long in the air',
    'unseen',
    async (flight) => {
      // At normal speed, the aircraft is still in the air when the game is started again after eleven minutes.
      flight.simulator.obey({ simRate: 1 });
      await wait(10_000);
      await flight.restart(minutes(11));
      expect(isCruising(flight)).toBe(true);
    },
  ],
])('a flight doesn’t count if %s, even if the game is restarted afterwards', async (_, warning, cheat) => {
  const flight = await begin(toJeju);
  await flight.flyUntil(() => isCruising(flight));
  await cheat(flight);
  await flight.flyUntil(() => flight.screen.cheatWarning !== null);
  expect(flight.screen.cheatWarning).toBe(warning);
  flight.simulator.obey({ slewing: false });
  await flight.restart(1000);
  // If the flight can't be completed any more, a warning returns after the restart.
  expect(flight.screen.cheatWarning).toBe(flight.mission.aiProgressGate.blockedByInvalidResume ? 'unseen' : null);
  await wait(minutes(40));
  expect(flight.prepared).not.toHaveBeenCalled();
  expect(flight.mission).toMatchObject({ phase: 'IDLE', flightValidation: { invalidated: true } });
});

test.each<[string, (change: () => void, flight: Flight) => Promise<unknown>]>([
  [
    "through the simulator's menu",
    async (change) => {
      const { useSimConnectStore } = await import('../state/simConnectStore.ts');
      useSimConnectStore.setState({ simState: 0 });
      await wait(5000);
      change();
    },
  ],
  [
    'while the simulator is paused',
    async (change, { simulator }) => {
      simulator.obey({ paused: true });
      change();
      await wait(5000);
      simulator.obey({ paused: false });
    },
  ],
  [
    'while the game is closed',
    async (change, flight) => {
      change();
      await flight.restart(3000);
    },
  ],
])('after the landing, a flight no longer counts if the player loads a different type of aircraft (%s)', async (_, change) => {
  const counts = async (aircraft: string) => {
    const flight = await begin(toJeju);
    await flight.flyUntil(() => hasArrived(flight));
    const parked = createSimulatedFlight(referenceQueriesForTests, {
      ...toJeju,
      from: toJeju.to,
      to: toJeju.from,
      aircraft,
      parkedSec: 9000,
    });
    await change(() => flight.simulator.load(parked), flight);
    await wait(10_000);
    flight.end();
    return flight.mission.landingDetection.touchdownValid;
  };
  expect([await counts(toJeju.aircraft), await counts('TP001')]).toEqual([true, false]);
});

test.each<[string, (flight: Flight) => Promise<unknown>]>([
  ['the game was restarted', (flight) => flight.restart(3000)],
  [
    'the simulator was disconnected',
    async ({ simulator }) => {
      simulator.obey({ connected: false });
      await wait(10_000);
      simulator.obey({ connected: true });
    },
  ],
])('after an interruption, a landing doesn’t count until the game has recognised the aircraft again (%s)', async (_, leave) => {
  const counts = async (isRight: boolean) => {
    const flight = await begin(toJeju);
    const match = { matched: isRight, aircraft_id: isRight ? 'SP002' : '', category: 'Single Piston', score: Number(isRight) };
    flight.bridge.matchAtcType = () => new Promise((resolve) => setTimeout(resolve, 2500, match));
    await flight.restart(1000);
    await flight.flyUntil(() => flight.mission.landingDetection.touchdownValid === true);
    await wait(5000);
    await leave(flight);
    await wait(20_000);
    flight.end();
    return [flight.screen.arrivalLandingEligible, flight.prepared.mock.calls.length > 0];
  };
  expect([await counts(true), await counts(false)]).toEqual([
    [true, true],
    [false, false],
  ]);
});

test('if the simulator crashes after the aircraft has passed its destination, the player can load a state from nearer to it', async () => {
  const flight = await begin(toJeju, { arrival: 'RKJY' });
  const { simulator } = flight;
  const flyTo = (nm: number) => flight.flyUntil(() => (simulator.report().flight?.flownNm ?? 0) > nm);
  await flyTo(110);
  const nearer = { ...simulator.session?.state };
  await flyTo(160);
  await loadState(simulator, nearer);
  expect([flight.mission.phase, flight.screen.cheatWarning]).toEqual(['APPROACHING_ARRIVAL', null]);
});

test('the landing music stops as soon as the player completes the mission', async () => {
  const flight = await begin(toJeju);
  const tell = vi.spyOn(window, 'dispatchEvent');
  const heard = () => tell.mock.calls.map(([{ type }]) => type).filter((type) => type.startsWith('wl:landing-music'));
  await flight.flyUntil(() => hasArrived(flight));
  expect(heard()).toEqual(['wl:landing-music-start']);
  const { useUnsavedFlightState } = await import('../flight/unsavedFlightState.ts');
  useUnsavedFlightState.setState({ isCompleting: true });
  expect(heard()).toEqual(['wl:landing-music-start', 'wl:landing-music-end']);
});

test('the diagnostic record of a teleported aircraft contains the time since the previous sample, even after a restart', async () => {
  const flight = await begin(toJeju);
  await flight.flyUntil(() => isCruising(flight));
  const records: FlightDiagnosticRecord[] = [];
  Object.assign(flight.bridge, { recordFlight: (record: FlightDiagnosticRecord) => records.push(record) });
  await flight.restart(minutes(1));
  await wait(2500);
  flight.simulator.obey({ teleport: true });
  await flight.flyUntil(() => flight.screen.cheatWarning !== null);
  const failure = records.find(({ reason }) => reason === 'TELEPORT');
  expect(failure?.context?.elapsed_sample_ms).toBeLessThan(3000);
});

test('a landing at the wrong airport doesn’t count, even if the aircraft is moved to the destination afterwards', async () => {
  const flight = await begin(toJeju, { arrival: 'RKNY' });
  await flight.flyUntil(() => flight.mission.landingDetection.touchdownValid === true);
  flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...toJeju, from: 'RKNY', parkedSec: 9000 }));
  await pause(flight, 5000);
  await wait(minutes(1));
  await flight.restart(1000);
  await wait(minutes(2));
  expect(flight.mission.phase).toBe('APPROACHING_ARRIVAL');
  expect(flight.screen.arrivalLandingEligible).toBe(false);
});

test.each<[string, Parameters<typeof createTestFlight>[0], (flight: Flight) => void, object]>([
  ['the simulator reports a crash', toJeju, ({ simulator }) => simulator.obey({ crash: 'CRASHED' }), { cause: 'SIMULATOR' }],
  [
    'the simulator stays disconnected',
    toJeju,
    ({ simulator }) => simulator.obey({ connected: false }),
    { cause: 'SIM_DISCONNECT' },
  ],
  ['the aircraft falls onto the runway', { ...toJeju, landing: 'Crash' }, () => undefined, { cause: 'TOUCHDOWN' }],
  [
    'the aircraft hits the runway with 6 g',
    { ...toJeju, landing: { fpm: 600, gForce: 6 } },
    () => undefined,
    { cause: 'IMPACT' },
  ],
])('a mission fails when %s', async (_, request, disturb, evidence) => {
  const flight = await begin(request);
  await flight.flyUntil(() => isCruising(flight));
  disturb(flight);
  await flight.flyUntil(() => flight.failures.length > 0);
  expect(flight.failures).toMatchObject([{ evidence, mission: { id: 'm' } }]);
  expect(flight.mission.activeMission).toBeNull();
  expect(flight.prepared).not.toHaveBeenCalled();
});

/**
 * Crashes the aircraft, and makes the server reject the report of the crash with `code`. Returns the original `missionCrash`,
 * which accepts the report.
 */
const crash = async (flight: Flight, code: string, retryable: boolean) => {
  const { missionCrash } = flight.bridge;
  flight.bridge.missionCrash = () => Promise.resolve({ ok: false, code, retryable });
  await flight.flyUntil(() => isCruising(flight));
  flight.simulator.obey({ crash: 'CRASHED' });
  await wait(5000);
  expect(flight.screen.notice).toMatchObject({ title: expect.any(String), code });
  expect(flight.mission.activeMission).not.toBeNull();
  return missionCrash;
};

test.each<[string, (flight: Flight) => Promise<unknown>]>([
  ['as soon as the save agrees with the server', async ({ setPhase }) => setPhase('READY')],
  ['after a while', async () => wait(30_000)],
  ['after a restart', (flight) => flight.restart(1000)],
])('if the server doesn’t accept the report of a crash at first, the report is sent again (%s)', async (when, pass) => {
  const flight = await begin(toJeju);
  if (when.startsWith('as soon')) flight.setPhase('SYNC_ERROR');
  const missionCrash = await crash(flight, 'ACCOUNT_ID_UNCONFIRMED', true);
  // The player flies again before the crash has been reported, which must not count as cheating.
  flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, toJeju));
  await wait(minutes(10));
  expect(flight.screen).toMatchObject({ openWish: { kind: 'crash' }, cheatWarning: null });
  if (missionCrash) flight.bridge.missionCrash = missionCrash;
  await pass(flight);
  await wait(100);
  expect(flight.failures).toMatchObject([{ reputationDelta: -7, mission: { id: 'm' } }]);
  expect(flight.mission.activeMission).toBeNull();
});

test('a crash is ignored if the server has already computed the flight’s pay', async () => {
  const flight = await begin(toJeju);
  await flight.flyUntil(() => isCruising(flight));
  flight.bridge.saveActiveMission = async () => ({ readySettlement: castPartialObject<ServerSettlement>({ net_earned: 1 }) });
  flight.simulator.obey({ crash: 'CRASHED' });
  await wait(5000);
  expect(flight.mission).toMatchObject({ landingDetection: { crashDetected: false }, settlementPrep: { ready: true } });
});

test('if the server refuses the report of a crash, the player can give up the mission', async () => {
  const flight = await begin(toJeju);
  await crash(flight, 'OFFER_NOT_FOUND', false);
  await flight.restart(1000);
  await wait(100);
  expect(flight.screen.notice).toMatchObject({ code: 'OFFER_NOT_FOUND', lines: ['mas_mission_fail_crash', 'mas_refused'] });
  const { handleAbandon } = await import('../settlement/abandonCurrentMission.ts');
  await handleAbandon(() => undefined);
  expect(flight.mission.activeMission).toBeNull();
});

test.each([
  ['without a pause', false, {}],
  ['after a pause', true, {}],
  ['on the way back of a round trip', false, { isRoundTrip: true, leg: 2 }],
] as const)('if the simulator is disconnected during the landing, the player has to land again (%s)', async (_, paused, kind) => {
  const flight = await begin(toJeju, kind);
  const { simulator } = flight;
  await flight.flyUntil(() => simulator.report().flight?.phase === 'approach');
  simulator.obey({ paused });
  await wait(3000);
  simulator.obey({ connected: false });
  simulator.obey({ paused: false });
  await flight.flyUntil(() => simulator.report().flight?.phase === 'arrived');
  simulator.obey({ connected: true });
  await wait(10_000);
  expect(flight.step).toBe('mas_next_land');
  // A restart would make the game forget the pause that this case tests.
  if (!paused) await flight.restart(5000);
  await wait(minutes(2));
  expect(flight.screen).toMatchObject({ cheatWarning: null, arrivalLandingEligible: false });
  expect(flight.step).toBe('mas_next_land');
  // To take off again, the player starts the simulator on another part of the airport.
  await startAnotherFlight(flight, { ...toJeju, from: toJeju.to });
  Object.assign(simulator.session?.state ?? {}, { alongNm: 0.3 });
  await flight.flyUntil(() => hasArrived(flight));
});

test('a check ride fails as soon as the g-force exceeds 2.5, but not before the take-off', async () => {
  const flight = await begin({ ...toJeju, landing: { fpm: 200, gForce: 2.8 } }, { isCheckRide: true });
  await flight.flyUntil(() => flight.mission.phase === 'AT_DEPARTURE');
  const { useSimConnectStore } = await import('../state/simConnectStore.ts');
  useSimConnectStore.setState(({ flightData }) => ({ flightData: flightData && { ...flightData, gForce: 2.8 } }));
  expect(flight.failures).toEqual([]);
  await flight.flyUntil(() => flight.failures.length > 0);
  expect(flight.failures).toMatchObject([{ evidence: { cause: 'CHECK_RIDE_G_FORCE' } }]);
  expect(flight.mission.activeMission).toBeNull();
});

test.each([{}, { isCheckRide: true }])(
  'a player who parks at the departure airport can still fly the mission on the next day, but isn’t paid for the night (%j)',
  async (kind) => {
    const flight = await begin(toJeju, kind);
    await flight.flyUntil(() => flight.mission.rewardTiming.depGreenAt !== null);
    flight.simulator.obey({ end: true });
    await wait(minutes(20));
    await flight.restart(minutes(900));
    await wait(minutes(20));
    flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, toJeju));
    await flight.flyUntil(() => flight.mission.phase !== 'AT_DEPARTURE' || flight.failures.length > 0);
    expect(flight.failures).toEqual([]);
    expect(flight.mission.rewardTiming.depGreenAt).toBeGreaterThan(Date.now() - minutes(10));
  },
);

test('a round trip can be completed even if the airports are so close that the approach begins at the take-off', async () => {
  const there = { from: 'RKPU', to: 'RKPK', aircraft: 'SP002', simRate: 16 };
  const flight = await begin(there, { isRoundTrip: true });
  await flight.flyUntil(() => flight.mission.phase === 'INTER_STOP');
  expect(flight.prepared).not.toHaveBeenCalled();
  flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...there, from: there.to, to: there.from }));
  await flight.flyUntil(() => hasArrived(flight) && flight.mission.activeMission?.leg === 2);
  expect(flight.mission.activeMission).toMatchObject({
    departure: 'RKPK',
    arrival: 'RKPU',
    landingGradeLeg1: expect.any(String),
  });
  expect(flight.prepared).toHaveBeenCalled();
  expect(flight.screen.cheatWarning).toBeNull();
});

const climbsHome = ({ simulator }: Flight) => simulator.report().flight?.phase === 'climb';

test.each<[string, string | null, (flight: Flight) => boolean, (flight: Flight) => unknown]>([
  ['restart during the climb', null, climbsHome, () => undefined],
  ['restart just after the way back had begun', null, ({ screen }) => screen.leg1Done, () => undefined],
  ['teleported to the destination', 'unseen', climbsHome, ({ simulator }) => simulator.obey({ teleport: true })],
])(
  'on the way back of a round trip, the player can restart the game, but not teleport the aircraft (%s)',
  async (_, warning, when, cheat) => {
    const flight = await begin(toJeju, { isRoundTrip: true });
    await flight.flyUntil(() => flight.mission.phase === 'INTER_STOP');
    flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...toJeju, from: toJeju.to, to: toJeju.from }));
    await flight.flyUntil(() => when(flight));
    cheat(flight);
    await flight.restart(10_000);
    await flight.flyUntil(() => hasArrived(flight) || flight.screen.cheatWarning !== null);
    expect(flight.screen.cheatWarning).toBe(warning);
  },
);

test('the way back of a round trip doesn’t count if the aircraft is teleported while the simulator is disconnected', async () => {
  const flight = await begin(toJeju, { isRoundTrip: true });
  await flight.flyUntil(() => flight.mission.phase === 'INTER_STOP');
  flight.simulator.obey({ simRate: 1 });
  await wait(5000);
  flight.simulator.obey({ connected: false });
  await wait(minutes(8));
  flight.simulator.load(
    createSimulatedFlight(referenceQueriesForTests, { ...toJeju, from: toJeju.to, to: toJeju.from, simRate: 1 }),
  );
  flight.simulator.obey({ teleport: true, connected: true });
  await flight.flyUntil(() => flight.mission.activeMission?.leg === 2 && (hasArrived(flight) || flight.screen.hasFailed));
  expect(flight.screen.cheatWarning).toBe('teleport');
  expect(flight.prepared).not.toHaveBeenCalled();
});

test('a beginner whose hard first landing on a round trip was forgiven still has to fly the way back', async () => {
  const flight = await begin({ ...toJeju, landing: 'Crash' }, { isRoundTrip: true }, 5);
  await flight.flyUntil(() => flight.mission.phase === 'INTER_STOP');
  flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...toJeju, from: toJeju.to, to: toJeju.from }));
  await flight.flyUntil(() => climbsHome(flight));
  flight.simulator.obey({ teleport: true });
  await flight.restart(10_000);
  await flight.flyUntil(() => flight.mission.activeMission?.leg === 2 && flight.mission.phase === 'AT_DEPARTURE');
  expect(flight.prepared).not.toHaveBeenCalled();
  expect(flight.screen.cheatWarning).toBeNull();
});

test('a flight counts even if the player first returns to the departure airport and takes off again', async () => {
  const flight = await begin({ ...toJeju, to: toJeju.from }, { arrival: toJeju.to });
  await flight.flyUntil(() => flight.mission.phase === 'IN_FLIGHT');
  await flight.flyUntil(() => flight.mission.phase === 'AT_DEPARTURE');
  const { firstTakeoffAt } = flight.mission.flightValidation;
  flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, toJeju));
  await flight.flyUntil(() => hasArrived(flight));
  expect(flight.mission.flightValidation.firstTakeoffAt).toBe(firstTakeoffAt);
  expect(flight.screen.cheatWarning).toBeNull();
});

test('the player can collect the pay for a flight only while the aircraft is at the destination', async () => {
  const flight = await begin(toJeju);
  await flight.flyUntil(() => hasArrived(flight));
  flight.mission.markSettlementPrepRequested();
  flight.mission.markSettlementPrepReady(castPartialObject<ServerSettlement>({ net_earned: 1 }), false);
  await wait(2000);
  expect(flight.mission.canComplete).toBe(true);
  await flight.restart(minutes(2));
  await flight.flyUntil(() => flight.mission.canComplete);
  flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...toJeju, from: toJeju.to, to: toJeju.from }));
  await flight.flyUntil(() => !flight.mission.canComplete);
  expect(flight.simulator.report().flight?.onGround).toBe(false);
  flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...toJeju, from: toJeju.to, to: toJeju.to }));
  await flight.flyUntil(() => flight.mission.canComplete);
});

test('a player who lands while the server can’t be reached can be paid later, whatever happens in the simulator meanwhile', async () => {
  const flight = await begin(toJeju);
  await flight.flyUntil(() => hasArrived(flight));
  flight.mission.markSettlementPrepRequested();
  flight.simulator.obey({ slewing: true });
  await wait(5000);
  flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...toJeju, from: 'RKSI', parkedSec: 9000 }));
  flight.simulator.obey({ crash: 'CRASHED' });
  await wait(minutes(20));
  await flight.restart(minutes(20));
  await wait(minutes(1));
  expect(flight.screen.cheatWarning).toBeNull();
  flight.mission.markSettlementPrepReady(castPartialObject<ServerSettlement>({ net_earned: 1 }), false);
  flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...toJeju, from: toJeju.to }));
  await flight.flyUntil(() => flight.mission.canComplete);
});

const contract = { isCompetitive: true, competitiveContractId: 'c', competitiveStartedAt: '2026-01-01T00:00:00Z' };

test.each<[string, object, (flight: Flight) => boolean]>([
  ['stands at the destination', {}, hasArrived],
  ['stands at the destination of a contract', contract, hasArrived],
  ['is still rolling out at the destination', {}, isAskedForPrice],
])(
  'a player who has landed can still be paid after closing the game and loading another flight (the aircraft %s)',
  async (_, kind, when) => {
    const flight = await begin(toJeju, kind);
    await flight.flyUntil(() => when(flight));
    flight.mission.markSettlementPrepRequested();
    await flight.restart(minutes(11));
    await wait(minutes(1));
    flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...toJeju, from: 'RKSI', parkedSec: 9000 }));
    await wait(minutes(20));
    expect(flight.screen).toMatchObject({ cheatWarning: null, disconnectSinceMs: null });
    expect(flight.failures).toEqual([]);
    flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...toJeju, from: toJeju.to, parkedSec: 9000 }));
    await wait(5000);
    flight.mission.markSettlementPrepReady(castPartialObject<ServerSettlement>({ net_earned: 1 }), false);
    await wait(5000);
    expect(flight.mission.canComplete).toBe(true);
  },
);

test('a contract doesn’t fail while the simulator is disconnected, but the player is warned', async () => {
  const flight = await begin(toJeju, contract);
  await flight.flyUntil(() => isCruising(flight));
  flight.simulator.obey({ connected: false });
  await wait(minutes(20));
  expect([flight.failures, flight.mission.phase]).toEqual([[], 'IN_FLIGHT']);
  expect(flight.screen.disconnectSinceMs).not.toBeNull();
});

test.each([
  ['after a crash', { crash: 'CRASHED' }],
  ['after a lost connection', { connected: false }],
  ['without a crash', {}],
] as const)('a beginner who starts the flight over in the simulator isn’t warned of cheating (%s)', async (_, order) => {
  const flight = await begin(toJeju, {}, 5);
  await flight.flyUntil(() => isCruising(flight));
  flight.simulator.obey(order);
  await wait(5000);
  flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, toJeju));
  flight.simulator.obey({ connected: true });
  await wait(5000);
  expect([flight.mission.phase, flight.screen.cheatWarning]).toEqual(['AT_DEPARTURE', null]);
  await flight.flyUntil(() => hasArrived(flight));
  expect(flight.prepared).toHaveBeenCalled();
});

test.each<[string, (flight: Flight) => unknown]>([
  [
    'the simulator is disconnected from the game',
    async (flight) => {
      flight.simulator.obey({ connected: false });
      await wait(minutes(4));
      expect(flight.step).toBeNull();
      flight.simulator.obey({ connected: true });
    },
  ],
  ['the game is closed', (flight) => flight.restart(minutes(4))],
])('a player who takes off while %s reads where to begin the flight again', async (_, miss) => {
  const flight = await begin({ ...toJeju, parkedSec: 60 });
  await flight.flyUntil(() => flight.mission.phase === 'AT_DEPARTURE');
  await miss(flight);
  await flight.flyUntil(() => flight.step === 'mas_next_depart');
  expect(flight.mission.phase).toBe('AT_DEPARTURE');
  flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, toJeju));
  await wait(5000);
  expect(flight.step).toBeNull();
  await flight.flyUntil(() => hasArrived(flight));
});

test('a player who flies most of the way while the simulator is disconnected is paid only after flying the missing distance', async () => {
  const way = { ...toJeju, to: 'RKPK', simRate: 1 };
  const flight = await begin({ ...way, parkedSec: 60 });
  await flight.flyUntil(() => flight.mission.phase === 'AT_DEPARTURE');
  flight.simulator.obey({ connected: false });
  await wait(minutes(9));
  flight.simulator.obey({ connected: true });
  await flight.flyUntil(() => flight.step === 'mas_next_miles');
  await flight.flyUntil(() => flight.simulator.report().flight?.phase === 'arrived');
  await wait(minutes(1));
  expect([flight.step, flight.screen.cheatWarning]).toEqual(['mas_next_miles', null]);
  for (let tries = 0; tries < 5 && !hasArrived(flight); tries += 1) {
    flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...way, from: way.to }));
    await wait(minutes(20));
  }
  expect(flight.prepared).toHaveBeenCalled();
  expect(flight.mission.rewardTiming.xpTiming?.started).toBe(true);
});

test('a beginner can go on from a state before a crash', async () => {
  const flight = await begin(toJeju, {}, 5);
  const { simulator } = flight;
  await flight.flyUntil(() => isCruising(flight));
  const before = { ...simulator.session?.state };
  await wait(minutes(2));
  simulator.obey({ crash: 'CRASHED' });
  await load(simulator, () => {
    simulator.load(createSimulatedFlight(referenceQueriesForTests, toJeju));
    Object.assign(simulator.session?.state ?? {}, before);
  });
  expect([flight.mission.phase, flight.step]).toEqual(['IN_FLIGHT', null]);
  await flight.flyUntil(() => hasArrived(flight));
  expect(flight.prepared).toHaveBeenCalled();
});

test('a beginner can fly the mission again after a crash, even if the game closes during the crash', async () => {
  const flight = await begin(toJeju, {}, 5);
  await flight.flyUntil(() => (flight.simulator.report().flight?.agl ?? 0) > 2000);
  await flight.flyUntil(() => (flight.simulator.report().flight?.agl ?? 0) < 1500);
  flight.simulator.obey({ crash: 'CRASHED' });
  await flight.restart(minutes(5));
  flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...toJeju, from: toJeju.to, parkedSec: 9000 }));
  await wait(5000);
  expect([flight.mission.phase, flight.screen.cheatWarning]).toEqual(['AT_DEPARTURE', null]);
});

test('a beginner who crashes on the way back of a round trip has to fly the way back again', async () => {
  const flight = await begin(toJeju, { isRoundTrip: true, leg: 2 }, 5);
  await flight.flyUntil(() => isCruising(flight));
  flight.simulator.obey({ crash: 'CRASHED' });
  await wait(5000);
  flight.simulator.load(
    createSimulatedFlight(referenceQueriesForTests, { ...toJeju, from: 'RKPC', to: 'RKPU', parkedSec: 9000 }),
  );
  await wait(60_000);
  expect([flight.mission.phase, flight.screen.cheatWarning]).toEqual(['AT_DEPARTURE', null]);
  expect(flight.prepared).not.toHaveBeenCalled();
  flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, toJeju));
  await flight.flyUntil(() => hasArrived(flight));
  expect(flight.prepared).toHaveBeenCalled();
});
