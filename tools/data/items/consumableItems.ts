/** Coupons, boosters and aircraft vouchers: what a player uses up to save money or time, or to learn faster. */
import { type CouponKind, couponKinds, type ItemDefinition, type ItemGrade } from '../../../rules/records/items.ts';

type Texts = Pick<ItemDefinition, 'name_kr' | 'name_en' | 'name_jp' | 'description' | 'description_en' | 'description_jp'>;
type ByGrade = Readonly<Record<ItemGrade, number>>;

const grades: readonly ItemGrade[] = ['C', 'B', 'A', 'S'];
const dropWeights: ByGrade = { C: 60, B: 27, A: 10, S: 3 };

const item = (id: string, category: CouponKind, grade: ItemGrade, value: number, texts: Texts): ItemDefinition => ({
  item_id: `ITM_${id}_${grade}`,
  item_type: 'GENERAL',
  category,
  grade,
  region_code: null,
  // 0 means that the price depends on the item's grade.
  buy_price: 0,
  sell_price: 0,
  effect_type: couponKinds[category],
  effect_value: value,
  drop_weight: dropWeights[grade],
  in_use: 1,
  ...texts,
});

const percent = (share: number) => `${Math.round(share * 100)}%`;

// The names of fuel, maintenance and express coupons must end in the grade, because the screens cut it off there.

const fuelSaved: ByGrade = { C: 0.05, B: 0.1, A: 0.2, S: 0.35 };
const fuelCoupon = (grade: ItemGrade) => {
  const off = percent(fuelSaved[grade]);
  return item('FUEL', 'FUEL', grade, fuelSaved[grade], {
    name_kr: `연료 쿠폰 ${grade}`,
    name_en: `Fuel Coupon ${grade}`,
    name_jp: `燃料クーポン ${grade}`,
    description: `비행 한 번의 연료비를 ${off} 깎아 줍니다.`,
    description_en: `Takes ${off} off the fuel bill for one flight.`,
    description_jp: `フライト1回分の燃料費が${off}引きになります。`,
  });
};

const maintenanceCostSaved: ByGrade = { C: 0.05, B: 0.1, A: 0.2, S: 0.35 };
const maintenanceCoupon = (grade: ItemGrade) => {
  const off = percent(maintenanceCostSaved[grade]);
  return item('MAINT_COST', 'MAINT_COST', grade, maintenanceCostSaved[grade], {
    name_kr: `정비비 쿠폰 ${grade}`,
    name_en: `Maintenance Coupon ${grade}`,
    name_jp: `整備費クーポン ${grade}`,
    description: `정비 한 번의 비용을 ${off} 깎아 줍니다.`,
    description_en: `Takes ${off} off the cost of one maintenance job.`,
    description_jp: `整備1回分の費用が${off}引きになります。`,
  });
};

const maintenanceTimeSaved: ByGrade = { C: 0.1, B: 0.2, A: 0.3, S: 0.45 };
const expressMaintenance = (grade: ItemGrade) => {
  const off = percent(maintenanceTimeSaved[grade]);
  return item('MAINT_TIME', 'MAINT_TIME', grade, maintenanceTimeSaved[grade], {
    name_kr: `급행 정비권 ${grade}`,
    name_en: `Express Maintenance ${grade}`,
    name_jp: `特急整備券 ${grade}`,
    description: `정비 한 번에 걸리는 시간을 ${off} 줄여 줍니다.`,
    description_en: `Cuts the time for one maintenance job by ${off}.`,
    description_jp: `整備1回の所要時間が${off}短くなります。`,
  });
};

const experienceFactors: ByGrade = { C: 1.2, B: 1.4, A: 1.7, S: 2 };
const experienceBooster = (grade: ItemGrade) =>
  item('XP_BOOST', 'XP_BOOST', grade, experienceFactors[grade], {
    name_kr: 'XP 부스터',
    name_en: 'XP Booster',
    name_jp: 'XPブースター',
    description: `비행 한 번으로 얻는 경험치가 ${experienceFactors[grade]}배가 됩니다.`,
    description_en: `Multiplies the XP from one flight by ${experienceFactors[grade]}.`,
    description_jp: `フライト1回で得る経験値が${experienceFactors[grade]}倍になります。`,
  });

/**
 * A voucher that makes the purchase of one new aircraft cheaper. `category` is written as in item ids. `typicalPrice` is the
 * price of an ordinary aircraft of that category.
 */
type Voucher = Readonly<{
  category: string;
  ko: string;
  en: string;
  one: string;
  ja: string;
  typicalPrice: number;
  saved: ByGrade;
}>;

// biome-ignore format: a table is read by its columns
const vouchers: readonly Voucher[] = [
  { category: 'SINGLE_PISTON', ko: '단발 피스톤기', en: 'Single Piston', one: 'single-engine piston aircraft', ja: '単発ピストン機',   typicalPrice:     80_000, saved: { C: 0.03, B: 0.06, A: 0.1,  S: 0.15 } },
  { category: 'MULTI_PISTON',  ko: '다발 피스톤기', en: 'Multi Piston',  one: 'multi-engine piston aircraft',  ja: '多発ピストン機',   typicalPrice:    240_000, saved: { C: 0.03, B: 0.06, A: 0.1,  S: 0.15 } },
  { category: 'TURBOPROP',     ko: '터보프롭기',    en: 'Turboprop',     one: 'turboprop',                     ja: 'ターボプロップ機', typicalPrice:    800_000, saved: { C: 0.02, B: 0.05, A: 0.08, S: 0.12 } },
  { category: 'JET',           ko: '제트기',        en: 'Jet',           one: 'jet',                           ja: 'ジェット機',       typicalPrice:  1_800_000, saved: { C: 0.02, B: 0.04, A: 0.07, S: 0.1  } },
  { category: 'AIRLINER',      ko: '에어라이너',    en: 'Airliner',      one: 'airliner',                      ja: 'エアライナー',     typicalPrice: 60_000_000, saved: { C: 0.01, B: 0.02, A: 0.04, S: 0.06 } },
];

const aircraftVoucher = ({ category, ko, en, one, ja, typicalPrice, saved }: Voucher, grade: ItemGrade): ItemDefinition => {
  const off = percent(saved[grade]);
  const texts = {
    name_kr: `${ko} 할인권`,
    name_en: `${en} Voucher`,
    name_jp: `${ja}割引券`,
    description: `새 ${ko} 한 대를 살 때 값을 ${off} 깎아 줍니다.`,
    description_en: `Takes ${off} off the price of one new ${one}.`,
    description_jp: `新造の${ja}を1機、${off}引きで購入できます。`,
  };
  return {
    ...item(`DISC_${category}`, 'DISCOUNT', grade, saved[grade], texts),
    // A voucher costs two fifths of what it saves. The usual price for its grade would be far too low: a voucher for an airliner
    // saves hundreds of times that price.
    buy_price: Math.round(typicalPrice * saved[grade] * 0.4),
  };
};

export const consumableItems: readonly ItemDefinition[] = [
  ...grades.map(fuelCoupon),
  ...grades.map(maintenanceCoupon),
  ...grades.map(expressMaintenance),
  ...grades.map(experienceBooster),
  ...vouchers.flatMap((voucher) => grades.map((grade) => aircraftVoucher(voucher, grade))),
];
