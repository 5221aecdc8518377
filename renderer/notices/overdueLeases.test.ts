/** Runs the page together with the main process and the game server, through several weeks without a restart. */
import { afterAll, expect, test, vi } from 'vitest';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { startTestProgram } from '../../main/sync/testProgram.ts';
import { parseServerTimeMs } from '../../rules/times.ts';

const minutes = vi.hoisted(() => new Set<() => void>());
vi.mock('../time/callEachMinute.ts', () => ({
  callEachMinute: (call: () => void) => {
    minutes.add(call);
    return () => minutes.delete(call);
  },
}));
vi.mock('../time/utcTime.ts', () => ({ getUtcNow: () => gameServer.now() }));
vi.mock('../sound/soundEffects.ts', () => ({ playSfx: () => undefined }));

const gameServer = await startTestGameServer();
const game = await startTestProgram(gameServer);
vi.stubGlobal('window', Object.assign(new EventTarget(), game));
vi.stubGlobal('localStorage', { getItem: () => null, setItem: () => undefined, removeItem: () => undefined });
afterAll(game.end);
await game.foundCompany('lessee');

const { usePlayerStore } = await import('../state/playerStore.ts');
const { followMainProcess } = await import('../shell/effects/storeUpdatesFromMainProcess.ts');
const { keepCompanySynced, updateCompanyFromServer } = await import('../company/useCompanySync.ts');
const { followLeaseReturns, useLeaseReturns } = await import('./leaseReturns.ts');
const { followOverdueLeases } = await import('./overdueLeases.ts');
const { renewLeaseInMarket, returnLease } = await import('../market/own/aircraftSalesAndLeases.ts');
const ends = [followMainProcess(), keepCompanySynced(), followLeaseReturns(), followOverdueLeases()];
afterAll(() => {
  for (const end of ends) end();
});
await updateCompanyFromServer();

const fleet = () => usePlayerStore.getState().aircraft;
const lease = async () => {
  const [type, hub] = [await game.aircraftAPI.getById('SP001'), await game.airportsAPI.getByIcao('RKSI')];
  if (!type || !hub) throw new Error('NO_REFERENCE_DATA');
  const { useMarket } = await import('../market/marketStore.ts');
  const { leaseNewAircraft } = await import('../market/new/buyOrLease.ts');
  useMarket.setState({ hub });
  expect(await leaseNewAircraft({ aircraft: type, seller: { ...hub, distNm: 0 }, attempt: {} }, 1000)).toBe(true);
};
const leased = () => {
  const aircraft = fleet().find(({ lease_due_at }) => lease_due_at);
  if (!aircraft?.lease_due_at) throw new Error('NO_LEASE');
  return { ...aircraft, lease_due_at: aircraft.lease_due_at };
};
const isRunning = () => parseServerTimeMs(leased().lease_due_at) > gameServer.now();
/** Moves the clock by 10.5 days: a lease ends after 7, and 3 days later the server renews it or takes the aircraft back. */
const waitForOwner = () => gameServer.switches.clock({ advance_sec: 10.5 * 86_400 });
const lookAtClock = () => {
  for (const call of minutes) call();
};

test('the page learns without a restart that the server has renewed a lease, or has taken a leased aircraft back', async () => {
  gameServer.switches.grant({ google_sub: 'lessee', economy: { balance: 1e6 } });
  await lease();
  const { id, lease_due_at } = leased();
  waitForOwner();
  expect(isRunning()).toBe(false);
  // The server has already renewed the lease, but the page hasn't noticed that yet. So the player can still ask for a renewal.
  expect(await renewLeaseInMarket(id, lease_due_at)).toBe(true);
  expect(isRunning()).toBe(true);

  waitForOwner();
  lookAtClock();
  await expect.poll(isRunning).toBe(true);

  gameServer.switches.grant({ google_sub: 'lessee', economy: { balance: 10 } });
  waitForOwner();
  const last = leased();
  expect(await returnLease(last)).toBe(true);
  expect(fleet().map((aircraft) => aircraft.id)).not.toContain(last.id);
  expect(useLeaseReturns.getState().returned).toMatchObject([{ registration: last.registration }]);
});
