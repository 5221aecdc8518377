/**
 * Closes the simulator or the game during random flights. This must neither count as cheating, nor let the player skip a part of
 * the way.
 */
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import { distanceNm } from '../../rules/flight/greatCircle.ts';
import type { Position } from '../../rules/records/columnTypes.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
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

/** For a long run: `ROUNDS=500 SEED=3 npx vitest run --project page renderer/mission/interruptedFlights --testTimeout=0`. */
const rounds = Number(process.env.ROUNDS ?? 10);

type Flight = Awaited<ReturnType<typeof createTestFlight>>;

const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const upTo = (most: number): number => Math.random() * most;
const oneOf = <Value>(values: readonly Value[]): Value => values[Math.floor(upTo(values.length))] as Value;

const kinds: Readonly<Record<string, Partial<ActiveMission>>> = {
  'ordinary flight': {},
  contract: { isCompetitive: true, competitiveContractId: 'c', competitiveStartedAt: '2026-01-01T00:00:00Z' },
  'check ride': { isCheckRide: true },
  'round trip': { isRoundTrip: true },
  'round trip on its way back': { isRoundTrip: true },
};
const phases = ['parked', 'taxi', 'take-off', 'climb', 'cruise', 'descent', 'approach', 'landed', 'taxi in', 'arrived'];
/** A crash of the aircraft ends the mission, except for beginners. */
const crash = "a beginner's aircraft";
const losses = ['nothing', 'the simulator', 'the game', 'the simulator and the game', crash];
/** What the aircraft does when the game sees it again after the interruption. */
const returns = [
  'flies on',
  'begins again',
  'is where it was before',
  'stands at the destination',
  'stands on the way',
  'is on final',
  'was moved by hand',
];

const settlement = castPartialObject<ServerSettlement>({ net_earned: 100 });
const server = {
  missionPrepareComplete: async () => ({ ok: true, data: { settlement } }),
  missionPrepareStatus: async () => ({ state: 'READY', settlement, code: null }),
  matchAtcType: async () => ({ matched: true, aircraft_id: 'SP002', category: 'Single Piston', score: 1 }),
};

const placeOf = (icao: string): Position =>
  referenceQueriesForTests.airports.getByIcao(icao) ?? { lat: Number.NaN, lon: Number.NaN };

/** Returns the airports of the current leg. Between the legs of a round trip, these are already the airports of the way back. */
const legOf = ({ mission: { activeMission, phase } }: Flight) => {
  const { departure: from = '', arrival: to = '' } = activeMission ?? {};
  return phase === 'INTER_STOP' ? { from: to, to: from } : { from, to };
};

/** Measures, independently of the game, how far the aircraft has flown since it last stood at the departure airport. */
const createWitness = (flight: Flight, fastestKts: number) => {
  const see = () => {
    const { latitude: lat = 0, longitude: lon = 0, groundSpeed = 0 } = flight.simulator.report().flight ?? {};
    return { lat, lon, groundSpeed, at: Date.now(), leg: legOf(flight) };
  };
  const hasLanded = () => flight.mission.phase === 'INTER_STOP' || flight.mission.settlementPrep.requested;
  let last = see();
  let nearestNm = Number.POSITIVE_INFINITY;
  let flownNm = 0;
  let hadLanded = false;
  /** For each leg that the game accepted: the required distance minus the flown distance, in nautical miles. */
  const missingNm: number[] = [];
  return {
    missingNm,
    /** Adds the distance flown since the last call. To be called whenever the game sees the flight. */
    look: () => {
      const now = see();
      const sec = (now.at - last.at) / 1000;
      // Between two samples, the game accepts a movement of up to 20 NM. After more than 5 seconds without a sample, it accepts
      // 30 % more than the aircraft can have flown.
      const mostNm = sec <= 5 ? 20 : (fastestKts * sec * 1.3) / 3600 + 0.1;
      const movedNm = distanceNm(last, now);
      const { from, to } = last.leg;
      // A jump gains nothing if the aircraft can already have been as near to its destination, also during a gap, because the way
      // from there has to be flown again. The game allows the size of an airport more.
      nearestNm = Math.min(nearestNm, distanceNm(last, placeOf(to))) - (sec > 5 ? mostNm : 0);
      const isNearer = nearestNm - distanceNm(now, placeOf(to)) > 5;
      if (movedNm <= mostNm) flownNm += movedNm;
      else if (isNearer && flight.mission.phase !== 'INTER_STOP') flownNm = Number.NEGATIVE_INFINITY;

      if (hasLanded() && !hadLanded) missingNm.push(0.8 * distanceNm(placeOf(from), placeOf(to)) - 10 - flownNm);
      hadLanded = hasLanded();
      // What was flown before another take-off still counts, unless the flight has failed.
      const beginsAgain = flownNm < 0 && now.groundSpeed < 5 && distanceNm(placeOf(now.leg.from), now) < 5;
      if (beginsAgain || now.leg.from !== from) [flownNm, nearestNm] = [0, Number.POSITIVE_INFINITY];
      last = now;
    },
  };
};

/** Flies up to the given moment, interrupts the flight, and then does what the screen tells the player. */
const fly = async (kind: string, moment: string, lost: string, back: string) => {
  const way = { from: 'RKPU', to: oneOf(['RKPS', 'RKJY', 'RKPC']), aircraft: 'SP002', simRate: 1 + upTo(7) };
  const flight = await createTestFlight(way, kinds[kind], lost === crash ? 5 : 10, server as never);
  const { simulator } = flight;
  const witness = createWitness(flight, 125 * way.simRate);
  const phase = () => simulator.report().flight?.phase ?? '';
  const isAirborne = () => simulator.report().flight?.onGround === false;
  const isOver = () => flight.mission.canComplete || flight.screen.cheatWarning !== null || flight.failures.length > 0;
  const load = (from: string, to: string, parkedSec = 20) =>
    simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...way, from, to, parkedSec }));
  /** Earlier states of the flight, like those that a simulator saves automatically. */
  let autosaves: object[] = [];
  const flyOn = async (seconds: number, holds = () => false) => {
    for (let second = 0; second < seconds && !holds(); second += 1) {
      await wait(1000);
      witness.look();
      autosaves.push({ ...simulator.session?.state });
    }
  };
  const land = async () => {
    await flyOn(9000, () => phase() === 'arrived' || isOver());
    await flyOn(60, isOver);
  };

  if (kind.endsWith('way back')) {
    await land();
    load(way.to, way.from);
    autosaves = [];
  }
  await flyOn(9000, () => phases.indexOf(phase()) >= phases.indexOf(moment));
  await flyOn(upTo(moment === 'cruise' ? 1500 / way.simRate : 20));
  // In a hold, the aircraft also flies away from its destination.
  for (let second = upTo(moment === 'cruise' ? 200 : 0); second > 0; second -= 1) {
    const { alongNm = 0 } = simulator.session?.state ?? {};
    Object.assign(simulator.session?.state ?? {}, { alongNm: Math.max(5, alongNm - 0.07 * way.simRate) });
    await flyOn(1);
  }

  const hasLanded = flight.mission.settlementPrep.requested || flight.mission.canComplete;
  const wasAirborne = isAirborne();
  // Half of the interruptions are so short that the aircraft can't have got far.
  const awayMs = upTo(Math.random() < 0.5 ? 30_000 : 570_000);
  const { from, to } = legOf(flight);
  const change = (parkedSec?: number) => {
    // A player can fly both legs of a round trip as one flight in the simulator. When that flight begins again, the aircraft is
    // back at the first airport.
    if (back === 'begins again') load(lost === 'the simulator' ? oneOf([from, way.from]) : from, to, parkedSec);
    if (back === 'is where it was before') Object.assign(simulator.session?.state ?? {}, oneOf(autosaves));
    if (back === 'stands at the destination') load(to, to, 9000);
    if (back === 'stands on the way') load(way.to === 'RKPS' ? 'RKJY' : 'RKPS', to, parkedSec);
    if (back === 'is on final') load(from, to, parkedSec);
    simulator.obey({ slewing: back === 'was moved by hand', ...(back === 'is on final' && { teleport: true }) });
  };
  if (lost === crash) {
    simulator.obey({ crash: 'CRASHED' });
    await flyOn(5);
    Object.assign(simulator.session ?? {}, { crash: null });
  }
  if (lost.startsWith('the simulator')) simulator.obey({ connected: false });
  if (lost === 'the simulator') await wait(awayMs);
  if (lost === 'the game') change(awayMs / 1000 + 20);
  // The simulator also saves states that the game never sees.
  if (lost.endsWith('the game')) {
    setTimeout(() => autosaves.push({ ...simulator.session?.state }), upTo(awayMs));
    await flight.restart(awayMs);
  }
  if (lost !== 'the game') change();
  simulator.obey({ connected: true });
  // True when the game has missed the take-off or the landing. The player is warned that such a flight doesn't count.
  const hasMissedContact = lost.endsWith('the game') && wasAirborne !== isAirborne();
  await wait(5000);
  witness.look();
  // The player can load wrong states first. On a round trip, which only old saves still hold, this can cost the flight.
  if (back === 'is where it was before' && lost !== 'nothing' && !kind.startsWith('round trip')) {
    for (const loadNext of [oneOf([change, () => load(from, to)]), change]) {
      simulator.obey({ connected: false });
      await wait(10_000);
      loadNext();
      simulator.obey({ connected: true });
      await wait(5000);
      witness.look();
    }
  }
  simulator.obey({ slewing: false });

  const mustBeginElsewhere = !isAirborne() && flight.step === 'mas_next_park';
  if (phase() !== 'arrived' && !mustBeginElsewhere) await land();
  let tries = 0;
  for (; tries < 9 && !isOver(); tries += 1) {
    const leg = legOf(flight);
    const isThere = ['mas_next_land', 'mas_next_miles', 'mas_next_show'].includes(flight.step ?? '');
    load(isThere ? leg.to : leg.from, leg.to);
    await land();
  }
  const { canComplete } = flight.mission;
  const { cheatWarning } = flight.screen;
  flight.end();
  const goesOn = back === 'flies on' || (back === 'is where it was before' && lost !== 'nothing');
  const isFair = hasLanded || (goesOn && !hasMissedContact) || (back === 'begins again' && lost !== 'nothing');
  // Whoever finds a state from cruise again doesn't have to take off once more.
  const isLost =
    tries > 0 && moment === 'cruise' && isFair && back === 'is where it was before' && !kind.startsWith('round trip');
  return { isFair, isPaid: canComplete, cheatWarning, isLost, isGain: witness.missingNm.some((nm) => nm > 0) };
};

test('a player who closes the simulator or the game during a flight is still paid, but only after flying the whole distance', async () => {
  for (let round = 0; round < rounds; round += 1) {
    const lost = oneOf(losses);
    // A crash ends a check ride, even for a beginner.
    const kind = oneOf(Object.keys(kinds).filter((name) => lost !== crash || name !== 'check ride'));
    // Half of the interruptions happen in cruise, where the most distance can be lost or gained.
    const moment = Math.random() < 0.5 ? 'cruise' : oneOf(phases);
    const back = Math.random() < 0.5 ? oneOf(returns.slice(0, 3)) : oneOf(returns);
    const story = `${kind}, ${moment}: ${lost} is gone, then the aircraft ${back}`;
    const { isFair, isPaid, cheatWarning, isLost, isGain } = await fly(kind, moment, lost, back);
    expect.soft({ isPaid, cheatWarning, isLost, isGain }, story).toEqual({
      isLost: false,
      isPaid: isFair || cheatWarning === null,
      cheatWarning: isFair ? null : cheatWarning,
      isGain: false,
    });
  }
});
