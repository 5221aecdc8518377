import { expect, onTestFinished, test } from 'vitest';
import { startTestGameServer } from '../gameServer/testGameServer.ts';
import { createPlayer } from './player.ts';

const gameServer = await startTestGameServer();

test('without a network, the page gets maps, the weather and the time from the local game server', async () => {
  const player = createPlayer();
  onTestFinished(player.leave);
  player.run(gameServer.gameSettings);
  const page = await player.attach();

  const seen = await page.evaluate(async () => {
    const get = (address: string): Promise<string> => Reflect.get(window, 'httpAPI').get(address);
    const style = await fetch('/-/stadia-tile/tiles.openfreemap.org/styles/dark');
    const tile = await fetch('/-/stadia-tile/tiles.openfreemap.org/planet/3/6/3.pbf');
    return {
      canDrawMaps: document.createElement('canvas').getContext('webgl2') !== null,
      tiles: (await style.json()).sources.planet.tiles,
      tileBytes: (await tile.arrayBuffer()).byteLength,
      weather: await get('https://aviationweather.gov/api/data/metar?ids=RKSI&format=raw'),
      time: await get('https://worldtimeapi.org/api/timezone/Etc/UTC'),
    };
  });
  expect(seen).toMatchObject({
    canDrawMaps: true,
    tiles: ['https://tiles.openfreemap.org/planet/{z}/{x}/{y}.pbf'],
    weather: expect.stringMatching(/^METAR RKSI /),
    time: expect.stringContaining('utc_datetime'),
  });
  expect(seen.tileBytes).toBeGreaterThan(1000);
});
