/** The colours, pictures and names of items, the same in the shop and in the inventory. */
import { type AircraftWithBlueprints, getBlueprintDropLabels } from '../../../rules/flight/itemsFoundOnMission.ts';
import { hasGradeInName, stripGradeSuffix } from '../../../rules/market/itemShop.ts';
import type { ItemDefinition, ItemGrade, ItemType, ValuePerCouponKind } from '../../../rules/records/items.ts';
import { getLang } from '../../texts/language.ts';
import { getItemName } from '../../texts/staffAndItemNames.ts';
import type { TextKey } from '../../texts/texts.ts';

export const ITEM_GRADE_COLOR: Readonly<Record<ItemGrade, string>> = { C: '#8ba0b8', B: '#4a90d9', A: '#e67e22', S: '#f5c518' };

export const ITEM_TYPES: Readonly<Record<ItemType, { readonly label: TextKey; readonly color: string }>> = {
  GENERAL: { label: 'item_type_general', color: '#4a90d9' },
  REGIONAL: { label: 'item_type_regional', color: '#2ecc71' },
  BLUEPRINT: { label: 'item_type_blueprint', color: '#9b59b6' },
  LIMITED: { label: 'item_type_limited', color: '#e74c3c' },
};

/** How each kind of item looks. The names of its image files begin with `picture`. If `picture` is null, `icon` is shown. */
const looks: ValuePerCouponKind<{ readonly icon: string; readonly picture: string | null }> = {
  DISCOUNT: { icon: '🎟️', picture: null },
  FUEL: { icon: '🎟️', picture: 'fuelcost' },
  MAINT_COST: { icon: '🎟️', picture: 'maintenance_cost' },
  MAINT_TIME: { icon: '🎟️', picture: 'maintenance_time' },
  XP_BOOST: { icon: '💊', picture: 'xpbooster' },
  REGIONAL: { icon: '🌍', picture: null },
  BLUEPRINT: { icon: '📜', picture: null },
  LIMITED: { icon: '🏅', picture: null },
};

export const itemIcon = ({ category }: Pick<ItemDefinition, 'category'>): string => looks[category ?? '']?.icon ?? '🎁';

/** Returns the path of the item's picture, or null when an icon or a flag is shown instead. */
export const itemPicture = ({ category, grade }: Pick<ItemDefinition, 'category' | 'grade'>): string | null => {
  const name = looks[category ?? '']?.picture;
  const isKnown = grade === null || Object.hasOwn(ITEM_GRADE_COLOR, grade);
  return name && isKnown ? `/images/icons/item/${name}_${(grade ?? 'C').toLowerCase()}.png` : null;
};

/** Returns the item's name, without the grade at its end if the grade is shown beside the name. */
export const shownItemName = (item: ItemDefinition): string => {
  const name = getItemName(item) ?? '';
  return hasGradeInName[item.category ?? ''] ? stripGradeSuffix(name) : name;
};

/** Splits a blueprint's name into aircraft and part. Returns null for other items, and for names that can't be split. */
export const getBlueprintInventoryLabels = (item: ItemDefinition): ReturnType<typeof getBlueprintDropLabels> =>
  item.item_type === 'BLUEPRINT' ? getBlueprintDropLabels(item.item_id, getItemName(item) ?? '', getLang()) : null;

/** The sets of blueprints, by the aircraft's code. An item belongs to the first set whose code is a part of the item's id. */
const BLUEPRINT_SETS: Readonly<Record<AircraftWithBlueprints, { readonly total: number; readonly baseName: string }>> = {
  C172: { total: 4, baseName: 'Cessna 172' },
  SF50: { total: 4, baseName: 'Vision Jet' },
  PC12: { total: 5, baseName: 'Pilatus PC-12' },
  A320: { total: 8, baseName: 'Airbus A320' },
};

/** Returns the set that a blueprint belongs to, and as `owned` how many different blueprints of this set the player has. */
export const findBlueprintCollectionProgress = (
  item: Pick<ItemDefinition, 'item_id' | 'item_type'>,
  inventory: readonly Pick<ItemDefinition, 'item_id' | 'item_type'>[],
) => {
  const isPartOf = (key: string, { item_id, item_type }: typeof item) =>
    item_type === 'BLUEPRINT' && item_id.toUpperCase().includes(key);
  const [key, set] = Object.entries(BLUEPRINT_SETS).find(([code]) => isPartOf(code, item)) ?? [];
  if (!key || !set) return undefined;
  return { key, ...set, owned: new Set(inventory.filter((each) => isPartOf(key, each)).map(({ item_id }) => item_id)).size };
};
