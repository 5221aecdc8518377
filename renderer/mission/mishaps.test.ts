/** Flights of which the simulator or the game misses a part, at any moment: that makes nobody a cheat, and earns nobody a mile. */
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import type { Position } from '../../rules/records/columns.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import { prepareFlight } from '../../simulatedFlight/requests.ts';
import { createTestFlight, reference } from '../flight/testFlight.ts';
import { partly } from '../state/testPage.ts';

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2026, 0, 1) });
  // Each flight that fails says so.
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => void vi.useRealTimers());
afterAll(() => reference.close());

/** `ROUNDS=500 SEED=3 npx vitest run --project page renderer/mission/mishaps --testTimeout=0` for a long run. */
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
const losses = ['nothing', 'the simulator', 'the game', 'the simulator and the game'];
/** What the simulator shows afterwards. */
const returns = [
  'flies on',
  'begins again',
  'stands at the destination',
  'stands on the way',
  'is on final',
  'was moved by hand',
];

const settlement = partly<ServerSettlement>({ net_earned: 100 });
const server = {
  missionPrepareComplete: async () => ({ ok: true, data: { settlement } }),
  missionPrepareStatus: async () => ({ state: 'READY', settlement, code: null }),
  matchAtcType: async () => ({ matched: true, aircraft_id: 'SP002', category: 'Single Piston', score: 1 }),
};

const nmBetween = (from: Position, to: Position): number => haversineNm(from.lat, from.lon, to.lat, to.lon);
const placeOf = (icao: string): Position => reference.airports.getByIcao(icao) ?? { lat: Number.NaN, lon: Number.NaN };

/** Where the present leg begins and ends. The stop of a round trip belongs to the way back. */
const legOf = ({ mission: { activeMission, phase } }: Flight) => {
  const { departure: from = '', arrival: to = '' } = activeMission ?? {};
  return phase === 'INTER_STOP' ? { from: to, to: from } : { from, to };
};

/** Counts by itself how far the aircraft has flown since it last stood at the departure. */
const createWitness = (flight: Flight, fastestKts: number) => {
  const see = () => {
    const { latitude: lat = 0, longitude: lon = 0, groundSpeed = 0 } = flight.simulator.report().flight ?? {};
    return { lat, lon, groundSpeed, at: Date.now(), leg: legOf(flight) };
  };
  const hasLanded = () => flight.mission.phase === 'INTER_STOP' || flight.mission.settlementPrep.requested;
  let last = see();
  let flownNm = 0;
  let hadLanded = false;
  /** How many miles each leg that counted was too short. Below 0 when enough was flown. */
  const missingNm: number[] = [];
  return {
    missingNm,
    /** To be called whenever the game sees the flight. */
    look: () => {
      const now = see();
      const sec = (now.at - last.at) / 1000;
      // The game lets 20 NM pass between two samples, and after a gap 30 % more than the aircraft can have flown.
      const mostNm = sec <= 5 ? 20 : (fastestKts * sec * 1.3) / 3600 + 0.1;
      const movedNm = nmBetween(last, now);
      if (movedNm <= mostNm) flownNm += movedNm;
      else if (flight.mission.phase !== 'INTER_STOP') flownNm = Number.NEGATIVE_INFINITY;

      const { from, to } = last.leg;
      if (hasLanded() && !hadLanded) missingNm.push(0.8 * nmBetween(placeOf(from), placeOf(to)) - 10 - flownNm);
      hadLanded = hasLanded();
      if (now.groundSpeed < 5 && nmBetween(placeOf(now.leg.from), now) < 5) flownNm = 0;
      last = now;
    },
  };
};

/** Flies the part that the story tells, and then does whatever the player reads. */
const fly = async (kind: string, moment: string, lost: string, back: string) => {
  const way = { from: 'RKPU', to: oneOf(['RKPS', 'RKJY', 'RKPC']), aircraft: 'SP002', simRate: 1 + upTo(7) };
  const flight = await createTestFlight(way, kinds[kind], 10, server as never);
  const { simulator } = flight;
  const witness = createWitness(flight, 125 * way.simRate);
  const phase = () => simulator.report().flight?.phase ?? '';
  const isAirborne = () => simulator.report().flight?.onGround === false;
  const isOver = () => flight.mission.canComplete || flight.screen.cheatWarning !== null || flight.failures.length > 0;
  const load = (from: string, to: string, parkedSec = 20) =>
    simulator.load(prepareFlight(reference, { ...way, from, to, parkedSec }));
  const flyOn = async (seconds: number, holds = () => false) => {
    for (let second = 0; second < seconds && !holds(); second += 1) {
      await wait(1000);
      witness.look();
    }
  };
  const land = async () => {
    await flyOn(9000, () => phase() === 'arrived' || isOver());
    await flyOn(60, isOver);
  };

  if (kind.endsWith('way back')) {
    await land();
    load(way.to, way.from);
  }
  await flyOn(9000, () => phases.indexOf(phase()) >= phases.indexOf(moment));
  await flyOn(upTo(moment === 'cruise' ? 1500 / way.simRate : 20));

  const hasLanded = flight.mission.settlementPrep.requested || flight.mission.canComplete;
  const wasAirborne = isAirborne();
  // After a short time, the aircraft can't be anywhere else.
  const awayMs = upTo(Math.random() < 0.5 ? 30_000 : 570_000);
  const { from, to } = legOf(flight);
  const change = (parkedSec?: number) => {
    // Both ways of a round trip can be one flight in the simulator.
    if (back === 'begins again') load(lost === 'the simulator' ? oneOf([from, way.from]) : from, to, parkedSec);
    if (back === 'stands at the destination') load(to, to, 9000);
    if (back === 'stands on the way') load(way.to === 'RKPS' ? 'RKJY' : 'RKPS', to, parkedSec);
    if (back === 'is on final') load(from, to, parkedSec);
    simulator.obey({ slewing: back === 'was moved by hand', ...(back === 'is on final' && { teleport: true }) });
  };
  if (lost.startsWith('the simulator')) simulator.obey({ connected: false });
  if (lost === 'the simulator') await wait(awayMs);
  if (lost === 'the game') change(awayMs / 1000 + 20);
  if (lost.endsWith('the game')) await flight.restart(awayMs);
  if (lost !== 'the game') change();
  simulator.obey({ connected: true });
  // The game hasn't seen the take-off or the landing. The player has been warned that the flight doesn't count then.
  const hasMissedContact = lost.endsWith('the game') && wasAirborne !== isAirborne();
  await wait(5000);
  witness.look();
  simulator.obey({ slewing: false });

  const mustBeginElsewhere = !isAirborne() && flight.step === 'mas_next_park';
  if (phase() !== 'arrived' && !mustBeginElsewhere) await land();
  for (let tries = 0; tries < 9 && !isOver(); tries += 1) {
    const leg = legOf(flight);
    const isThere = ['mas_next_land', 'mas_next_miles', 'mas_next_show'].includes(flight.step ?? '');
    load(isThere ? leg.to : leg.from, leg.to);
    await land();
  }
  const { canComplete } = flight.mission;
  const { cheatWarning } = flight.screen;
  flight.end();
  const isFair = hasLanded || (back === 'flies on' && !hasMissedContact) || (back === 'begins again' && lost !== 'nothing');
  return { isFair, isPaid: canComplete, cheatWarning, isGain: witness.missingNm.some((nm) => nm > 0) };
};

test('whoever loses the simulator or the game is no cheat, and is paid once all miles are flown', async () => {
  for (let round = 0; round < rounds; round += 1) {
    const [kind, lost] = [oneOf(Object.keys(kinds)), oneOf(losses)];
    // Most can be lost, or gained, far from both airports.
    const moment = Math.random() < 0.5 ? 'cruise' : oneOf(phases);
    const back = Math.random() < 0.5 ? oneOf(['flies on', 'begins again']) : oneOf(returns);
    const story = `${kind}, ${moment}: ${lost} is gone, then the aircraft ${back}`;
    const { isFair, isPaid, cheatWarning, isGain } = await fly(kind, moment, lost, back);
    expect.soft({ isPaid, cheatWarning, isGain }, story).toEqual({
      isPaid: isFair || cheatWarning === null,
      cheatWarning: isFair ? null : cheatWarning,
      isGain: false,
    });
  }
});
