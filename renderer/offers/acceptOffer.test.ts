import { expect, test, vi } from 'vitest';
import type { RewardPreviewInput } from '../../rules/missions/rewardPreview.ts';
import { exampleAircraftType } from '../../rules/missions/testAircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { ActiveMission, MissionOffer } from '../../rules/records/mission.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { castPartialObject, loadPage } from '../state/testStoresFilledFromSave.ts';
import type { OfferToAccept } from './acceptOffer.ts';

vi.stubGlobal('localStorage', { getItem: () => '{"language":"en"}' });

const airport = (icao: string, lat: number) =>
  castPartialObject<AirportWithRunways>({
    icao,
    lat,
    lon: 0,
    type: 'small_airport',
    iso_country: 'KR',
    continent: 'AS',
    runways: [],
  });
const offer = castPartialObject<MissionOffer>({
  id: 'offer',
  departure: 'RKPU',
  arrival: 'RKPC',
  missionType: 'PAX',
  aircraftCategory: 'Single',
  resolvedCategory: 'Single',
  loadFactor: 0.9,
  variation: 1.1,
  durationOffsetMin: -10,
});
const type = exampleAircraftType({ fuel_burn_lph: null });
const preview: RewardPreviewInput = {
  mission: offer,
  distanceNm: 120,
  departure: airport('RKPU', 0),
  arrival: airport('RKPC', 2),
  type: { category: 'Single Piston', maxPax: 3, cargoCapKg: 100, premiumMultiplier: 1 },
  playerLevel: 1,
  captain: null,
  copilot: null,
  dispatcher: null,
  litresPerHour: 30,
  cruiseKts: 120,
  mtowLbs: 2550,
};
const ordinary: OfferToAccept = {
  offer: { ...offer, fuelCouponDisc: 0.1 },
  coupons: { fuelItemId: 'FUEL', xpItemId: null },
  flight: {
    route: { dep: preview.departure as AirportWithRunways, arr: preview.arrival as AirportWithRunways },
    distNm: 120,
    type,
    preview,
  },
};

const signed = {
  offer_id: 'o1',
  token: 'signed',
  expires_at: '2026-12-01T00:00:00Z',
  cash_policy_version: 'legacy',
  dispatcher_snapshot: null,
};

const startPage = async (answers: Record<string, unknown> = {}) => {
  const missionSignOffers = vi.fn(() => Promise.resolve({ ok: true, data: { offers: [signed], rejected: [] } }));
  const missionAcceptWithItems = vi.fn(({ missionJson }: { missionJson: string }) =>
    Promise.resolve({ state: 'ACCEPTED', missionJson }),
  );
  const members = { missionSignOffers, missionAcceptWithItems, ...answers };
  const page = await loadPage(null, members as Record<string, (...args: unknown[]) => unknown>);
  page.usePlayerStore.setState({ assignedAircraftId: 7 });
  const { acceptOffer } = await import('./acceptOffer.ts');
  const lock = () => page.useMissionStore.getState().acceptanceInFlightId;
  return { ...page, missionSignOffers, missionAcceptWithItems, acceptOffer, lock };
};

test('an offer that the player accepts is signed by the server for the boarded aircraft, and becomes the active mission', async () => {
  const { acceptOffer, missionSignOffers, missionAcceptWithItems, useMissionStore, lock } = await startPage();
  const [first, second] = await Promise.all([acceptOffer(ordinary), acceptOffer(ordinary)]);
  expect([first, second, lock()]).toEqual([null, null, null]);
  expect(missionSignOffers).toHaveBeenCalledExactlyOnceWith('RKPU', 7, [
    expect.objectContaining({
      arr_icao: 'RKPC',
      duration_sec: 230 * 60,
      load_factor: 0.9,
      variation: 1.1,
      cargo_label: null,
      reward_basis: expect.objectContaining({ aircraft_type_id: 'SP002', fuel_burn_lph: 30 }),
    }),
  ]);
  expect(missionAcceptWithItems).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ offerToken: 'signed', missionId: 'offer', fuelItemId: 'FUEL', xpItemId: null }),
  );
  const { activeMission } = useMissionStore.getState();
  expect(activeMission).toMatchObject({ token: 'signed', selectedAircraftId: 7, copilotHiredId: null, fuelCouponDisc: 0.1 });
  expect(activeMission).not.toHaveProperty('xpBoostMult');
  expect(activeMission?.expectedNetProfit).toBeGreaterThan(0);
});

test('an accepted mission shows the same profit as its offer, even if the server’s answer names no dispatcher', async () => {
  const profitOf = async (offerSigned: object) => {
    const page = await startPage({
      missionSignOffers: () => Promise.resolve({ ok: true, data: { offers: [offerSigned], rejected: [] } }),
    });
    const { useStaffStore } = await import('../state/staffStore.ts');
    const post = { role: 'DISPATCHER', status: 'ASSIGNED', grade: 'SSR', current_level: 50 } as const;
    const skills = [castPartialObject<HiredEmployee['skills'][number]>({ skill_id: 'D02', val_cap: 0.3 })];
    useStaffStore.setState({ employees: [castPartialObject({ ...post, hired_id: 1, skills })] });
    await page.acceptOffer(ordinary);
    return page.useMissionStore.getState().activeMission?.expectedNetProfit;
  };
  const { dispatcher_snapshot: _, ...unnamed } = signed;
  // The offer was shown without a dispatcher, so the company's own dispatcher must not change the profit.
  expect(await profitOf(unnamed)).toBe(await profitOf(signed));
});

test('accepting a check ride needs neither a new signature from the server nor an aircraft of the company', async () => {
  const { acceptOffer, missionSignOffers, missionAcceptWithItems } = await startPage();
  const ride = { ...offer, isCheckRide: true };
  expect(await acceptOffer({ ...ordinary, offer: ride, flight: null })).toContain('could not confirm');
  await acceptOffer({ ...ordinary, offer: { ...ride, token: 'exam' }, flight: null });
  expect(missionSignOffers).not.toHaveBeenCalled();
  const mission: ActiveMission = JSON.parse(missionAcceptWithItems.mock.calls[0]?.[0].missionJson ?? '');
  expect(mission).toMatchObject({ token: 'exam', offerId: '' });
  expect(mission).not.toHaveProperty('selectedAircraftId');
});

const wrongPlace = JSON.stringify({ code: 'WRONG_LOCATION', at: 'EGLL', departure_icao: 'LFPG' });

test.each([
  [
    'the server refuses to sign it',
    { missionSignOffers: () => Promise.resolve({ ok: false, code: 'CONFLICT', message: wrongPlace }) },
    'EGLL',
  ],
  [
    'the server signs nothing',
    { missionSignOffers: () => Promise.resolve({ ok: true, data: { offers: [] } }) },
    'could not confirm',
  ],
  [
    'the main process can’t store the mission',
    { missionAcceptWithItems: () => Promise.resolve({ state: 'FAILED', code: 'ACTIVE_MISSION_EXISTS' }) },
    'ACTIVE',
  ],
  ['the main process is gone', { missionAcceptWithItems: () => Promise.reject(new Error('closed')) }, 'could not confirm'],
])('when an offer isn’t accepted because %s, the player reads why and can try again', async (_rule, answers, text) => {
  const { acceptOffer, lock, useMissionStore } = await startPage(answers);
  expect(await acceptOffer(ordinary)).toContain(text);
  expect([lock(), useMissionStore.getState().activeMission]).toEqual([null, null]);
});

test('while an accepted offer waits for the server, no other offer can be accepted', async () => {
  const { acceptOffer, lock, missionSignOffers } = await startPage({
    missionAcceptWithItems: () => Promise.resolve({ state: 'PENDING' }),
  });
  expect(await acceptOffer(ordinary)).toBeNull();
  expect(lock()).toBe('offer');
  await acceptOffer({ ...ordinary, offer: { ...offer, id: 'another' } });
  expect(missionSignOffers).toHaveBeenCalledTimes(1);
});
