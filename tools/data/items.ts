/** Every item of the game: coupons, discounts, blueprints, and what the regions of the world are known for. */
import type { ItemDefinition } from '../../rules/records/items.ts';

/** Korean, English, Japanese. */
type Texts = readonly [string, string, string];

const texts = (name: Texts, description: Texts) => ({
  name_kr: name[0],
  name_en: name[1],
  name_jp: name[2],
  description: description[0],
  description_en: description[1],
  description_jp: description[2],
});

const coupon = (
  id: string,
  category: string,
  grade: ItemDefinition['grade'],
  effect: string,
  value: number,
  weight: number,
  name: Texts,
  description: Texts,
): ItemDefinition => ({
  item_id: id,
  item_type: 'GENERAL',
  category,
  grade,
  region_code: null,
  buy_price: 0,
  sell_price: 0,
  effect_type: effect,
  effect_value: value,
  drop_weight: weight,
  in_use: 1,
  ...texts(name, description),
});

const speciality = (region: string, price: number, weight: number, name: Texts, description: Texts): ItemDefinition => ({
  item_id: `ITM_REG_${region}`,
  item_type: 'REGIONAL',
  category: 'REGIONAL',
  grade: null,
  region_code: region,
  buy_price: null,
  sell_price: price,
  effect_type: null,
  effect_value: null,
  drop_weight: weight,
  in_use: 1,
  ...texts(name, description),
});

const blueprint = (id: string, name: Texts, description: Texts): ItemDefinition => ({
  item_id: `ITM_BP_${id}`,
  item_type: 'BLUEPRINT',
  category: 'BLUEPRINT',
  grade: null,
  region_code: null,
  buy_price: null,
  sell_price: null,
  effect_type: null,
  effect_value: null,
  drop_weight: 0,
  in_use: 1,
  ...texts(name, description),
});

export const items: readonly ItemDefinition[] = [
  coupon(
    'ITM_FUEL_C',
    'FUEL',
    'C',
    'FUEL_DISCOUNT',
    0.05,
    50,
    ['연료 쿠폰 C', 'Fuel Coupon C', '燃料クーポン C'],
    [
      '다음 비행의 연료비가 5% 줄어듭니다.',
      'Takes 5% off the fuel bill of the next flight.',
      '次のフライトの燃料費が5%安くなります。',
    ],
  ),
  coupon(
    'ITM_MAINT_COST_C',
    'MAINT_COST',
    'C',
    'MAINT_COST_DISCOUNT',
    0.05,
    50,
    ['정비비 쿠폰 C', 'Maintenance Cost Coupon C', '整備費クーポン C'],
    ['정비 비용이 5% 줄어듭니다.', 'Takes 5% off the price of one maintenance.', '整備費用が5%安くなります。'],
  ),
  coupon(
    'ITM_MAINT_TIME_C',
    'MAINT_TIME',
    'C',
    'MAINT_TIME_DISCOUNT',
    0.1,
    50,
    ['정비 시간 쿠폰 C', 'Maintenance Time Coupon C', '整備時間クーポン C'],
    ['정비 시간이 10% 짧아집니다.', 'Shortens one maintenance by 10%.', '整備時間が10%短くなります。'],
  ),
  coupon(
    'ITM_XP_C',
    'XP_BOOST',
    'C',
    'XP_BOOST',
    1.2,
    50,
    ['경험치 부스터 C', 'XP Booster C', '経験値ブースター C'],
    [
      '다음 비행의 경험치가 1.2배가 됩니다.',
      'The next flight earns 1.2 times the experience.',
      '次のフライトの経験値が1.2倍になります。',
    ],
  ),
  coupon(
    'ITM_DISC_SINGLE_PISTON_C',
    'DISCOUNT',
    'C',
    'DISCOUNT_AIRCRAFT',
    0.03,
    50,
    ['단발기 할인권', 'Single Piston Discount', '単発機割引券'],
    ['단발 피스톤기를 살 때 3% 할인됩니다.', '3% off a new single piston aircraft.', '単発ピストン機の購入が3%引きになります。'],
  ),
  blueprint(
    'C172_ENGINE',
    ['세스나 엔진 도면', 'Cessna Engine Blueprint', 'セスナエンジン設計図'],
    [
      '네 개의 실린더가 빼곡히 그려져 있습니다.',
      'Four cylinders, drawn to the last bolt.',
      '4つのシリンダーが細部まで描かれている。',
    ],
  ),
  speciality(
    'KR',
    900,
    100,
    ['개성 인삼', 'Korean Ginseng', '高麗人参'],
    [
      '여섯 해를 기다려야 제대로 여뭅니다.',
      'Six years in the ground before it is ready.',
      '育つまでに六年かかる、待つ価値のある根。',
    ],
  ),
  speciality(
    'JP',
    850,
    100,
    ['우지 말차', 'Uji Matcha', '宇治抹茶'],
    [
      '맷돌로 한 시간을 갈아야 겨우 한 줌.',
      'An hour at the stone mill for a single handful.',
      '石臼で一時間挽いて、ようやくひとつかみ。',
    ],
  ),
  speciality(
    'AK',
    950,
    100,
    ['훈제 홍연어', 'Smoked Sockeye Salmon', '紅鮭のスモーク'],
    ['오리나무 연기로 천천히 익혔습니다.', 'Slow-smoked over alder wood.', 'ハンノキの煙でじっくり燻した一品。'],
  ),
];
