import { expect, test } from 'vitest';
import { getBlueprintDropLabels, resolveRegionCode, rollItemDrop } from './itemsFoundOnMission.ts';

const item = (item_id: string, kind: object) =>
  ({ item_id, item_type: 'GENERAL', category: null, region_code: null, drop_weight: 1, in_use: 1, ...kind }) as const;
const catalogue = [
  item('alaska', { item_type: 'REGIONAL', region_code: 'AK' }),
  item('states', { item_type: 'REGIONAL', region_code: 'US' }),
  item('retired', { category: 'FUEL', in_use: 0 }),
  item('fuel', { category: 'FUEL' }),
  item('time', { category: 'MAINT_TIME' }),
  item('xp rare', { category: 'XP_BOOST', drop_weight: 1 }),
  item('xp', { category: 'XP_BOOST', drop_weight: 3 }),
];
const alaska = { isoCountry: 'US', isoRegion: 'US-AK' };

test.each([
  { name: 'a regional and a general item', rolls: [0.49, 0, 0.1, 0], drops: ['alaska', 'fuel'] },
  { name: 'no item', rolls: [0.5, 0.45], drops: [] },
  {
    name: 'skills and level raise the chances',
    rolls: [0.59, 0, 0.3, 0],
    bonuses: { p05: 0.1, p04: 0.2, level: 0.1 },
    drops: ['alaska', 'time'],
  },
  {
    name: "no regional item, because the country isn't known",
    rolls: [0, 0.1, 0],
    arrival: { isoCountry: null, isoRegion: null },
    drops: ['fuel'],
  },
  { name: 'a rare item, chosen despite its small weight', rolls: [0.9, 0.3, 0.25], drops: ['xp rare'] },
  { name: 'a common item, chosen by its large weight', rolls: [0.9, 0.3, 0.26], drops: ['xp'] },
  { name: 'no item, because the catalogue has none of the chosen kind', rolls: [0.9, 0.4], drops: [] },
])(
  'the items that the player gets for a flight are chosen at random: $name',
  ({ rolls, drops, bonuses = {}, arrival = alaska }) => {
    const left = [...rolls];
    const rng = () => left.shift() ?? Number.NaN;
    expect(rollItemDrop(arrival, bonuses, catalogue, rng)).toEqual(drops);
    expect(left).toEqual([]);
  },
);

test('Alaska has items of its own, unlike the other states of the USA', () => {
  expect(resolveRegionCode('US', 'US-AK')).toBe('AK');
  expect(resolveRegionCode('US', 'US-CA')).toBe('US');
  expect(resolveRegionCode('KR', 'KR-11')).toBe('KR');
});

test.each([
  ['ITM_BP_C172_ENGINE', 'Cessna Engine Blueprint', 'en', { aircraftName: 'Cessna', partName: 'Engine' }],
  ['ITM_BP_SF50_WING', 'ビジョンジェット G2 主翼設計図', 'ja', { aircraftName: 'ビジョンジェット G2', partName: '主翼' }],
  ['ITM_BP_C172_ENGINE', 'Cessna Blueprint', 'en', null],
  ['ITM_BP_B747_ENGINE', 'Jumbo Engine Blueprint', 'en', null],
] as const)(
  "a blueprint's name is split into the names of the aircraft and its part (id: %s, name: %s, language: %s)",
  (id, name, language, labels) => {
    expect(getBlueprintDropLabels(id, name, language)).toEqual(labels);
  },
);
