import { expect, test } from 'vitest';
import { findWebServiceAddresses } from './webServiceAddresses.ts';

const world = 'http://127.0.0.1:47800';
const ask = (address: string, packaged = false) =>
  findWebServiceAddresses(packaged, { WL_DEV_WORLD_URL: `${world}/` }).route(address);

test.each([
  ['https://tiles.openfreemap.org/styles/dark', `${world}/styles/dark`],
  ['https://b.tile.opentopomap.org/6/54/24.png', `${world}/6/54/24.png`],
  ['https://aviationweather.gov/api/data/metar?ids=RKSI,RKSS&format=raw', `${world}/api/data/metar?ids=RKSI,RKSS&format=raw`],
  ['https://worldtimeapi.org/api/timezone/Etc/UTC', `${world}/api/timezone/Etc/UTC`],
])('a game under development calls a local imitation instead of an outside service (address: %s)', (address, played) => {
  expect(ask(address)).toEqual({ address: played, headers: { 'x-forwarded-host': new URL(address).host } });
  expect(ask(address, true)).toEqual({ address, headers: {} });
});

test('a request to a service without a local imitation goes to the real service', () => {
  for (const address of ['https://example.com/api/data/metar', 'https://nottile.opentopomap.org.example/1/1/1.png']) {
    expect(ask(address)).toEqual({ address, headers: {} });
  }
});

test('a game under development uses the local game server and sign-in page, unless a setting names another server', () => {
  const addresses = (packaged: boolean, env: Record<string, string>) => {
    const { workerBase, signIn } = findWebServiceAddresses(packaged, env);
    return [workerBase, signIn.authorizationPage, signIn.redirectBase];
  };
  const real = 'https://server.wingloom.invalid';
  const page = 'https://accounts.google.com/o/oauth2/v2/auth';
  expect(addresses(false, { WL_DEV_WORLD_URL: world })).toEqual([world, `${world}/auth/google/authorize`, world]);
  expect(addresses(false, { WL_DEV_WORKER_URL: 'http://server.example/' })).toEqual(['http://server.example', page, real]);
  expect(addresses(true, { WL_DEV_WORLD_URL: world, WL_DEV_WORKER_URL: world })).toEqual([real, page, real]);
});
