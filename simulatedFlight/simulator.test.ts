/*
 * Flies simulated flights on a fake clock and checks how the rules of the game judge them. The
 * tests share one set of reference queries, opened when the module loads and closed after the last
 * test. Where many flights are compared at once, each request is merged with its result, so that a
 * single comparison covers them all and a mismatch shows which request it belongs to. Other tests
 * look at the recorded samples, or send commands in the middle of a flight.
 */
import path from 'node:path';
import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { createReferenceQueries } from '../reference/referenceQueries.ts';
import { haversineNm } from '../rules/flight/greatCircle.ts';
import { landingGrades } from '../rules/records/mission.ts';
import type { FlightRequest } from './requestsForSimulatedFlight.ts';
import type { SimulatorCommand } from './simulator.ts';
import { flyMission } from './testMission.ts';

const reference = createReferenceQueries(path.join(import.meta.dirname, '../DB'));
afterAll(() => reference.close());
// flyMission installs the fake clock and leaves it in place, so it has to be removed here.
afterEach(() => vi.useRealTimers());

/**
 * A simRate in the request wins over 64, because the request is spread later. In the result, the
 * judged landing replaces the requested one.
 */
const judge = (request: FlightRequest) => {
  const { phase, failure, landing } = flyMission(reference, { simRate: 64, ...request });
  return { ...request, phase, failure, landing };
};
const flownWell = { phase: 'COMPLETED', failure: null };

test('every aircraft type flies between airports that it can use, and lands with the requested grade', () => {
  const airports = reference.airports.queryBounds({ minLat: 30, maxLat: 48, minLon: -110, maxLon: -80, zoom: 9 });
  const flights = reference.aircraft.getAll().map(({ aircraft_id: aircraft, allowed_airport_types }, i) => {
    const sizes = (allowed_airport_types ?? '').split(',');
    const usable = airports.filter(({ type }) => type === `${sizes[i % sizes.length]}_airport`);
    // The factor scatters the departures over the list: with 100 usable airports, the indexes 1, 2
    // and 3 pick 19, 38 and 57.
    const from = usable[(i * 7919) % usable.length];
    const awayNm = (one: typeof from) => (from && one ? haversineNm(from.lat, from.lon, one.lat, one.lon) : 0);
    // Takes the nearest airport beyond a distance that grows with the index: over 10 NM at index
    // 0, over 20 NM at index 20.
    const [to] = usable.filter((one) => awayNm(one) > 10 + i / 2).sort((a, b) => awayNm(a) - awayNm(b));
    const landing = landingGrades[i % landingGrades.length] ?? 'Good';
    return { from: from?.icao ?? '', to: to?.icao ?? '', aircraft, landing, seed: i };
  });
  // The expected objects keep the requested landing, so a flight that lands with another grade
  // fails here.
  expect(flights.map(judge)).toEqual(flights.map((flight) => ({ ...flight, ...flownWell })));
});

test.each([
  ['over the 180th meridian', 'NFFN', 'NSFA', 'AL002'],
  ['from the South Pole', 'NZSP', 'NZWD', 'ML002'],
  ['up to the next mountain', 'MGML', 'MGSM', 'TP010'],
  ['down to the next valley', 'SPQR', 'SPGL', 'AL014'],
  ['with the largest aircraft between grass strips', 'EDNY', 'EDMK', 'AL021'],
  ['that ends where it began, in an aircraft chosen by its full name', 'EDNY', 'EDNY', 'Cessna 172 Skyhawk'],
])('a simulated flight %s counts as a valid flight in the game', (_, from, to, aircraft) => {
  const mission = flyMission(reference, { from, to, aircraft, landing: 'Firm', simRate: 64 });
  expect(mission).toMatchObject({ phase: 'COMPLETED', failure: null, landing: 'Firm' });
  expect(Math.min(...mission.samples.map(({ agl }) => agl))).toBe(0);
});

test.each([
  ['C172', 'RKPU', 'RKPS'],
  ['AL001', 'RKSI', 'KLAX'],
])(
  "a simulated flight isn't taken for cheating even at the highest simulation rate (aircraft: %s, from %s to %s)",
  (aircraft, from, to) => {
    const flights = Array.from({ length: 10 }, (_, i) => ({ from, to, aircraft, simRate: 1000, parkedSec: 3 + i / 10 }));
    expect(flights.map(judge)).toEqual(flights.map((flight) => ({ ...flight, ...flownWell, landing: 'Good' })));
  },
);

test('position, speed, height and g-force agree with each other in all samples of a flight', () => {
  const landing = { fpm: 333, gForce: 1.8 };
  const { samples, gForce } = flyMission(reference, { from: 'EDDM', to: 'LOWI', aircraft: 'TP011', landing });
  expect(gForce).toBeCloseTo(1.8, 1);
  const touchdown = samples.findLastIndex(({ onGround }) => !onGround);
  expect(samples[touchdown]?.verticalSpeed).toBe(-333);

  const most = { speedError: 0, climbError: 0, turnPerSec: 0, load: 0 };
  // Ends with the last sample in the air. The jolt of the touchdown, 1.8 g here, would break the
  // load limit of 0.3 around 1 g.
  samples.slice(0, touchdown + 1).forEach((sample, i) => {
    const before = samples[i - 1] ?? sample;
    // The first sample is compared with itself. Its duration of 0 becomes 1, so that the divisions
    // below give 0 and not NaN.
    const hours = ((sample.backend_monotonic_ms ?? 0) - (before.backend_monotonic_ms ?? 0)) / 3_600_000 || 1;
    const movedNm = haversineNm(before.latitude, before.longitude, sample.latitude, sample.longitude);
    // The smaller angle between both headings, also across north: from 350 to 10, (10 - 350 + 540)
    // % 360 - 180 is 20.
    const turned = Math.abs(((sample.heading - before.heading + 540) % 360) - 180);
    most.speedError = Math.max(most.speedError, Math.abs(movedNm / hours - sample.groundSpeed));
    most.climbError = Math.max(
      most.climbError,
      Math.abs((sample.altitude - before.altitude) / hours / 60 - sample.verticalSpeed),
    );
    most.turnPerSec = Math.max(most.turnPerSec, sample.onGround ? 0 : turned / hours / 3600);
    most.load = Math.max(most.load, Math.abs(sample.gForce - 1));
  });
  expect(most.speedError).toBeLessThan(3);
  expect(most.climbError).toBeLessThan(150);
  expect(most.turnPerSec).toBeLessThan(6);
  expect(most.load).toBeLessThan(0.3);
  expect([samples[0], samples.at(-1)]).toMatchObject([{ onGround: true, groundSpeed: 0 }, { onGround: true }]);
});

test.each<[command: SimulatorCommand, tenSecondsLater: SimulatorCommand, failure: string | null]>([
  [{ teleport: true }, {}, 'TELEPORT'],
  [{ slewing: true }, {}, 'SLEW'],
  [{ crash: 'CRASHED' }, {}, 'CRASH'],
  [{ paused: true }, { paused: false }, null],
  [{ connected: false }, { connected: true }, null],
])(
  'a command to the simulator can make the flight fail (command: %o, command ten seconds later: %o, failure: %s)',
  (command, tenSecondsLater, failure) => {
    // Counts seconds of the fake clock, not simulated ones, and only those that end in the phase
    // IN_FLIGHT.
    let secondsInFlight = 0;
    const mission = flyMission(reference, { from: 'RKSI', to: 'RKPC', aircraft: 'AL002', simRate: 8 }, (simulator, { phase }) => {
      if (phase !== 'IN_FLIGHT') return;
      secondsInFlight += 1;
      if (secondsInFlight === 10) simulator.obey(command);
      if (secondsInFlight === 20) simulator.obey(tenSecondsLater);
    });
    expect(mission.failure).toBe(failure);
  },
);
