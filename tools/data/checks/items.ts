/** Checks what the rules of the game take for granted about items. */
import { CRAFT_DEFS } from '../../../rules/fleet/aircraftCrafting.ts';
import { getBlueprintDropLabels } from '../../../rules/flight/itemsFoundOnMission.ts';
import { getItemBuyPrice, getSellPrice, hasGradeInName, stripGradeSuffix } from '../../../rules/market/itemShop.ts';
import { couponKinds, type ItemDefinition, type ValuePerCouponKind } from '../../../rules/records/items.ts';
import { type Check, checkEveryRow, checkWholeTable, noDuplicates, type Rule } from './rule.ts';

const namesOf = (row: ItemDefinition) => [row.name_kr, row.name_en, row.name_jp];
const textsOf = (row: ItemDefinition) => [...namesOf(row), row.description, row.description_en, row.description_jp];

const effectOf: ValuePerCouponKind<string> = couponKinds;
const isModest = ({ effect_type, effect_value }: ItemDefinition) => {
  const value = effect_value ?? 0;
  return effect_type === 'XP_BOOST' ? value > 1 && value <= 2 : value > 0 && value < 0.5;
};

/** Whether the names end in the grade, which the screens cut off. */
const endsInGrade = (row: ItemDefinition) => namesOf(row).every((name) => name === `${stripGradeSuffix(name)} ${row.grade}`);

const hasLabels = ({ item_id, name_kr, name_en, name_jp }: ItemDefinition) =>
  getBlueprintDropLabels(item_id, name_kr, 'ko') !== null &&
  getBlueprintDropLabels(item_id, name_en, 'en') !== null &&
  getBlueprintDropLabels(item_id, name_jp, 'ja') !== null;

const isGeneral = ({ item_type }: ItemDefinition) => item_type === 'GENERAL';
const isRegional = ({ item_type }: ItemDefinition) => item_type === 'REGIONAL';

const rules: readonly Rule<ItemDefinition>[] = [
  ['have an item id', (row) => row.item_id.startsWith('ITM_')],
  ['have names and descriptions in three languages', (row) => textsOf(row).every((text) => text.trim() !== '')],
  ['cost more than a shop pays for it', (row) => getItemBuyPrice(row) > getSellPrice(row)],
  ['have a weight for drops', (row) => row.drop_weight >= 0],
  ['have the effect of its category', (row) => !isGeneral(row) || row.effect_type === effectOf[row.category ?? '']],
  ['save less than half, or at most double experience', (row) => !isGeneral(row) || isModest(row)],
  ['end its names in a blank and the grade', (row) => !hasGradeInName[row.category ?? ''] || endsInGrade(row)],
  ['be fit for sale', (row) => !isRegional(row) || getSellPrice(row) > 0],
  ['be named by aircraft and part', (row) => row.item_type !== 'BLUEPRINT' || hasLabels(row)],
];

const drops = (row: ItemDefinition) => row.in_use === 1 && row.drop_weight > 0;

/** Whether each grade of this kind of item has a stronger effect than the next lower grade. */
const isGraded = (rows: readonly ItemDefinition[], kind: string) => {
  const effects = ['C', 'B', 'A', 'S'].map(
    (grade) => rows.find(({ item_id }) => item_id === `ITM_${kind}_${grade}`)?.effect_value,
  );
  return effects.every((effect, index) => (effect ?? 0) > (effects[index - 1] ?? 0));
};
/** The kinds of discount vouchers, as item ids name them: one for each category of aircraft. */
const discounts = ['SINGLE_PISTON', 'MULTI_PISTON', 'TURBOPROP', 'JET', 'AIRLINER'].map((category) => `DISC_${category}`);

const idOf = (row: ItemDefinition) => row.item_id;

/** `regions` are those with airports: ISO codes, and "AK" for Alaska. */
export const itemChecks = (regions: readonly string[]): readonly Check<ItemDefinition>[] => [
  checkEveryRow(idOf, rules),
  noDuplicates(idOf, 'an id', idOf),
  checkWholeTable(
    [...Object.keys(couponKinds).filter((kind) => kind !== 'DISCOUNT'), ...discounts],
    'have four grades, each better than the last',
    isGraded,
  ),
  checkWholeTable(Object.keys(couponKinds), 'drop', (rows, category) =>
    rows.some((row) => row.category === category && drops(row)),
  ),
  checkWholeTable(regions, 'have a speciality', (rows, region) => rows.some((row) => row.region_code === region && drops(row))),
  checkWholeTable(
    CRAFT_DEFS.flatMap(({ blueprints }) => blueprints),
    'be there, as an aircraft is built from it',
    (rows, id) => rows.some(({ item_id }) => item_id === id),
  ),
  checkWholeTable(
    ['A320'],
    'have eight blueprints',
    (rows) => rows.filter(({ item_id }) => item_id.startsWith('ITM_BP_A320_')).length === 8,
  ),
];
