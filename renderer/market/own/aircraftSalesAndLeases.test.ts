import { expect, test, vi } from 'vitest';
import type { ServerEconomy } from '../../../rules/records/server/company.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import { castPartialObject, loadPage } from '../../state/testStoresFilledFromSave.ts';

vi.mock('../../sound/soundEffects.ts', () => ({ playSfx: () => undefined }));

const due = '2020-01-01T00:00:00Z';
const leased = castPartialObject<OwnedAircraft>({
  id: 1,
  server_instance_id: 'one',
  lease_due_at: due,
  status: '대기중',
  ai_status: 'IDLE',
  category: 'Jet',
  hobbs_hours: 0,
  name: 'CJ4',
  registration: 'HL1',
});

const openHangar = async (fleet: readonly OwnedAircraft[]) => {
  const economy = castPartialObject<ServerEconomy>({ balance: 5, version: 2 });
  const page = await loadPage(null, {
    aircraftRenewLease: () => Promise.resolve({ ok: true, data: { economy } }),
    aircraftSell: () => Promise.resolve({ ok: true, requestId: 'r', data: { economy, sale: { price: 70 } } }),
    getMovementProjection: () => ({ epoch: '', sequence: 1, aircraft: [], employees: [], aiMissions: [] }),
  });
  page.usePlayerStore.setState({ aircraft: fleet });
  return { ...page, ...(await import('./aircraftSalesAndLeases.ts')) };
};

test('a lease is not renewed twice, nor while its aircraft flies or is in maintenance', async () => {
  const { renewLeaseInMarket, takeCalls, usePlayerStore } = await openHangar([leased]);
  const changes = [{ lease_due_at: '2020-01-08T00:00:00Z' }, { ai_status: 'ON_MISSION_AI' }, { status: '정비중' }] as const;
  for (const change of changes) {
    usePlayerStore.setState({ aircraft: [{ ...leased, ...change }] });
    expect(await renewLeaseInMarket(1, due)).toBe(false);
  }
  // This lease has already been renewed, so the server must not be asked again.
  usePlayerStore.setState({ aircraft: [{ ...leased, lease_due_at: '2999-01-01T00:00:00Z' }] });
  expect(await renewLeaseInMarket(1, due)).toBe(true);
  expect(takeCalls()).toEqual([]);
  usePlayerStore.setState({ aircraft: [leased] });
  expect(await renewLeaseInMarket(1, due)).toBe(true);
  expect(takeCalls()).toContainEqual(['aircraftRenewLease', 'one', due]);
  expect(usePlayerStore.getState().balance).toBe(5);
});

test("a sold aircraft leaves the fleet, and the ledger's entry about the sale names the aircraft", async () => {
  const own = { ...leased, lease_due_at: null };
  const { sellAircraft, takeCalls, usePlayerStore } = await openHangar([own]);
  expect(await sellAircraft(own)).toBe(true);
  const entry = { source_key: 'request:r', type: 'AIRCRAFT_SELL', amount: 70, balance_after: 5, description: 'CJ4 (HL1)' };
  expect(takeCalls()).toContainEqual(['addTransaction', expect.objectContaining(entry)]);
  expect(usePlayerStore.getState().aircraft).toEqual([]);
  // A second click sells nothing.
  expect(await sellAircraft(own)).toBe(true);
  expect(takeCalls()).toEqual([]);
});
