/*
 * Tests when the page is told that an aircraft has arrived. A simulated page supplies the database
 * and a clock that the tests move forward. Each test stores one aircraft, starts the watch and
 * compares the messages that reached `pushToWindow`, which `heard` collects.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { type ClockWithServerTime, createClockWithServerTime } from '../clock.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { watchForAircraftArrivals } from './watchForAircraftArrivals.ts';

const error = vi.spyOn(console, 'error');
const pushToWindow = vi.fn();
let page: ReturnType<typeof createSaveWithSimulatedPage>;
beforeEach(() => {
  error.mockReset().mockReturnValue(undefined);
  pushToWindow.mockReset();
  page = createSaveWithSimulatedPage();
});

const start = (clock: ClockWithServerTime = page.clock) =>
  watchForAircraftArrivals({ getGameStateDb: () => page.gameState, pushToWindow, clock });
/**
 * Returns the messages since the last call and empties the list, so each comparison sees only new
 * ones.
 */
const heard = () => pushToWindow.mock.calls.splice(0);
/**
 * `past` is already due when a test starts. `future` isn't, but it is by the first repeated check,
 * 30 s later.
 */
const past = '2023-12-31T23:59:59.000Z';
const future = '2024-01-01T00:00:10.000Z';
const nextDay = '2024-01-02T00:00:00.000Z';

const store = (aircraft: Readonly<Record<string, string | null>>) => {
  const columns = Object.keys(aircraft);
  const values = columns.map((column) => `@${column}`);
  page.gameState.prepare(`INSERT INTO owned_aircraft (id, ${columns}) VALUES (4, ${values})`).run(aircraft);
};
const delivered = (destIcao: string, etaIso: string | null) => ['delivery:completed', [{ id: 4, destIcao, etaIso }]];
const arrived = (destIcao: string, etaIso: string | null) => ['transit:completed', [{ id: 4, destIcao, etaIso }]];

// The third entry of a case lists the messages once hubs exist, the fourth those without any hub.
// Without a hub, no delivery is reported, but transits are. Where no destination is stored, the
// aircraft arrives at the first hub, `RKSI`; if there is none either, the list of arrivals is
// empty. With `nextDay`, even the start lies ahead of the clock, so the flight counts as due
// instead of waiting for a day.
test.each([
  ['a delivery that is due', { status: 'DELIVERY', ferry_eta: past }, [delivered('RKSI', past)], []],
  ['a ferry to another airport', { status: 'FERRY', ferry_eta: past, transit_to_icao: 'RKPC' }, [delivered('RKPC', past)], []],
  ['a delivery without a time', { status: 'DELIVERY', dealer_icao: 'RKSS' }, [delivered('RKSI', null)], []],
  ['a ferry without a time and a dealer', { status: 'FERRY' }, [], []],
  ['a delivery that is not due', { status: 'DELIVERY', ferry_eta: future, dealer_icao: 'RKSS' }, [], []],
  [
    'a flight that was dated before the clock was put back',
    { status: 'FERRY', ferry_eta: nextDay, transit_eta: nextDay, transit_started_at: nextDay, transit_to_icao: 'RKPC' },
    [delivered('RKPC', nextDay), arrived('RKPC', nextDay)],
    [arrived('RKPC', nextDay)],
  ],
  ['a parked aircraft', { status: '대기중', ferry_eta: past }, [], []],
  ['a transit', { transit_eta: past, transit_to_icao: 'RKPC' }, [arrived('RKPC', past)], [arrived('RKPC', past)]],
  [
    'a transit without a destination',
    { transit_eta: past, transit_to_icao: '' },
    [arrived('RKSI', past)],
    [['transit:completed', []]],
  ],
  [
    'a delivery and a transit at once',
    { status: 'FERRY', ferry_eta: past, transit_eta: past, transit_to_icao: 'RKPC' },
    [delivered('RKPC', past), arrived('RKPC', past)],
    [arrived('RKPC', past)],
  ],
])(
  "the page is told of an aircraft's arrival when the arrival is due, and not earlier (case: %s)",
  (_name, aircraft, withHub, withoutHub) => {
    store(aircraft);
    start();
    expect(heard()).toEqual(withoutHub);
    page.gameState.exec("INSERT INTO hubs (icao) VALUES ('RKSI'), ('EDDF')");
    // A new watch checks at once. Transits that were reported before are reported again, so a
    // message doesn't use up the arrival.
    start();
    expect(heard()).toEqual(withHub);
  },
);

test('deliveries are checked every 30 s until the checks are stopped, even after a check has failed', async () => {
  // With its table renamed, the check at the start fails. The aircraft isn't due yet, so the error
  // is all that this check leaves.
  page.gameState.exec("INSERT INTO hubs (icao) VALUES ('RKSI'); ALTER TABLE hubs RENAME TO lost");
  store({ status: 'DELIVERY', ferry_eta: future });
  const stop = start();
  expect(error).toHaveBeenCalledExactlyOnceWith('[checkDeliveries]', expect.any(Error));
  page.gameState.exec('ALTER TABLE lost RENAME TO hubs');
  // One millisecond before the first repeated check.
  await page.clock.advance(29_999);
  expect(heard()).toEqual([]);
  // Brings the total to exactly 60 s. The checks at 30 s and 60 s both run, which gives two
  // messages.
  await page.clock.advance(30_001);
  expect(heard()).toEqual([delivered('RKSI', future), delivered('RKSI', future)]);
  stop();
  await page.clock.advance(60_000);
  expect(heard()).toEqual([]);
});

test('a flight arrives at the time that the server has set, even if the clock of the computer is nine hours behind', async () => {
  store({ transit_eta: future, transit_started_at: past, transit_to_icao: 'RKPC' });
  const { clock } = page;
  // To this clock, uncorrected, `transit_started_at` would lie hours ahead, as if the clock had
  // been put back. Hearing the server's time has to prevent that, so nothing is reported at the
  // start and the flight arrives after 30 s.
  const slow = createClockWithServerTime({ ...clock, now: () => clock.now() - 9 * 3_600_000 });
  slow.hearServerTime(new Date(clock.now()).toISOString());
  start(slow);
  expect(heard()).toEqual([]);
  await clock.advance(30_000);
  expect(heard()).toEqual([arrived('RKPC', future)]);
});
