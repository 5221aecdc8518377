/**
 * Flies random missions on which something goes wrong, and checks that the player is always told when the flight won't be paid.
 */
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import { distanceNm } from '../../rules/flight/greatCircle.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { createSimulatedFlight } from '../../simulatedFlight/requestsForSimulatedFlight.ts';
import { createTestFlight, referenceQueriesForTests } from '../flight/testFlight.ts';

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2026, 0, 1) });
  // Each failed flight writes a warning, which would fill the output.
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => void vi.useRealTimers());
afterAll(() => referenceQueriesForTests.close());

/** For a long run: `ROUNDS=500 SEED=3 npx vitest run --project page renderer/mission/unpaidFlights --testTimeout=0`. */
const rounds = Number(process.env.ROUNDS ?? 10);

type Flight = Awaited<ReturnType<typeof createTestFlight>>;

const minutes = (count: number): number => count * 60_000;
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const upTo = (most: number): number => Math.random() * most;

const claimed: Partial<ActiveMission> = {
  isCompetitive: true,
  competitiveContractId: 'c',
  competitiveClaimRequestId: 'r',
  competitiveClaimedAircraftInstanceId: 'plane',
  competitiveDepartureDeadlineAt: '2026-01-01T00:30:00Z',
  competitiveStartedAt: null,
};
const claim = { contract: { contract_id: 'c' }, claim_request_id: 'r', token: 't', started_at: '2026-01-01T00:00:00Z' };

const kinds: Readonly<Record<string, Partial<ActiveMission>>> = {
  'ordinary flight': {},
  contract: claimed,
  'check ride': { isCheckRide: true },
  'way back': { isRoundTrip: true, leg: 2 },
};
/** Airports to which the server could offer a flight in the test's aircraft. */
const destinations = { Sacheon: 'RKPS', Yeosu: 'RKJY', Jeju: 'RKPC' };

/** What can already be wrong when the flight begins. */
const beginnings: Readonly<Record<string, (flight: Flight) => unknown>> = {
  'all is well': () => undefined,
  'it is accepted late': (flight) => {
    const { active_mission_json, active_mission_progress_json } = flight.accepted;
    const beginning = flight.restart(upTo(minutes(15)));
    Object.assign(flight.saved, { active_mission_json, active_mission_progress_json, active_mission_phase: 'IDLE' });
    return beginning;
  },
  'the player is elsewhere': (flight) => {
    flight.saved.current_airport_icao = 'RKSI';
    return flight.restart();
  },
  'its aircraft is elsewhere': (flight) => {
    flight.aircraft.parked_icao = 'RKSI';
    return flight.restart();
  },
  'its aircraft is in maintenance': (flight) => {
    flight.aircraft.status = '정비중';
    return flight.restart();
  },
  'the server is away': (flight) => flight.setPhase('SYNC_ERROR'),
};

const lose = async ({ simulator }: Flight, ms: number) => {
  simulator.obey({ connected: false });
  await wait(ms);
  simulator.obey({ connected: true });
};

const events: Readonly<Record<string, (flight: Flight) => unknown>> = {
  'nothing happens': () => undefined,
  'the simulator is out of sight': (flight) => lose(flight, upTo(minutes(12))),
  'the game is closed': (flight) => flight.restart(upTo(minutes(9))),
  'it is paused': async ({ simulator }) => {
    simulator.obey({ paused: true });
    await wait(upTo(minutes(20)));
    simulator.obey({ paused: false });
  },
  'it is paused, and goes on out of sight': async (flight) => {
    flight.simulator.obey({ paused: true });
    await wait(5000);
    flight.simulator.obey({ connected: false, paused: false });
    await wait(upTo(minutes(9)));
    flight.simulator.obey({ connected: true });
  },
};

const oneOf = <Value>(record: Readonly<Record<string, Value>>): readonly [string, Value] => {
  const entries = Object.entries(record);
  return entries[Math.floor(upTo(entries.length))] as [string, Value];
};

const counts = ({ screen, mission }: Flight) => screen.arrivalLandingEligible && mission.landingDetection.touchdownValid === true;
/** Whether the screen tells the player that something is wrong with the flight. */
const isTold = ({ hasObstacle, screen, failures }: Flight) =>
  hasObstacle || screen.disconnectSinceMs !== null || screen.cheatWarning !== null || failures.length > 0;

/**
 * Flies until the aircraft has arrived. Returns the seconds in which the player was told that something is wrong (`toldSec`), in
 * which the hint named an obstacle to the pay (`obstacleSec`), and in which the aircraft was in the air after `happen`
 * (`leftSec`).
 */
const land = async (flight: Flight, happen: () => unknown = () => undefined, happensAtSec = 0) => {
  let toldSec = 0;
  let obstacleSec = 0;
  let leftSec = 0;
  for (let second = 0; flight.simulator.report().flight?.phase !== 'arrived'; second += 1) {
    if (second === happensAtSec) {
      await happen();
      leftSec = 0;
    }
    leftSec += flight.simulator.report().flight?.onGround ? 0 : 1;
    toldSec += isTold(flight) ? 1 : 0;
    obstacleSec += flight.hasObstacle ? 1 : 0;
    await wait(1000);
  }
  await wait(minutes(1));
  return { toldSec, obstacleSec, leftSec };
};

/** What the player does outside the simulator to remove an obstacle, by the key of the text that names the obstacle. */
const amends: Readonly<Record<string, (flight: Flight, from: string) => unknown>> = {
  mas_next_travel: ({ saved }, from) => Object.assign(saved, { current_airport_icao: from }),
  mas_next_fetch: ({ aircraft }, from) => Object.assign(aircraft, { parked_icao: from }),
  mas_next_workshop: ({ aircraft }) => Object.assign(aircraft, { status: '대기중' }),
};
const flownFromArrival = ['mas_next_land', 'mas_next_aircraft', 'mas_next_misfit', 'mas_next_miles'];

test('a player whose flight won’t count is warned before the landing, and can still be paid by following the screen’s instructions', async () => {
  for (let round = 0; round < rounds; round += 1) {
    const [kind, accepted] = oneOf(kinds);
    const [place, to] = oneOf(destinations);
    const [beginning, begin] = oneOf(beginnings);
    const [event, happen] = oneOf(events);
    let hasBegun = false;
    let isRight = Math.random() < 0.8;
    const way = { from: 'RKPU', to, landing: 'Good', simRate: 1 + upTo(3), parkedSec: 60 } as const;
    const story = `${kind} to ${place} at rate ${way.simRate.toFixed(1)}${isRight ? '' : ' in the wrong aircraft'}: ${beginning}, ${event}`;
    const flown = () => (isRight ? 'SP002' : 'AL008');
    const flight = await createTestFlight({ ...way, aircraft: flown() }, accepted, 10, {
      matchAtcType: async () => ({ matched: true, aircraft_id: flown(), category: isRight ? 'Single Piston' : 'Airliner' }),
      competitiveContractStart: async () => (hasBegun ? { ok: true, data: claim } : { ok: false, retryable: true }),
      competitiveActiveClaim: async () => ({ ok: false }),
    } as never);
    try {
      await begin(flight);
      hasBegun = true;
      // Half of the events happen around the take-off, where most can go wrong.
      const happensAtSec = Math.floor(upTo(Math.random() < 0.5 ? 200 : 2400 / way.simRate));
      const { toldSec, obstacleSec, leftSec } = await land(flight, () => happen(flight), happensAtSec);
      const isPaid = counts(flight);
      // During some events, the game doesn't see the flight, and can't warn the player. So `leftSec` counts only the time after
      // the event.
      const isInTime = isPaid || toldSec >= Math.min(10, leftSec - 10);
      // If the game has missed the take-off, the player is told that less than a mile is missing, which the approach may add.
      const { takeoffPosition: seenAt } = flight.mission.flightValidation;
      const hasSeenTakeoff = seenAt && flight.screen.departure && distanceNm(seenAt, flight.screen.departure) < 3;
      const isFair = isPaid && hasSeenTakeoff && !accepted.isCompetitive && !event.includes('out of sight');
      const outcome = { isPaid, isTold: isTold(flight), isInTime, obstacleSec };
      expect.soft(outcome, story).toEqual({ isPaid, isTold: !isPaid, isInTime: true, obstacleSec: isFair ? 0 : obstacleSec });
      const isLost = flight.failures.length > 0 || flight.screen.hasFailed;
      const steps: (string | null)[] = [];
      while (!isLost && !counts(flight) && steps.length < 9) {
        const { step } = flight;
        steps.push(step);
        const amend = amends[step ?? ''];
        if (amend) {
          amend(flight, way.from);
          await flight.restart();
        }
        isRight = true;
        flight.setPhase('READY');
        const from = flownFromArrival.includes(step ?? '') ? to : way.from;
        flight.simulator.load(createSimulatedFlight(referenceQueriesForTests, { ...way, from, aircraft: flown() }));
        await land(flight);
      }
      expect.soft({ steps, counts: counts(flight) }, story).toEqual({ steps, counts: !isLost });
    } catch (error) {
      expect.soft(`${story}: ${error}`).toBe(story);
    }
    flight.end();
  }
});
