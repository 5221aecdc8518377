import { beforeEach, expect, test, vi } from 'vitest';
import { followServerTime, type GameClock } from '../clock.ts';
import { createPlayedSave } from '../shell/testPlayedSave.ts';
import { startDeliveryChecks } from './deliveries.ts';

const error = vi.spyOn(console, 'error');
const pushToWindow = vi.fn();
let page: ReturnType<typeof createPlayedSave>;
beforeEach(() => {
  error.mockReset().mockReturnValue(undefined);
  pushToWindow.mockReset();
  page = createPlayedSave();
});

const start = (clock: GameClock = page.clock) =>
  startDeliveryChecks({ getGameStateDb: () => page.gameState, pushToWindow, clock });
const heard = () => pushToWindow.mock.calls.splice(0);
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

test.each([
  ['a delivery that is due', { status: 'DELIVERY', ferry_eta: past }, [delivered('RKSI', past)], []],
  ['a ferry with another goal', { status: 'FERRY', ferry_eta: past, transit_to_icao: 'RKPC' }, [delivered('RKPC', past)], []],
  ['one that was never given a time', { status: 'DELIVERY', dealer_icao: 'RKSS' }, [delivered('RKSI', null)], []],
  ['a ferry without time and dealer', { status: 'FERRY' }, [], []],
  ['one that is not due', { status: 'DELIVERY', ferry_eta: future, dealer_icao: 'RKSS' }, [], []],
  [
    'one that left before the clock was put back',
    { status: 'FERRY', ferry_eta: nextDay, transit_eta: nextDay, transit_started_at: nextDay, transit_to_icao: 'RKPC' },
    [delivered('RKPC', nextDay), arrived('RKPC', nextDay)],
    [arrived('RKPC', nextDay)],
  ],
  ['a parked aircraft', { status: '대기중', ferry_eta: past }, [], []],
  ['a transit', { transit_eta: past, transit_to_icao: 'RKPC' }, [arrived('RKPC', past)], [arrived('RKPC', past)]],
  ['a transit to nowhere', { transit_eta: past, transit_to_icao: '' }, [arrived('RKSI', past)], [['transit:completed', []]]],
  [
    'both at once',
    { status: 'FERRY', ferry_eta: past, transit_eta: past, transit_to_icao: 'RKPC' },
    [delivered('RKPC', past), arrived('RKPC', past)],
    [arrived('RKPC', past)],
  ],
])('%s is announced', (_name, aircraft, withHub, withoutHub) => {
  store(aircraft);
  start();
  expect(heard()).toEqual(withoutHub);
  page.gameState.exec("INSERT INTO hubs (icao) VALUES ('RKSI'), ('EDDF')");
  start();
  expect(heard()).toEqual(withHub);
});

test('the checks go on every 30 s, also after one that failed, until they are stopped', async () => {
  page.gameState.exec("INSERT INTO hubs (icao) VALUES ('RKSI'); ALTER TABLE hubs RENAME TO lost");
  store({ status: 'DELIVERY', ferry_eta: future });
  const stop = start();
  expect(error).toHaveBeenCalledExactlyOnceWith('[checkDeliveries]', expect.any(Error));
  page.gameState.exec('ALTER TABLE lost RENAME TO hubs');
  await page.clock.advance(29_999);
  expect(heard()).toEqual([]);
  await page.clock.advance(30_001);
  expect(heard()).toEqual([delivered('RKSI', future), delivered('RKSI', future)]);
  stop();
  await page.clock.advance(60_000);
  expect(heard()).toEqual([]);
});

test('a flight that the server has dated arrives in time on a machine whose clock is nine hours behind', async () => {
  store({ transit_eta: future, transit_started_at: past, transit_to_icao: 'RKPC' });
  const { clock } = page;
  const slow = followServerTime({ ...clock, now: () => clock.now() - 9 * 3_600_000 });
  slow.hearServerTime(new Date(clock.now()).toISOString());
  start(slow);
  expect(heard()).toEqual([]);
  await clock.advance(30_000);
  expect(heard()).toEqual([arrived('RKPC', future)]);
});
