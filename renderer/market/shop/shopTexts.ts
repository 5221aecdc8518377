/** What the shopkeepers say, and how the shops name regions and kinds of items. */
import type { AirportType } from '../../../rules/records/airports.ts';
import type { ItemDefinition, ValuePerCouponKind } from '../../../rules/records/items.ts';
import type { TextKey } from '../../texts/texts.ts';

type Lines = Readonly<Record<AirportType, readonly TextKey[]>>;

export const shopkeeperLinesWhenPlayerBuys: Lines = {
  large_airport: [
    'sht_buy_large_0',
    'sht_buy_large_1',
    'sht_buy_large_2',
    'sht_buy_large_3',
    'sht_buy_large_4',
    'sht_buy_large_5',
  ],
  medium_airport: ['sht_buy_medium_0', 'sht_buy_medium_1', 'sht_buy_medium_2', 'sht_buy_medium_3', 'sht_buy_medium_4'],
  small_airport: ['sht_buy_small_0', 'sht_buy_small_1', 'sht_buy_small_2', 'sht_buy_small_3', 'sht_buy_small_4'],
};

export const shopkeeperLinesWhenPlayerSells: Lines = {
  large_airport: ['sht_sell_large_0', 'sht_sell_large_1', 'sht_sell_large_2', 'sht_sell_large_3', 'sht_sell_large_4'],
  medium_airport: ['sht_sell_medium_0', 'sht_sell_medium_1', 'sht_sell_medium_2', 'sht_sell_medium_3', 'sht_sell_medium_4'],
  small_airport: ['sht_sell_small_0', 'sht_sell_small_1', 'sht_sell_small_2', 'sht_sell_small_3'],
};

const ofCountries: readonly (readonly [countries: string, name: TextKey])[] = [
  ['KR', 'sht_region_kr'],
  ['JP', 'sht_region_jp'],
  ['CN TW HK MO', 'sht_region_cn'],
  ['SA AE OM QA KW BH IQ IR JO SY LB YE IL PS', 'sht_region_me'],
  ['ID MY TH VN PH MM KH LA SG BN TL', 'sht_region_sea'],
];

const ofContinents: Readonly<Record<string, TextKey>> = {
  NA: 'sht_region_na',
  SA: 'sht_region_sa',
  EU: 'sht_region_eu',
  AF: 'sht_region_af',
  OC: 'sht_region_oc',
};

/** Returns the name of the region in which a shop is. The aircraft market divides the world into other regions. */
export const getRegionName = (country: string, continent: string): TextKey =>
  ofCountries.find(([countries]) => country && countries.split(' ').includes(country))?.[1] ??
  ofContinents[continent] ??
  'sht_region_local';

const general = { label: 'sht_type_general', color: '#8ba0b8' } as const;
const coupon = { label: 'sht_type_coupon', color: '#9b59b6' } as const;
const ofCategory: ValuePerCouponKind<{ readonly label: TextKey; readonly color: string }> = {
  DISCOUNT: { label: 'sht_type_discount', color: '#f0a500' },
  FUEL: coupon,
  MAINT_COST: coupon,
  MAINT_TIME: { label: 'sht_type_shortcut', color: '#4a90d9' },
  XP_BOOST: { label: 'sht_type_booster', color: '#e74c3c' },
};

export const itemTypeLook = ({ item_type, category }: Pick<ItemDefinition, 'item_type' | 'category'>) =>
  item_type === 'REGIONAL' ? { label: 'sht_type_regional' as const, color: '#2ecc71' } : (ofCategory[category ?? ''] ?? general);

const ofType =
  (label: TextKey) =>
  (item: Pick<ItemDefinition, 'item_type' | 'category'>): boolean =>
    itemTypeLook(item).label === label;

export const playerItemKindFilters = {
  all: { label: 'sht_filter_all', takes: () => true },
  regional: { label: 'sht_filter_regional', takes: ofType('sht_type_regional') },
  discount: { label: 'sht_filter_discount', takes: ofType('sht_type_discount') },
  coupon: { label: 'sht_filter_coupon', takes: ofType('sht_type_coupon') },
  shortcut: { label: 'sht_filter_shortcut', takes: ofType('sht_type_shortcut') },
  booster: { label: 'sht_filter_booster', takes: ofType('sht_type_booster') },
} as const satisfies Readonly<
  Record<string, { readonly label: TextKey; readonly takes: (item: Pick<ItemDefinition, 'item_type' | 'category'>) => boolean }>
>;
export type PlayerItemKindFilter = keyof typeof playerItemKindFilters;
