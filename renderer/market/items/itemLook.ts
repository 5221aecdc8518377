/** How items look: their colours, pictures and words, the same in the shop and in the inventory. */
import { stripGradeSuffix } from '../../../rules/market/itemShop.ts';
import type { ItemDefinition, ItemGrade, ItemType } from '../../../rules/records/items.ts';
import { getLang } from '../../texts/language.ts';
import { getItemName } from '../../texts/recordTexts.ts';
import type { TextKey } from '../../texts/texts.ts';

export const ITEM_GRADE_COLOR: Readonly<Record<ItemGrade, string>> = { C: '#8ba0b8', B: '#4a90d9', A: '#e67e22', S: '#f5c518' };

export const ITEM_TYPES: Readonly<Record<ItemType, { readonly label: TextKey; readonly color: string }>> = {
  GENERAL: { label: 'item_type_general', color: '#4a90d9' },
  REGIONAL: { label: 'item_type_regional', color: '#2ecc71' },
  BLUEPRINT: { label: 'item_type_blueprint', color: '#9b59b6' },
  LIMITED: { label: 'item_type_limited', color: '#e74c3c' },
};

const ITEM_ICON: Readonly<Record<string, string>> = {
  DISCOUNT: '🎟️',
  FUEL: '🎟️',
  MAINT_COST: '🎟️',
  MAINT_TIME: '🎟️',
  XP_BOOST: '💊',
  REGIONAL: '🌍',
  BLUEPRINT: '📜',
  LIMITED: '🏅',
};

export const itemIcon = ({ category }: Pick<ItemDefinition, 'category'>): string => ITEM_ICON[category ?? ''] ?? '🎁';

const pictureNames: Readonly<Record<string, string>> = {
  XP_BOOST: 'xpbooster',
  MAINT_TIME: 'maintenance_time',
  MAINT_COST: 'maintenance_cost',
  FUEL: 'fuelcost',
};

/** Null: a sign or a flag stands for it. */
export const itemPicture = ({ category, grade }: Pick<ItemDefinition, 'category' | 'grade'>): string | null => {
  const name = pictureNames[category ?? ''];
  const isKnown = grade === null || Object.hasOwn(ITEM_GRADE_COLOR, grade);
  return name && isKnown ? `/images/icons/item/${name}_${(grade ?? 'C').toLowerCase()}.png` : null;
};

const withoutGrade: readonly (string | null)[] = ['MAINT_TIME', 'MAINT_COST', 'FUEL'];

/** Without the grade where that is shown beside it. */
export const shownItemName = (item: ItemDefinition): string => {
  const name = getItemName(item) ?? '';
  return withoutGrade.includes(item.category) ? stripGradeSuffix(name) : name;
};

const BLUEPRINT_AIRCRAFT_NAMES = {
  A320: { ko: 'A320neo', en: 'A320neo', ja: 'A320neo' },
  C172: { ko: '세스나', en: 'Cessna', ja: 'セスナ' },
  PC12: { ko: 'PC-12', en: 'PC-12', ja: 'PC-12' },
  SF50: { ko: '비전젯 G2', en: 'Vision Jet G2', ja: 'ビジョンジェット G2' },
} as const;
const BLUEPRINT_SUFFIX = { ko: ' 도면', en: ' Blueprint', ja: '設計図' } as const;

const isBlueprintCode = (code: string): code is keyof typeof BLUEPRINT_AIRCRAFT_NAMES =>
  Object.hasOwn(BLUEPRINT_AIRCRAFT_NAMES, code);

/** A blueprint's name in its two parts; null where it has no such parts. */
export const getBlueprintInventoryLabels = (
  item: ItemDefinition,
): { readonly aircraftName: string; readonly partName: string } | null => {
  const code = item.item_type === 'BLUEPRINT' ? (/^ITM_BP_([^_]+)_/.exec(item.item_id)?.[1] ?? '') : '';
  if (!isBlueprintCode(code)) return null;
  const aircraftName = BLUEPRINT_AIRCRAFT_NAMES[code][getLang()];
  const name = getItemName(item) ?? '';
  const rest = name.startsWith(aircraftName) ? name.slice(aircraftName.length) : name;
  const suffix = BLUEPRINT_SUFFIX[getLang()];
  const partName = (rest.endsWith(suffix) ? rest.slice(0, -suffix.length) : rest).trim();
  return partName ? { aircraftName, partName } : null;
};

/** In the order in which they are looked for. */
const BLUEPRINT_SETS = [
  { key: 'C172', total: 4, baseName: 'Cessna 172' },
  { key: 'SF50', total: 4, baseName: 'Vision Jet' },
  { key: 'PC12', total: 5, baseName: 'Pilatus PC-12' },
  { key: 'A320', total: 8, baseName: 'Airbus A320' },
] as const;

/** The set to which a blueprint belongs, and how many of its kinds the player has. Two of one kind count once. */
export const findBlueprintSet = (
  item: Pick<ItemDefinition, 'item_id' | 'item_type'>,
  inventory: readonly Pick<ItemDefinition, 'item_id' | 'item_type'>[],
) => {
  const isPartOf = (key: string, { item_id, item_type }: typeof item) =>
    item_type === 'BLUEPRINT' && item_id.toUpperCase().includes(key);
  const set = BLUEPRINT_SETS.find(({ key }) => isPartOf(key, item));
  return (
    set && { ...set, owned: new Set(inventory.filter((each) => isPartOf(set.key, each)).map(({ item_id }) => item_id)).size }
  );
};
