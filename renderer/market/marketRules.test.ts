import { expect, test } from 'vitest';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { ItemDefinition } from '../../rules/records/items.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { castPartialObject } from '../state/testStoresFilledFromSave.ts';
import { t } from '../texts/texts.ts';
import { hubIncompatibleMessage, purchaseErrorText } from './aircraftPurchaseRefusalTexts.ts';
import { findBlueprintCollectionProgress, getBlueprintInventoryLabels, itemPicture } from './items/itemLook.ts';
import type { MarketFilter } from './marketStore.ts';
import { listNewAircraft } from './new/newAircraftAndSellerAirports.ts';
import { sellObstacle, sellPriceOf } from './own/ownAircraft.ts';
import { getRegionName } from './shop/shopTexts.ts';
import { quoteOffer } from './used/buyUsed.ts';
import { listUsedOffers, type UsedOffer } from './used/usedOffers.ts';

const type = (aircraft_id: string, category: CatalogueAircraft['category'], price_new: number, engine_count = 1) =>
  castPartialObject<CatalogueAircraft>({ aircraft_id, category, price_new, engine_count, is_new: 1, pilot_only: 0 });

test('new aircraft are sorted by category and then by price, with propeller aircraft first', () => {
  const catalogue = [
    type('jet', 'Jet', 1_500_000, 2),
    type('twin', 'Turboprop', 2_000_000, 2),
    type('liner', 'Airliner', 900_000, 2),
    type('piston', 'Single Piston', 300_000),
  ];
  const list = (choice: Partial<MarketFilter>) =>
    listNewAircraft(catalogue, { category: 'ALL', sort: 'default', ...choice }).map(({ aircraft_id }) => aircraft_id);
  expect(list({})).toEqual(['piston', 'twin', 'jet', 'liner']);
  expect(list({ sort: 'price_desc' })).toEqual(['twin', 'jet', 'liner', 'piston']);
  expect(list({ category: 'Multi' })).toEqual(['twin']);
});

test('when used aircraft are sorted by distance, aircraft at unknown airports come last', () => {
  const offer = (id: number, distNm: number | null, expires_at = '2030-01-01T00:00:00Z') =>
    castPartialObject<UsedOffer>({ id, distNm, expires_at, price: id, aircraft: type('x', 'Jet', 1) });
  const offers = [offer(1, null), offer(2, 50), offer(3, 20), offer(4, 1, '2020-01-01T00:00:00Z')];
  const list = (sort: MarketFilter['sort']) =>
    listUsedOffers(offers, Date.parse('2025-01-01T00:00:00Z'), { category: 'ALL', sort }).map(({ id }) => id);
  expect([list('default'), list('dist_asc'), list('dist_desc'), list('price_desc')]).toEqual([
    [1, 2, 3],
    [3, 2, 1],
    [2, 3, 1],
    [3, 2, 1],
  ]);
});

test('if a purchase is refused, the player reads which rule forbids it, or a general text if the reason is unknown', () => {
  const aircraft = { allowed_airport_types: 'medium,large' };
  const say = (refusal: object | string) =>
    purchaseErrorText(typeof refusal === 'string' ? refusal : JSON.stringify(refusal), aircraft);
  expect(say({ code: 'LISTING_SOLD' })).toBe(t('mkt_err_listing_sold'));
  expect(say({ code: 'HUB_AIRPORT_INCOMPATIBLE' })).toBe(hubIncompatibleMessage('medium,large'));
  expect(hubIncompatibleMessage('small,medium')).toBe(t('mkt_err_hub_airport_too_large'));
  expect(say({ code: 'PLAYER_RATING_REQUIRED', required_rating: 'Jet' })).toMatch(/Jet.*—$/s);
  for (const other of ['socket hang up', '', 'null', { code: 'constructor' }]) expect(say(other)).toBe(t('mkt_buy_err_server'));
});

test('an aircraft can’t be sold while it is in use', () => {
  const parked = { id: 1, status: '대기중', ai_status: 'IDLE', category: 'Jet', hobbs_hours: 5, lease_due_at: null } as const;
  const cases = [
    [{}, null],
    [{ status: 'DELIVERY' }, 'mkt_status_in_transit'],
    [{ ai_status: 'ON_MISSION_AI' }, 'mkt_status_on_air'],
    [{ ai_status: 'DISPATCH_COUNTDOWN' }, 'mkt_status_authorized'],
    [{ hobbs_hours: 99 }, 'mkt_status_maint_required'],
    [{ hobbs_hours: 99, ai_status: 'GROUNDED' }, null],
    [{ hobbs_hours: 99, lease_due_at: '2030-01-01' }, null],
    [{ status: '정비중' }, 'hgr_status_maint'],
  ] as const;
  for (const [changes, obstacle] of cases) {
    const aircraft = castPartialObject<OwnedAircraft>({ ...parked, ...changes });
    expect(sellObstacle(aircraft, { activeMission: null, phase: 'IDLE' }), JSON.stringify(changes)).toBe(obstacle);
  }
  const accepted = castPartialObject<ActiveMission>({ selectedAircraftId: 1 });
  const own = castPartialObject<OwnedAircraft>(parked);
  expect(sellObstacle(own, { activeMission: accepted, phase: 'IDLE' })).toBe('hgr_status_mission');
  expect(sellObstacle({ ...own, id: 2 }, { activeMission: accepted, phase: 'IDLE' })).toBeNull();
});

test("an aircraft's selling price doesn't rise when its lifetime has been extended", () => {
  const own = castPartialObject<OwnedAircraft>({ category: 'Jet', remaining_life_hours: 200, max_life_hours: 400 });
  expect(sellPriceOf(own, { price_new: 1_000_000, total_life_hours: 300 })).toBe(166_666);
  const aircraft = { ...type('x', 'Jet', 1), cruise_speed_kts: 400, fuel_burn_lph: 100 };
  const offer = castPartialObject<UsedOffer>({ price: 1000, distNm: 400, aircraft });
  expect(quoteOffer(offer, 0.1)).toMatchObject({ aircraftPrice: 900, delivery: 530, total: 1430 });
});

test('when the game counts how many blueprints of a set the player owns, duplicates count only once', () => {
  const blueprint = (item_id: string, name_kr: string) =>
    castPartialObject<ItemDefinition>({ item_id, item_type: 'BLUEPRINT', name_kr, category: 'BLUEPRINT', grade: null });
  const engine = blueprint('ITM_BP_C172_ENGINE', '세스나 엔진 도면');
  expect(getBlueprintInventoryLabels(engine)).toEqual({ aircraftName: '세스나', partName: '엔진' });
  expect(getBlueprintInventoryLabels(blueprint('ITM_BP_C172_X', '세스나 도면'))).toBeNull();
  expect(getBlueprintInventoryLabels(blueprint('ITM_BP_ZZZ_X', '엔진 도면'))).toBeNull();
  const owned = [engine, engine, blueprint('ITM_BP_C172_PROP', ''), blueprint('ITM_BP_A320_WING', '')];
  expect(findBlueprintCollectionProgress(engine, owned)).toMatchObject({ key: 'C172', total: 4, owned: 2 });
  expect(itemPicture({ category: 'FUEL', grade: null })).toBe('/images/icons/item/fuelcost_c.png');
  expect(itemPicture(engine)).toBeNull();
});

test.each([
  ['TW', 'AS', 'sht_region_cn'],
  ['IL', 'AS', 'sht_region_me'],
  ['TR', 'AS', 'sht_region_local'],
  ['US', 'NA', 'sht_region_na'],
  ['', '', 'sht_region_local'],
])('the region of a shop in the country "%s" on the continent "%s" has the name %s', (country, continent, name) => {
  expect(getRegionName(country, continent)).toBe(name);
});
