/**
 * Chooses at random the items that a completed mission brings: an item from the region of the arrival airport, a general item,
 * both or none.
 */
import type { Language } from '../records/columnTypes.ts';
import type { CouponKind, ItemDefinition } from '../records/items.ts';

type Droppable = Pick<ItemDefinition, 'item_id' | 'item_type' | 'category' | 'region_code' | 'drop_weight' | 'in_use'>;

/** Returns the region whose items can be found at an airport. Alaska has items of its own. */
export const resolveRegionCode = (isoCountry: string | null, isoRegion: string | null): string | null =>
  isoCountry === 'US' && isoRegion === 'US-AK' ? 'AK' : isoCountry || null;

const pickByWeight = (pool: readonly Droppable[], rng: () => number): Droppable | undefined => {
  if (pool.length === 0) return undefined;
  let rest = rng() * pool.reduce((sum, item) => sum + item.drop_weight, 0);
  const picked = pool.find((item) => {
    rest -= item.drop_weight;
    return rest <= 0;
  });
  return picked ?? pool.at(-1);
};

/** How likely each kind of general item is, relative to the others. */
const shares: Readonly<Record<CouponKind, number>> = { MAINT_COST: 15, FUEL: 15, MAINT_TIME: 15, XP_BOOST: 20, DISCOUNT: 25 };
const allShares = Object.values(shares).reduce((sum, share) => sum + share);

/** Returns what the player's level adds to the chance of a general item. This applies only to the player's own flights. */
export const itemChanceBonus = (playerLevel: number): number => (playerLevel >= 25 ? 0.1 : 0);

/** Returns the ids of the items that the mission brings. A regional item comes first. */
export const rollItemDrop = (
  arrival: { readonly isoCountry: string | null; readonly isoRegion: string | null },
  bonuses: { readonly p04?: number; readonly p05?: number; readonly level?: number },
  catalogue: readonly Droppable[],
  rng: () => number,
): string[] => {
  const { p04 = 0, p05 = 0, level = 0 } = bonuses;
  const drops: (Droppable | undefined)[] = [];
  const available = catalogue.filter((item) => item.in_use === 1);

  if (rng() < Math.min(1, 0.5 + p05)) {
    const region = resolveRegionCode(arrival.isoCountry, arrival.isoRegion);
    const regional = available.filter((item) => item.item_type === 'REGIONAL' && region && item.region_code === region);
    drops.push(pickByWeight(regional, rng));
  }

  const chance = Math.min(1, 0.45 + p04 + level);
  const roll = rng();
  if (roll < chance) {
    // All values of `roll` below `chance` are equally likely, so `roll` can also choose the kind of item.
    let rest = (roll / chance) * allShares;
    const [kind] =
      Object.entries(shares).find(([, share]) => {
        rest -= share;
        return rest < 0;
      }) ?? [];
    drops.push(
      pickByWeight(
        available.filter((item) => item.item_type === 'GENERAL' && item.category === kind),
        rng,
      ),
    );
  }
  return drops.flatMap((item) => item?.item_id ?? []);
};

/** The names of blueprints begin with these aircraft names. Each key is the aircraft's code in the blueprint's item id. */
export const BLUEPRINT_AIRCRAFT_NAMES = {
  A320: { ko: 'A320neo', en: 'A320neo', ja: 'A320neo' },
  C172: { ko: '세스나', en: 'Cessna', ja: 'セスナ' },
  PC12: { ko: 'PC-12', en: 'PC-12', ja: 'PC-12' },
  SF50: { ko: '비전젯 G2', en: 'Vision Jet G2', ja: 'ビジョンジェット G2' },
} as const satisfies Readonly<Record<string, Readonly<Record<Language, string>>>>;
export type AircraftWithBlueprints = keyof typeof BLUEPRINT_AIRCRAFT_NAMES;
const isBlueprintAircraft = (code: string): code is AircraftWithBlueprints => Object.hasOwn(BLUEPRINT_AIRCRAFT_NAMES, code);

export const BLUEPRINT_SUFFIX: Readonly<Record<Language, string>> = { ko: ' 도면', en: ' Blueprint', ja: '設計図' };

/** Splits a blueprint's name into the aircraft and its part, such as "Cessna" and "Engine". `name` is in `language`. */
export const getBlueprintDropLabels = (
  itemId: string,
  name: string,
  language: Language,
): { readonly aircraftName: string; readonly partName: string } | null => {
  const [, code = ''] = /^ITM_BP_([^_]+)_/.exec(itemId) ?? [];
  if (!isBlueprintAircraft(code)) return null;
  const aircraftName = BLUEPRINT_AIRCRAFT_NAMES[code][language];
  const afterAircraft = name.startsWith(aircraftName) ? name.slice(aircraftName.length) : name;
  const suffix = BLUEPRINT_SUFFIX[language];
  const partName = (afterAircraft.endsWith(suffix) ? afterAircraft.slice(0, -suffix.length) : afterAircraft).trim();
  return partName ? { aircraftName, partName } : null;
};
