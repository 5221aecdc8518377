import { expect, test, vi } from 'vitest';
import type { CatalogueAircraft, OwnedAircraftRow } from '../../../rules/records/aircraft.ts';
import type { AirportWithRunways } from '../../../rules/records/airports.ts';
import type { V1Failure, V1Result } from '../../../rules/records/server/callResult.ts';
import { castPartialObject, loadPage } from '../../state/testStoresFilledFromSave.ts';
import type { FactoryNewAircraftReply } from '../aircraftPurchaseAndLeaseAnswers.ts';
import type { Coupon } from '../items/useOwnedCoupons.ts';
import type { UnansweredDeal } from './buyOrLease.ts';

vi.mock('../../sound/soundEffects.ts', () => ({ playSfx: () => undefined }));

const aircraft = castPartialObject<CatalogueAircraft>({
  aircraft_id: 'SP001',
  category: 'Single Piston',
  engine_count: 1,
  size: 'small',
  price_new: 25_000,
  allowed_airport_types: 'small,medium,large',
  cruise_speed_kts: 115,
});
const hub = castPartialObject<AirportWithRunways>({ icao: 'RKPU', type: 'medium_airport', iso_country: 'KR' });
const seller = { icao: 'RKPE', name: 'Jinhae', lat: 0, lon: 0, distNm: 40 };

/** Opens the market with a server that gives these answers one after the other. */
const openDeals = async (answers: V1Result<FactoryNewAircraftReply>[], saved: Parameters<typeof loadPage>[0] = null) => {
  const answer = () => Promise.resolve(answers.shift());
  const page = await loadPage(saved, {
    getByIcao: () => Promise.resolve(hub),
    getAircraft: () => Promise.resolve([]),
    aircraftPurchase: answer,
    aircraftLease: answer,
    marketUsedPurchase: answer,
    reserveAircraftLease: (_type, _pickup, registration) => Promise.resolve({ requestId: `for ${registration}`, registration }),
  });
  const deals = await import('./buyOrLease.ts');
  const { useMarket } = await import('../marketStore.ts');
  page.usePlayerStore.setState({ balance: 1_000_000, aircraft: [], pilotRatingIndex: 0, officeLevel: 1 });
  useMarket.setState({ hub, isOpen: true });
  const sent = (member: string) =>
    page
      .takeCalls()
      .flatMap(([name, , options]) => (name === member ? [(options as { registration: string }).registration] : []));
  return { ...page, ...deals, sent, useMarket };
};

const unanswered: V1Failure = { ok: false, status: 0, code: 'NETWORK_ERROR', retryable: true };
const refused: V1Failure = { ok: false, status: 409, code: 'CONFLICT', retryable: false };

test('if a purchase is requested again, the aircraft keeps its registration, unless the server has refused the earlier request', async () => {
  const { buyNewAircraft, sent, usePlayerStore } = await openDeals([unanswered, refused, unanswered]);
  const attempt: UnansweredDeal = {};
  const buy = () => buyNewAircraft({ aircraft, seller, attempt }, null);
  for (const _ of [1, 2, 3]) expect(await buy()).toBe(false);
  const [first, second, third] = sent('aircraftPurchase');
  expect(first).toMatch(/^HL/);
  expect(second).toBe(first);
  expect(third).not.toBe(first);
  usePlayerStore.setState({ balance: 10 });
  expect(await buy()).toBe(false);
  expect(sent('aircraftPurchase')).toEqual([]);
});

test('if a lease is requested again, the aircraft keeps its registration', async () => {
  const resolved: V1Failure = { ...refused, code: 'REQUEST_ALREADY_RESOLVED' };
  const { leaseNewAircraft, sent } = await openDeals([unanswered, unanswered, resolved]);
  const attempt: UnansweredDeal = {};
  const lease = () => leaseNewAircraft({ aircraft, seller, attempt }, 5000);
  expect([await lease(), await lease(), await lease()]).toEqual([false, false, true]);
  expect(new Set(sent('aircraftLease')).size).toBe(1);
});

test.each([
  ['the request was stored', { ...unanswered, requestId: 'r' }, true],
  ['the request couldn’t be stored', unanswered, false],
])('the page expects a late answer to a purchase only if the request was stored (%s)', async (_, answer, isWaiting) => {
  await openDeals([answer]);
  const { buyUsed } = await import('../used/buyUsed.ts');
  const { useWishOutcomes } = await import('../../state/wishOutcomes.ts');
  expect(await buyUsed(castPartialObject({ ...seller, id: 1, price: 9000, life_ratio: 0.5, aircraft }), 0)).toBe(false);
  expect(useWishOutcomes.getState().isAnswerMissing).toBe(isWaiting);
});

test('after a purchase, the market shows the same arrival time for the aircraft as the map', async () => {
  const [soon, later] = [60_000, 3_600_000].map((ms) => new Date(Date.now() + ms).toISOString());
  const bought = {
    instance_id: 'one',
    aircraft_type_id: 'SP001',
    registration: 'HL1',
    location_icao: 'RKPE',
    transit_to_icao: 'RKPU',
    transit_arrives_at: soon,
  };
  const data = castPartialObject<FactoryNewAircraftReply>({
    economy: castPartialObject({ balance: 5, version: 2 }),
    aircraft: castPartialObject(bought),
  });
  const delivered = castPartialObject<OwnedAircraftRow>({ server_instance_id: 'one', parked_icao: 'RKPE', transit_eta: later });
  const { buyNewAircraft, useMarket } = await openDeals([{ ok: true, replayed: false, data }], { aircraft: [delivered] });
  const coupon = castPartialObject<Coupon>({ itemId: 'ITM_DISC_SINGLE_PISTON_C', effect: 0.1, quantity: 2 });
  useMarket.setState({ coupons: [coupon] });
  expect(await buyNewAircraft({ aircraft, seller, attempt: {} }, coupon)).toBe(true);
  const { coupons, acquisition } = useMarket.getState();
  expect(coupons).toMatchObject([{ quantity: 1 }]);
  expect(acquisition?.arrivesInMs).toBeGreaterThan(3_000_000);
});
