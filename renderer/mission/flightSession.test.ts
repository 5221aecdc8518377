import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { FlightDiagnosticRecord } from '../../bridge/diagnostics.ts';
import type { CrewSnapshot, MissionPhase } from '../../rules/records/mission.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import { prepareFlight } from '../../simulatedFlight/requests.ts';
import { createTestFlight, reference } from '../flight/testFlight.ts';
import { partly } from '../state/testPage.ts';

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
afterAll(() => reference.close());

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

test('a fair flight goes through its phases by itself and asks for its pay', async () => {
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
  ['the crew is not confirmed', 'mas_departure_crew_unconfirmed', () => undefined],
  ['the server is away', 'mas_departure_server_away', ({ setPhase }) => setPhase('SYNC_ERROR')],
])('whoever would take off for nothing reads why: %s', async (_, text, hold) => {
  const crewSnapshot = partly<CrewSnapshot>({ state: 'SYNC_REQUIRED', locked: false, aircraftLocalId: 7 });
  const flight = await begin(toJeju, { crewSnapshot });
  hold(flight);
  await wait(2000);
  expect(flight.step).toBe(text);
  await flight.flyUntil(() => isCruising(flight));
  expect([flight.mission.phase, flight.step]).toEqual(['IDLE', 'mas_next_begin']);
});

test('nobody departs while his crews are being changed, and he reads so', async () => {
  const notYet = { ok: false, code: 'DEPARTURE_GROUND_CHECK_REQUIRED', retryable: true };
  const flight = await begin(toJeju, {}, 10, { missionCrewDeparture: async () => notYet });
  await wait(2000);
  expect(flight.step).toBeNull();
  (await import('../state/crewCommit.ts')).usePendingCrewAssignStore.getState().setDraftOpen(true);
  await wait(2000);
  expect(flight.step).toBe('mas_departure_crew_unconfirmed');
});

test.each([
  ['that the server holds departs', { ok: true, data: { bound: true, lease_due_at: null } }, 'AT_DEPARTURE', null],
  [
    'that the server refuses stays, and its player reads so',
    { ok: false, code: 'LEASE_START_BLOCKED' },
    'IDLE',
    'mas_lease_start_blocked',
  ],
])('a contract with a lease %s', async (_, answer, phase, text) => {
  const contract = { isCompetitive: true, competitiveStartedAt: '2026-01-01T00:00:00Z' };
  const flight = await begin(toJeju, contract, 10, { missionLeaseBind: async () => answer });
  Object.assign(flight.aircraft, { lease_due_at: '2026-01-02T00:00:00Z' });
  Object.assign(flight.saved, flight.accepted);
  await flight.restart();
  await wait(5000);
  expect([flight.mission.phase, flight.step]).toEqual([phase, text]);
});

test.each<[string, (flight: Flight) => boolean, (flight: Flight) => Promise<unknown>]>([
  ['paused over lunch', isCruising, (flight) => pause(flight, minutes(45))],
  ['paused while it rolls out', isRollingOut, (flight) => pause(flight, minutes(2))],
  ['restarted on the ground', ({ mission }) => mission.phase === 'AT_DEPARTURE', (flight) => flight.restart(2000)],
  ['restarted in the climb', ({ mission }) => mission.phase === 'IN_FLIGHT', (flight) => flight.restart(20_000)],
  ['restarted in the air', isCruising, (flight) => flight.restart(minutes(1))],
  ['restarted while it rolls out', isRollingOut, (flight) => flight.restart(3000)],
  [
    'out of sight while it touches down',
    isFlaring,
    async ({ simulator }) => {
      simulator.obey({ connected: false });
      await wait(3500);
      simulator.obey({ connected: true });
    },
  ],
  [
    'out of sight while it rolls out',
    isRollingOut,
    async ({ simulator }) => {
      simulator.obey({ connected: false });
      await wait(8000);
      simulator.obey({ connected: true });
    },
  ],
  [
    'paused, and restarted in the pause',
    isCruising,
    async (flight) => {
      flight.simulator.obey({ paused: true });
      await flight.restart(minutes(5));
      await wait(minutes(30));
      flight.simulator.obey({ paused: false });
    },
  ],
  [
    'out of sight for some minutes',
    isCruising,
    async ({ simulator }) => {
      simulator.obey({ connected: false });
      await wait(minutes(1));
      simulator.obey({ connected: true });
    },
  ],
  [
    'in a menu of the simulator for a moment',
    isCruising,
    async () => {
      const { useSimConnectStore } = await import('../state/simConnectStore.ts');
      const { flightData } = useSimConnectStore.getState();
      if (!flightData) throw new Error('NO_SAMPLE');
      useSimConnectStore.setState({ flightData: { ...flightData, latitude: 0, longitude: 0, simStateAtReceipt: 0 } });
    },
  ],
  ['flown with a clock that is set', isCruising, async () => void vi.setSystemTime(Date.now() + minutes(180))],
])('a fair flight counts although it was %s', async (_, when, disturb) => {
  const flight = await begin(toJeju);
  await flight.flyUntil(() => when(flight));
  await disturb(flight);
  await flight.flyUntil(() => hasArrived(flight) || flight.screen.cheatWarning !== null || flight.failures.length > 0);
  expect(flight.screen.cheatWarning).toBeNull();
  expect(flight.failures).toEqual([]);
  expect(flight.prepared).toHaveBeenCalled();
});

test.each<[string, 'slew' | 'teleport', (flight: Flight) => Promise<unknown>]>([
  ['moved by hand', 'slew', async ({ simulator }) => simulator.obey({ slewing: true })],
  ['set down at the arrival', 'teleport', async ({ simulator }) => simulator.obey({ teleport: true })],
  [
    'set down there in a pause',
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
    'set down there while the game was away',
    'teleport',
    async (flight) => {
      flight.simulator.obey({ teleport: true });
      await flight.restart(minutes(2));
    },
  ],
  [
    'flown on without the game for too long',
    'teleport',
    async (flight) => {
      // So slowly that it is still in the air.
      flight.simulator.obey({ simRate: 1 });
      await wait(10_000);
      await flight.restart(minutes(11));
      expect(isCruising(flight)).toBe(true);
    },
  ],
])('a flight that was %s never counts, not even after a restart', async (_, warning, cheat) => {
  const flight = await begin(toJeju);
  await flight.flyUntil(() => isCruising(flight));
  await cheat(flight);
  await flight.flyUntil(() => flight.screen.cheatWarning !== null);
  expect(flight.screen.cheatWarning).toBe(warning);
  flight.simulator.obey({ slewing: false });
  await flight.restart(1000);
  // What can't be completed any more says so again.
  expect(flight.screen.cheatWarning !== null).toBe(flight.mission.aiProgressGate.blockedByInvalidResume);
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
    'in a pause',
    async (change, { simulator }) => {
      simulator.obey({ paused: true });
      change();
      await wait(5000);
      simulator.obey({ paused: false });
    },
  ],
  [
    'while the game was away',
    async (change, flight) => {
      change();
      await flight.restart(3000);
    },
  ],
])('a landing counts no longer when the aircraft is changed %s', async (_, change) => {
  const counts = async (aircraft: string) => {
    const flight = await begin(toJeju);
    await flight.flyUntil(() => hasArrived(flight));
    const parked = prepareFlight(reference, { ...toJeju, from: toJeju.to, to: toJeju.from, aircraft, parkedSec: 9000 });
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
    'the simulator was away',
    async ({ simulator }) => {
      simulator.obey({ connected: false });
      await wait(10_000);
      simulator.obey({ connected: true });
    },
  ],
])('a landing counts only once the aircraft is recognised again after %s', async (_, leave) => {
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

test('the music of a landing ends as soon as the player reports the flight', async () => {
  const flight = await begin(toJeju);
  const tell = vi.spyOn(window, 'dispatchEvent');
  const heard = () => tell.mock.calls.map(([{ type }]) => type).filter((type) => type.startsWith('wl:landing-music'));
  await flight.flyUntil(() => hasArrived(flight));
  expect(heard()).toEqual(['wl:landing-music-start']);
  const { useFlightScreen } = await import('../flight/flightScreen.ts');
  useFlightScreen.setState({ isCompleting: true });
  expect(heard()).toEqual(['wl:landing-music-start', 'wl:landing-music-end']);
});

test('the record of a jump after a restart names the time since the sample before it', async () => {
  const flight = await begin(toJeju);
  await flight.flyUntil(() => isCruising(flight));
  const records: FlightDiagnosticRecord[] = [];
  const { getByIcao } = flight.bridge;
  Object.assign(flight.bridge, {
    recordFlight: (record: FlightDiagnosticRecord) => records.push(record),
    // The samples wait until the arrival is known.
    getByIcao: (icao: never) => new Promise((resolve) => setTimeout(() => resolve(getByIcao?.(icao)), 5000)),
  });
  await flight.restart(minutes(1));
  await wait(2500);
  flight.simulator.obey({ teleport: true });
  await flight.flyUntil(() => flight.screen.cheatWarning !== null);
  const failure = records.find(({ reason }) => reason === 'TELEPORT');
  expect(failure?.context?.elapsed_sample_ms).toBeLessThan(3000);
});

test('a landing elsewhere does not become one at the arrival in a pause', async () => {
  const flight = await begin(toJeju, { arrival: 'RKNY' });
  await flight.flyUntil(() => flight.mission.landingDetection.touchdownValid === true);
  flight.simulator.load(prepareFlight(reference, { ...toJeju, from: 'RKNY', parkedSec: 9000 }));
  await pause(flight, 5000);
  await wait(minutes(1));
  await flight.restart(1000);
  await wait(minutes(2));
  expect(flight.mission.phase).toBe('APPROACHING_ARRIVAL');
  expect(flight.screen.arrivalLandingEligible).toBe(false);
});

test.each<[string, Parameters<typeof createTestFlight>[0], (flight: Flight) => void, object]>([
  ['the simulator reports a crash', toJeju, ({ simulator }) => simulator.obey({ crash: 'CRASHED' }), { cause: 'SIMULATOR' }],
  ['the simulator stays away', toJeju, ({ simulator }) => simulator.obey({ connected: false }), { cause: 'SIM_DISCONNECT' }],
  ['it falls onto the runway', { ...toJeju, landing: 'Crash' }, () => undefined, { cause: 'TOUCHDOWN' }],
  ['it hits the runway', { ...toJeju, landing: { fpm: 600, gForce: 6 } }, () => undefined, { cause: 'IMPACT' }],
])('a mission ends when %s', async (_, request, disturb, evidence) => {
  const flight = await begin(request);
  await flight.flyUntil(() => isCruising(flight));
  disturb(flight);
  await flight.flyUntil(() => flight.failures.length > 0);
  expect(flight.failures).toMatchObject([{ evidence, mission: { id: 'm' } }]);
  expect(flight.mission.activeMission).toBeNull();
  expect(flight.prepared).not.toHaveBeenCalled();
});

/** The server doesn't take the report. Gives what it would say. */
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
  ['as soon as save and server are in line', async ({ setPhase }) => setPhase('READY')],
  ['after a while', async () => wait(30_000)],
  ['after a restart', (flight) => flight.restart(1000)],
])('a crash that could not be reported is reported %s, and ends the mission once', async (when, pass) => {
  const flight = await begin(toJeju);
  if (when.startsWith('as soon')) flight.setPhase('SYNC_ERROR');
  const missionCrash = await crash(flight, 'ACCOUNT_ID_UNCONFIRMED', true);
  // Whoever flies on meanwhile is no cheat.
  flight.simulator.load(prepareFlight(reference, toJeju));
  await wait(minutes(10));
  expect(flight.screen).toMatchObject({ openWish: { kind: 'crash' }, cheatWarning: null });
  if (missionCrash) flight.bridge.missionCrash = missionCrash;
  await pass(flight);
  await wait(100);
  expect(flight.failures).toMatchObject([{ reputationDelta: -7, mission: { id: 'm' } }]);
  expect(flight.mission.activeMission).toBeNull();
});

test('a crash that comes after the price takes nothing', async () => {
  const flight = await begin(toJeju);
  await flight.flyUntil(() => isCruising(flight));
  flight.bridge.saveActiveMission = async () => ({ readySettlement: partly<ServerSettlement>({ net_earned: 1 }) });
  flight.simulator.obey({ crash: 'CRASHED' });
  await wait(5000);
  expect(flight.mission).toMatchObject({ landingDetection: { crashDetected: false }, settlementPrep: { ready: true } });
});

test('a crash that the server refuses to hear of lets the player give the mission up, also after a restart', async () => {
  const flight = await begin(toJeju);
  await crash(flight, 'OFFER_NOT_FOUND', false);
  await flight.restart(1000);
  await wait(100);
  expect(flight.screen.notice).toMatchObject({ code: 'OFFER_NOT_FOUND', lines: ['mas_mission_fail_crash', 'mas_refused'] });
  const { handleAbandon } = await import('../settlement/abandon.ts');
  await handleAbandon(() => undefined);
  expect(flight.mission.activeMission).toBeNull();
});

test.each([
  ['', false],
  [' after a pause', true],
])('who has landed out of sight%s is no cheat, but has to land again, also after a restart', async (_, paused) => {
  const flight = await begin(toJeju);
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
  // A restart forgets the pause, which by itself must not make him fly again either.
  if (!paused) await flight.restart(5000);
  await wait(minutes(2));
  expect(flight.screen).toMatchObject({ cheatWarning: null, arrivalLandingEligible: false });
  expect(flight.step).toBe('mas_next_land');
  simulator.load(prepareFlight(reference, { ...toJeju, from: toJeju.to }));
  await flight.flyUntil(() => hasArrived(flight));
});

test('a check ride ends with the first pull of more than 2.5 g', async () => {
  const flight = await begin({ ...toJeju, landing: { fpm: 200, gForce: 2.8 } }, { isCheckRide: true });
  await flight.flyUntil(() => flight.failures.length > 0);
  expect(flight.failures).toMatchObject([{ evidence: { cause: 'CHECK_RIDE_G_FORCE' } }]);
  expect(flight.mission.activeMission).toBeNull();
});

test('who parks at the departure and comes back the next day still has his mission', async () => {
  const flight = await begin(toJeju);
  await flight.flyUntil(() => flight.mission.phase === 'AT_DEPARTURE');
  flight.simulator.obey({ end: true });
  await flight.restart(minutes(900));
  await wait(minutes(5));
  flight.simulator.load(prepareFlight(reference, toJeju));
  await flight.flyUntil(() => flight.mission.phase !== 'AT_DEPARTURE' || flight.failures.length > 0);
  expect(flight.failures).toEqual([]);
});

test('a round trip comes back, also over a leg that is shorter than an approach', async () => {
  const there = { from: 'RKPU', to: 'RKPK', aircraft: 'SP002', simRate: 16 };
  const flight = await begin(there, { isRoundTrip: true });
  await flight.flyUntil(() => flight.mission.phase === 'INTER_STOP');
  expect(flight.prepared).not.toHaveBeenCalled();
  flight.simulator.load(prepareFlight(reference, { ...there, from: there.to, to: there.from }));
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
  ['first miles the game has missed counts', null, climbsHome, () => undefined],
  ['beginning the game has missed counts', null, ({ screen }) => screen.leg1Done, () => undefined],
  [
    'first miles the game has missed never counts when it was set down at home meanwhile',
    'teleport',
    climbsHome,
    ({ simulator }) => simulator.obey({ teleport: true }),
  ],
])('a way back whose %s', async (_, warning, when, cheat) => {
  const flight = await begin(toJeju, { isRoundTrip: true });
  await flight.flyUntil(() => flight.mission.phase === 'INTER_STOP');
  flight.simulator.load(prepareFlight(reference, { ...toJeju, from: toJeju.to, to: toJeju.from }));
  await flight.flyUntil(() => when(flight));
  cheat(flight);
  await flight.restart(10_000);
  await flight.flyUntil(() => hasArrived(flight) || flight.screen.cheatWarning !== null);
  expect(flight.screen.cheatWarning).toBe(warning);
});

test('a way back that the simulator skips while nobody sees it never counts', async () => {
  const flight = await begin(toJeju, { isRoundTrip: true });
  await flight.flyUntil(() => flight.mission.phase === 'INTER_STOP');
  flight.simulator.obey({ simRate: 1 });
  await wait(5000);
  flight.simulator.obey({ connected: false });
  await wait(minutes(8));
  flight.simulator.load(prepareFlight(reference, { ...toJeju, from: toJeju.to, to: toJeju.from, simRate: 1 }));
  flight.simulator.obey({ teleport: true, connected: true });
  await flight.flyUntil(() => flight.mission.activeMission?.leg === 2 && (hasArrived(flight) || flight.screen.hasFailed));
  expect(flight.screen.cheatWarning).toBe('teleport');
  expect(flight.prepared).not.toHaveBeenCalled();
});

test('a beginner whose hard landing was forgiven isn’t paid for a way back that he hasn’t flown', async () => {
  const flight = await begin({ ...toJeju, landing: 'Crash' }, { isRoundTrip: true }, 5);
  await flight.flyUntil(() => flight.mission.phase === 'INTER_STOP');
  flight.simulator.load(prepareFlight(reference, { ...toJeju, from: toJeju.to, to: toJeju.from }));
  await flight.flyUntil(() => climbsHome(flight));
  flight.simulator.obey({ teleport: true });
  await flight.restart(10_000);
  await flight.flyUntil(() => flight.mission.activeMission?.leg === 2 && flight.mission.phase === 'AT_DEPARTURE');
  expect(flight.prepared).not.toHaveBeenCalled();
  expect(flight.screen.cheatWarning).toBeNull();
});

test('who turns back to the departure may leave again', async () => {
  const flight = await begin({ ...toJeju, to: toJeju.from }, { arrival: toJeju.to });
  await flight.flyUntil(() => flight.mission.phase === 'IN_FLIGHT');
  await flight.flyUntil(() => flight.mission.phase === 'AT_DEPARTURE');
  const { firstTakeoffAt } = flight.mission.flightValidation;
  flight.simulator.load(prepareFlight(reference, toJeju));
  await flight.flyUntil(() => hasArrived(flight));
  expect(flight.mission.flightValidation.firstTakeoffAt).toBe(firstTakeoffAt);
  expect(flight.screen.cheatWarning).toBeNull();
});

test('a flight whose pay is prepared can be reported, also after a restart, but not from the air', async () => {
  const flight = await begin(toJeju);
  await flight.flyUntil(() => hasArrived(flight));
  flight.mission.markSettlementPrepRequested();
  flight.mission.markSettlementPrepReady(partly<ServerSettlement>({ net_earned: 1 }), false);
  await wait(2000);
  expect(flight.mission.canComplete).toBe(true);
  await flight.restart(minutes(2));
  await flight.flyUntil(() => flight.mission.canComplete);
  flight.simulator.load(prepareFlight(reference, { ...toJeju, from: toJeju.to, to: toJeju.from }));
  await flight.flyUntil(() => !flight.mission.canComplete);
  expect(flight.simulator.report().flight?.onGround).toBe(false);
  flight.simulator.load(prepareFlight(reference, { ...toJeju, from: toJeju.to, to: toJeju.to }));
  await flight.flyUntil(() => flight.mission.canComplete);
});

test('who has arrived while the server is away may leave the aircraft, and is paid when it is back', async () => {
  const flight = await begin(toJeju);
  await flight.flyUntil(() => hasArrived(flight));
  flight.mission.markSettlementPrepRequested();
  flight.simulator.obey({ slewing: true });
  await wait(5000);
  flight.simulator.load(prepareFlight(reference, { ...toJeju, from: 'RKSI', parkedSec: 9000 }));
  flight.simulator.obey({ crash: 'CRASHED' });
  await wait(minutes(20));
  await flight.restart(minutes(20));
  await wait(minutes(1));
  expect(flight.screen.cheatWarning).toBeNull();
  flight.mission.markSettlementPrepReady(partly<ServerSettlement>({ net_earned: 1 }), false);
  flight.simulator.load(prepareFlight(reference, { ...toJeju, from: toJeju.to }));
  await flight.flyUntil(() => flight.mission.canComplete);
});

const contract = { isCompetitive: true, competitiveContractId: 'c', competitiveStartedAt: '2026-01-01T00:00:00Z' };

test.each<[string, object, (flight: Flight) => boolean]>([
  ['stands at the arrival', {}, hasArrived],
  ['stands there with a contract', contract, hasArrived],
  ['rolls out there', {}, isAskedForPrice],
])('a flight that %s keeps its pay, however long the game is closed and wherever the aircraft goes', async (_, kind, when) => {
  const flight = await begin(toJeju, kind);
  await flight.flyUntil(() => when(flight));
  flight.mission.markSettlementPrepRequested();
  await flight.restart(minutes(11));
  await wait(minutes(1));
  flight.simulator.load(prepareFlight(reference, { ...toJeju, from: 'RKSI', parkedSec: 9000 }));
  await wait(minutes(20));
  expect(flight.screen).toMatchObject({ cheatWarning: null, disconnectSinceMs: null });
  expect(flight.failures).toEqual([]);
  flight.simulator.load(prepareFlight(reference, { ...toJeju, from: toJeju.to, parkedSec: 9000 }));
  await wait(5000);
  flight.mission.markSettlementPrepReady(partly<ServerSettlement>({ net_earned: 1 }), false);
  await wait(5000);
  expect(flight.mission.canComplete).toBe(true);
});

test('a contract goes on, however long the simulator is away, but its player is warned', async () => {
  const flight = await begin(toJeju, contract);
  await flight.flyUntil(() => isCruising(flight));
  flight.simulator.obey({ connected: false });
  await wait(minutes(20));
  expect([flight.failures, flight.mission.phase]).toEqual([[], 'IN_FLIGHT']);
  expect(flight.screen.disconnectSinceMs).not.toBeNull();
});

test.each([
  ['has crashed may fly it anew', { crash: 'CRASHED' }, { phase: 'AT_DEPARTURE', cheatWarning: null }],
  ['whose simulator has crashed may, too', { connected: false }, { phase: 'AT_DEPARTURE', cheatWarning: null }],
  ['has not is a cheat', {}, { phase: 'IDLE', cheatWarning: 'teleport' }],
] as const)('a beginner who loads his flight from its beginning and %s', async (_, order, outcome) => {
  const flight = await begin(toJeju, {}, 5);
  await flight.flyUntil(() => isCruising(flight));
  flight.simulator.obey(order);
  await wait(5000);
  flight.simulator.load(prepareFlight(reference, toJeju));
  flight.simulator.obey({ connected: true });
  await wait(5000);
  expect({ phase: flight.mission.phase, cheatWarning: flight.screen.cheatWarning }).toEqual(outcome);
  if (outcome.cheatWarning) return;
  await flight.flyUntil(() => hasArrived(flight));
  expect(flight.prepared).toHaveBeenCalled();
});

test('who takes off unseen reads that it does not count, and where to begin again', async () => {
  const flight = await begin({ ...toJeju, parkedSec: 60 });
  await flight.flyUntil(() => flight.mission.phase === 'AT_DEPARTURE');
  flight.simulator.obey({ connected: false });
  await wait(minutes(4));
  expect(flight.step).toBeNull();
  flight.simulator.obey({ connected: true });
  await flight.flyUntil(() => flight.step === 'mas_next_depart');
  expect(flight.mission.phase).toBe('AT_DEPARTURE');
  flight.simulator.load(prepareFlight(reference, toJeju));
  await wait(5000);
  expect(flight.step).toBeNull();
  await flight.flyUntil(() => hasArrived(flight));
});

test('who flies too much of a short way out of sight is no cheat: he reads how much is missing, and is paid once he has flown it', async () => {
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
    flight.simulator.load(prepareFlight(reference, { ...way, from: way.to }));
    await wait(minutes(20));
  }
  expect(flight.prepared).toHaveBeenCalled();
});

test('a beginner who closes the game as he crashes, and finds himself at his destination, may fly it anew', async () => {
  const flight = await begin(toJeju, {}, 5);
  await flight.flyUntil(() => (flight.simulator.report().flight?.agl ?? 0) > 2000);
  await flight.flyUntil(() => (flight.simulator.report().flight?.agl ?? 0) < 1500);
  flight.simulator.obey({ crash: 'CRASHED' });
  await flight.restart(minutes(5));
  flight.simulator.load(prepareFlight(reference, { ...toJeju, from: toJeju.to, parkedSec: 9000 }));
  await wait(5000);
  expect([flight.mission.phase, flight.screen.cheatWarning]).toEqual(['AT_DEPARTURE', null]);
});

test('a beginner who crashes on his way back, and loads the flight from its beginning, flies the way back anew', async () => {
  const flight = await begin(toJeju, { isRoundTrip: true, leg: 2 }, 5);
  await flight.flyUntil(() => isCruising(flight));
  flight.simulator.obey({ crash: 'CRASHED' });
  await wait(5000);
  flight.simulator.load(prepareFlight(reference, { ...toJeju, from: 'RKPC', to: 'RKPU', parkedSec: 9000 }));
  await wait(60_000);
  expect([flight.mission.phase, flight.screen.cheatWarning]).toEqual(['AT_DEPARTURE', null]);
  expect(flight.prepared).not.toHaveBeenCalled();
  flight.simulator.load(prepareFlight(reference, toJeju));
  await flight.flyUntil(() => hasArrived(flight));
  expect(flight.prepared).toHaveBeenCalled();
});
