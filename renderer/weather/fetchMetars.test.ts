import { afterEach, expect, test, vi } from 'vitest';
import { parseServerTimeMs } from '../../rules/times.ts';
import { castPartialObject } from '../state/testStoresFilledFromSave.ts';

const now = parseServerTimeMs('2026-05-01T12:10:00Z');
const NM = 1 / 60;

interface World {
  /**
   * The report of each station. The first weather service sends `answer` instead if it is a string, and fails if it is an error.
   */
  reports?: Record<string, string>;
  answer?: string | Error;
  /** How many nautical miles each airport lies north of 50° N 8° E. */
  airports?: Record<string, number>;
  /** The second weather service's file for each station, or the error with which this service fails. */
  files?: Record<string, string> | Error;
}

const report = (code: string, weather = '9999 NSC'): string => `METAR ${code} 011200Z 27010KT ${weather} 12/04 Q1016`;
const place = (icao: string, miles = 0) => ({ icao, lat: 50 + miles * NM, lon: 8 });

/** Loads a page that uses the weather services of `world`. A test can change `world` afterwards. */
const loadPage = async (world: World) => {
  const asked: string[] = [];
  const get = async (address: string): Promise<string> => {
    const { pathname, searchParams } = new URL(address);
    const station = /stations\/(\w+)\.TXT$/.exec(pathname)?.[1];
    asked.push(station ? `file ${station}` : (searchParams.get('ids') ?? ''));
    const { files } = world;
    if (station && files instanceof Error) throw files;
    if (station) return Object(files)[station] ?? Promise.reject(new Error('HTTP_STATUS:404'));
    if (world.answer instanceof Error) throw world.answer;
    const codes = (searchParams.get('ids') ?? '').split(',');
    return world.answer ?? codes.flatMap((code) => world.reports?.[code] ?? []).join('\n');
  };
  const airports = Object.entries(world.airports ?? {}).map(([icao, miles]) => place(icao, miles));
  const queryBounds = async ({ minLat, maxLat }: { minLat: number; maxLat: number }) =>
    airports.filter(({ lat }) => lat >= minLat && lat <= maxLat);
  vi.resetModules();
  vi.stubGlobal('window', { httpAPI: { get }, airportsAPI: { queryBounds } });
  return {
    /** Returns the airport codes of each request since `takeAsked` was last called. */
    takeAsked: () => asked.splice(0),
    ...(await import('./metarCache.ts')),
    ...(await import('./fetchMetars.ts')),
    ...(await import('./fetchMissionBoardMetars.ts')),
  };
};

afterEach(() => vi.unstubAllGlobals());

test('a weather report is fetched once in each half hour, unless the caller asks for a new one', async () => {
  const page = await loadPage({ reports: { EDDF: report('EDDF', '0400 FG') } });
  expect(await page.fetchMetarsWithStatus(['EDDF', '', 'EDDF'], now)).toBe('ok');
  expect(page.takeAsked()).toEqual(['EDDF']);
  expect(page.getCachedMetar('EDDF')).toMatchObject({ raw: report('EDDF', '0400 FG').slice(6), flightCat: 'LIFR' });
  const askedAt = async (time: string, force = false): Promise<number> => {
    page.takeAsked();
    await page.fetchMetars(['EDDF'], parseServerTimeMs(`2026-05-01T${time}Z`), force);
    return page.takeAsked().length;
  };
  expect(await askedAt('12:29:59.999')).toBe(0);
  expect(await askedAt('12:30:00')).toBe(1);
  expect(await askedAt('12:59:59')).toBe(0);
  expect(await askedAt('12:59:59', true)).toBe(1);
});

test('the weather of Tashkent South is requested with the weather services’ code for this airport, not the game’s own code', async () => {
  const page = await loadPage({ reports: { UZTC: report('UZTC') } });
  await page.fetchMetars(['UA66'], now);
  expect(page.takeAsked()).toEqual(['UZTC']);
  expect(page.getCachedMetar('UA66')?.raw).toMatch(/^UZTC /);
});

test.each<[string, string | Error, string]>([
  ['too many requests', new Error('HTTP_STATUS:429'), 'rate-limited'],
  ['an error of the service', new Error('HTTP_STATUS:503'), 'unavailable'],
  ["a hotel's sign-in page", `${report('EDDF')}\n<html>`, 'unavailable'],
  ['an answer with an empty line between the reports', `${report('EDDF')}\n\n${report('EDDM')}`, 'unavailable'],
])('no weather report is stored if the weather service gives an unusable answer (%s)', async (_, answer, status) => {
  const page = await loadPage({ answer, files: { EDDF: `2026/05/01 12:00\n${report('EDDF').slice(6)}` } });
  expect(await page.fetchMetarsWithStatus(['EDDF'], now, false, place('EDDF'))).toBe(status);
  expect(page.getCachedMetar('EDDF')).toBeUndefined();
  expect(page.takeAsked()).toHaveLength(1);
});

test('if the first weather service can’t be reached, reports come from the second one, unless they are too old', async () => {
  const file = (time: string, code: string): string => `2026/05/01 ${time}\n${report(code).slice(6)}\n`;
  const world: World = {
    answer: new Error('ECONNREFUSED'),
    files: { AAAA: file('09:10', 'AAAA'), BBBB: file('09:09', 'BBBB'), CCCC: file('12:40', 'CCCC'), DDDD: file('12:41', 'DDDD') },
  };
  const page = await loadPage(world);
  const codes = ['AAAA', 'BBBB', 'CCCC', 'DDDD', 'EEEE'];
  expect(await page.fetchMetarsWithStatus(codes, now)).toBe('fallback');
  expect(codes.filter(page.getCachedMetar)).toEqual(['AAAA', 'CCCC']);
  world.files = {};
  expect(await page.fetchMetarsWithStatus(['AAAA'], now, true)).toBe('ok');
});

test('an airport without a weather station shows the nearest station’s report, with that station’s code and distance', async () => {
  const world: World = {
    airports: { HERE: 0, TWIN: 0.05, NEAR: 12.4, NEXT: 30, FAR: 80 },
    reports: { TWIN: report('TWIN'), NEAR: report('NEAR'), NEXT: report('NEXT'), FAR: report('FAR') },
  };
  const page = await loadPage(world);
  await page.fetchMetars(['HERE'], now, false, place('HERE'));
  expect(page.takeAsked()).toEqual(['HERE', 'NEAR,NEXT']);
  expect(page.getCachedMetar('HERE')).toMatchObject({
    raw: expect.stringMatching(/^NEAR /),
    nearestIcao: 'NEAR',
    nearestDistNm: 12,
  });
  expect(page.getCachedMetar('NEXT')).toBeUndefined();
  // The report of NEAR is still fresh, so it isn't requested again.
  await page.fetchMetars(['TWIN2'], now, false, place('TWIN2', 2));
  expect(page.takeAsked()).toEqual(['TWIN2']);
  const { raw } = page.getCachedMetar('NEAR') ?? {};
  expect(page.getCachedMetar('TWIN2')).toMatchObject({ raw, nearestIcao: 'NEAR' });
});

test('an airport near the 180° meridian can show the report of a station beyond it', async () => {
  const page = await loadPage({ reports: { EAST: report('EAST') } });
  const east = { ...place('EAST'), lon: -179.9 };
  vi.spyOn(window.airportsAPI, 'queryBounds').mockImplementation(async ({ minLon, maxLon }) =>
    minLon <= east.lon && east.lon <= maxLon ? [castPartialObject(east)] : [],
  );
  await page.fetchMetars(['WEST'], now, false, { ...place('WEST'), lon: 179.9 });
  expect(page.getCachedMetar('WEST')).toMatchObject({ nearestIcao: 'EAST' });
});

test('the weather at neighbouring airports isn’t requested again if none of them had a report', async () => {
  const world: World = { airports: { HERE: 0, NEAR: 20 }, reports: {} };
  const page = await loadPage(world);
  const fetchHere = () => page.fetchMetarsWithStatus(['HERE'], now, false, place('HERE'));
  expect(await fetchHere()).toBe('ok');
  expect(page.isUnknown('HERE')).toBe(true);
  await fetchHere();
  expect(page.takeAsked()).toEqual(['HERE', 'NEAR', 'HERE']);
  world.reports = { HERE: report('HERE') };
  await fetchHere();
  expect(page.isUnknown('HERE')).toBe(false);
});

test('if the first weather service can’t be reached, a neighbouring airport’s report comes from the second service', async () => {
  const page = await loadPage({
    answer: new Error('HTTP_REQUEST_TIMEOUT'),
    airports: { NEAR: 10, NEXT: 20, MUTE: 610 },
    files: { NEXT: `2026/05/01 12:00\n${report('NEXT').slice(6)}` },
  });
  expect(await page.fetchMetarsWithStatus(['HERE'], now, false, place('HERE'))).toBe('ok');
  expect(page.getCachedMetar('HERE')).toMatchObject({ nearestIcao: 'NEXT', nearestDistNm: 20 });
  expect(await page.fetchMetarsWithStatus(['ELSE'], now, false, place('ELSE', 600))).toBe('unavailable');
  expect(page.isUnknown('ELSE')).toBe(false);
});

test('weather services that don’t answer are asked only a few times', async () => {
  const silence = new Error('HTTP_REQUEST_TIMEOUT');
  const neighbours = Object.fromEntries(Array.from({ length: 30 }, (_, rank) => [`N${rank}`, rank + 1]));
  const page = await loadPage({ answer: silence, files: silence, airports: neighbours });
  expect(await page.fetchMetarsWithStatus(['HERE'], now, false, place('HERE'))).toBe('unavailable');
  expect(page.takeAsked()).toHaveLength(4);
  await page.fetchMetars(Object.keys(neighbours), now);
  expect(page.takeAsked()).toHaveLength(5);
});

test('on a mission board, an airport without a weather report shows the report of another airport within 50 nautical miles', async () => {
  const page = await loadPage({
    airports: { AAAA: 0, BBBB: 49, CCCC: 98, DDDD: 147, EEEE: 190, LONE: 600, MUTE: 700, MUTE2: 710 },
    reports: { AAAA: report('AAAA'), CCCC: report('CCCC') },
  });
  const airports = Object.fromEntries(
    [place('BBBB', 49), place('DDDD', 147), place('EEEE', 190), place('LONE', 600), place('MUTE', 700)].map((one) => [
      one.icao,
      one,
    ]),
  );
  expect(await page.fetchBoardMetars(['AAAA', 'BBBB', 'DDDD', 'EEEE', 'LONE', 'MUTE', 'ELSE'], airports, now)).toBe('ok');
  expect(page.takeAsked()).toEqual(['AAAA,BBBB,DDDD,EEEE,LONE,MUTE,ELSE', 'EEEE,DDDD,MUTE2,CCCC']);
  expect(page.getCachedMetar('BBBB')?.raw).toMatch(/^AAAA /);
  expect(page.getCachedMetar('DDDD')?.raw).toMatch(/^CCCC /);
  // EEEE's only neighbour is DDDD, whose report comes from CCCC. Such a borrowed report isn't passed on.
  expect(page.getCachedMetar('EEEE')).toBeUndefined();
  expect(['EEEE', 'LONE', 'MUTE', 'ELSE'].map(page.isUnknown)).toEqual([true, true, true, false]);
});

test("if airports without a weather report have too many neighbours, only the nearest neighbours' reports are requested", async () => {
  const missing = Array.from({ length: 10 }, (_, i) => place(`M${i}`, i * 200));
  const airports = missing.flatMap(({ icao }, i) =>
    Array.from({ length: 35 }, (_, rank) => [`${icao}N${rank}`, i * 200 + rank + 1]),
  );
  const page = await loadPage({ airports: Object.fromEntries(airports) });
  await page.fetchBoardMetars(
    missing.map(({ icao }) => icao),
    Object.fromEntries(missing.map((one) => [one.icao, one])),
    now,
  );
  const [, batch = ''] = page.takeAsked();
  expect(batch.split(',').toSorted()).toEqual(
    missing.flatMap(({ icao }) => Array.from({ length: 20 }, (_, rank) => `${icao}N${rank}`)).toSorted(),
  );
  // Not all neighbours have been asked, so one of them might still have a report.
  expect(missing.some(({ icao }) => page.isUnknown(icao))).toBe(false);
});
