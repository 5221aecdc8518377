/** The page over the whole program, for weeks without a restart. */
import { afterAll, expect, test, vi } from 'vitest';
import { startTestSandbox } from '../../gameServer/testSandbox.ts';
import { startTestProgram } from '../../main/sync/testProgram.ts';
import { parseServerTimeMs } from '../../rules/times.ts';

const minutes = vi.hoisted(() => new Set<() => void>());
vi.mock('../time/eachMinute.ts', () => ({
  eachMinute: (call: () => void) => {
    minutes.add(call);
    return () => minutes.delete(call);
  },
}));
vi.mock('../time/utcTime.ts', () => ({ getUtcNow: () => sandbox.now() }));
vi.mock('../sound/soundEffects.ts', () => ({ playSfx: () => undefined }));

const sandbox = await startTestSandbox();
const game = await startTestProgram(sandbox);
vi.stubGlobal('window', Object.assign(new EventTarget(), game));
vi.stubGlobal('localStorage', { getItem: () => null, setItem: () => undefined, removeItem: () => undefined });
afterAll(game.end);
await game.foundCompany('lessee');

const { usePlayerStore } = await import('../state/playerStore.ts');
const { followMainProcess } = await import('../shell/effects/mainProcessNews.ts');
const { keepCompanyInLine, bringCompanyInLine } = await import('../company/useCompanyData.ts');
const { followLeaseReturns, useLeaseReturns } = await import('./leaseReturns.ts');
const { followOverdueLeases } = await import('./overdueLeases.ts');
const { renewLease, returnLease } = await import('../market/own/disposal.ts');
const ends = [followMainProcess(), keepCompanyInLine(), followLeaseReturns(), followOverdueLeases()];
afterAll(() => {
  for (const end of ends) end();
});
await bringCompanyInLine();

const fleet = () => usePlayerStore.getState().aircraft;
const lease = async () => {
  const [type, hub] = [await game.aircraftAPI.getById('SP001'), await game.airportsAPI.getByIcao('RKSI')];
  if (!type || !hub) throw new Error('NO_REFERENCE_DATA');
  const { useMarket } = await import('../market/marketStore.ts');
  const { leaseNewAircraft } = await import('../market/new/deals.ts');
  useMarket.setState({ hub });
  expect(await leaseNewAircraft({ aircraft: type, seller: { ...hub, distNm: 0 }, attempt: {} }, 1000)).toBe(true);
};
const leased = () => {
  const aircraft = fleet().find(({ lease_due_at }) => lease_due_at);
  if (!aircraft?.lease_due_at) throw new Error('NO_LEASE');
  return { ...aircraft, lease_due_at: aircraft.lease_due_at };
};
const isRunning = () => parseServerTimeMs(leased().lease_due_at) > sandbox.now();
/** Three days after the term its owner acts. */
const waitForOwner = () => sandbox.switches.clock({ advance_sec: 10.5 * 86_400 });
const lookAtClock = () => {
  for (const call of minutes) call();
};

test('leases that the server has renewed by itself, and aircraft that it took back, are known without a restart', async () => {
  sandbox.switches.grant({ google_sub: 'lessee', economy: { balance: 1e6 } });
  await lease();
  const { id, lease_due_at } = leased();
  waitForOwner();
  expect(isRunning()).toBe(false);
  // Whoever is faster than the page reads that it goes on.
  expect(await renewLease(id, lease_due_at)).toBe(true);
  expect(isRunning()).toBe(true);

  waitForOwner();
  lookAtClock();
  await expect.poll(isRunning).toBe(true);

  sandbox.switches.grant({ google_sub: 'lessee', economy: { balance: 10 } });
  waitForOwner();
  const last = leased();
  expect(await returnLease(last)).toBe(true);
  expect(fleet().map((aircraft) => aircraft.id)).not.toContain(last.id);
  expect(useLeaseReturns.getState().returned).toMatchObject([{ registration: last.registration }]);
});
