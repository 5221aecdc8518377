import { expect, test } from 'vitest';
import { createReferenceQueries } from '../reference/referenceQueries.ts';
import { startTestGameServer } from './testGameServer.ts';
import { getFlightWeatherCategory } from './weather/weather.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
// Sets the clock to the beginning of a half hour, so that the weather doesn't change during a test.
const stayInSlot = () => switches.clock({ reset: true, advance_sec: 1801 - ((Date.now() / 1000) % 1800) });
stayInSlot();
const reference = createReferenceQueries('DB');
const get = (path: string, headers: Record<string, string> = {}) => fetch(gameServer.address + path, { headers });
const readText = async (path: string) => (await get(path)).text();

/** Computes the flight category from a weather report in the same way as clients do. */
const readCategory = (report: string): string => {
  const ceiling = 100 * Math.min(...Array.from(report.matchAll(/\b(?:BKN|OVC)(\d{3})\b/g), ([, feet]) => Number(feet)), 999);
  const metres = Number(/ (\d{4}) /.exec(report)?.[1]);
  const miles = metres === 9999 ? 10 : metres / 1609.34;
  if (ceiling < 500 || miles < 1) return 'LIFR';
  if (ceiling < 1000 || miles < 3) return 'IFR';
  return ceiling < 3000 || miles < 5 ? 'MVFR' : 'VFR';
};

test("every airport's weather report shows the weather that decides the pay for flights, and changes every half hour", async () => {
  const places = reference.airports.queryBounds({ minLat: -90, maxLat: 90, minLon: -180, maxLon: 180, zoom: 5 }).slice(0, 400);
  const icaos = places.map(({ icao }) => icao);
  const reports = (await readText(`/api/data/metar?ids=NONE,${icaos.join(',')}&format=raw`)).trim().split('\n');
  expect(reports).toHaveLength(400);
  const categories = new Set<string>();
  places.forEach((place, i) => {
    const report = reports[i] ?? '';
    expect(report).toMatch(
      /^METAR [A-Z0-9]{3,7} \d{6}Z (\d{3}|VRB)\d\d(G\d\d)?KT \d{4} .*(NSC|[A-Z]{3}\d{3}).* M?\d\d\/M?\d\d Q\d{4}$/,
    );
    categories.add(readCategory(report));
    expect(`${readCategory(report)} ${report}`).toBe(`${getFlightWeatherCategory(place, gameServer.now())} ${report}`);
  });
  expect(categories.size).toBeGreaterThan(2);

  const [first] = reports;
  switches.clock({ advance_sec: 1800 });
  expect(await readText(`/api/data/metar?ids=${icaos[0]}`)).not.toBe(`${first}\n`);
  stayInSlot();
  const [time, report] = (await readText(`/data/observations/metar/stations/${icaos[0]}.TXT`)).split('\n');
  expect(time).toMatch(/^\d{4}\/\d\d\/\d\d \d\d:[03]0$/);
  expect(first).toBe(`METAR ${report}`);
  expect((await get('/data/observations/metar/stations/NONE.TXT')).status).toBe(404);
});

test("the server's imitations of two internet time services return the real time", async () => {
  const before = Date.now();
  const { utc_datetime } = JSON.parse(await readText('/api/timezone/Etc/UTC'));
  const seconds = Number(/^ts=(\S+)$/m.exec(await readText('/cdn-cgi/trace'))?.[1]);
  const times = [before, Date.parse(utc_datetime), Math.round(seconds * 1000), Date.now()];
  expect(times).toEqual(times.toSorted());
});

test('the maps show place names and hills, and load their tiles from the host that the client has called', async () => {
  const style = await (await get('/styles/fiord', { 'x-forwarded-host': 'tiles.example' })).text();
  expect(style).toContain('"https://tiles.example/planet/{z}/{x}/{y}.pbf"');
  const tiles = Promise.all([readText('/planet/6/54/24.pbf'), readText('/planet/6/5/32.pbf')]);
  // The server goes on answering while it reads the atlas for the maps.
  const first = await Promise.race([tiles.then(() => 'map'), readText('/cdn-cgi/trace').then(() => 'time')]);
  expect(first).toBe('time');
  const [korea, pacific] = await tiles;
  expect(korea).toContain('Seoul');
  expect(pacific.length).toBeLessThan(korea.length / 4);
  const terrain = await get('/6/54/24.png');
  expect(terrain.headers.get('content-type')).toBe('image/png');
  expect((await terrain.arrayBuffer()).byteLength).toBeGreaterThan(20_000);
  expect((await get('/3/9/0.png')).status).toBe(404);
});
