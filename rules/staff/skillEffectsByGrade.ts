/**
 * The values of every skill, by role, skill and the employee's grade. Most values are fractions: 0.05 is 5 %. The others are
 * numbers of mission slots (D03), unofficial missions (D10), nautical miles (D0P), aircraft (H09) and points of reputation (P16).
 * D09 is the lowest load factor that a mission can have, not an increase.
 */
import type { EmployeeGrade, EmployeeRole } from '../records/staff.ts';

export interface GradeEnhancement {
  /** At level 1, before any promotion. */
  readonly baseValue: number;
  /** What each promotion adds to the value at level 1. */
  readonly tier1Delta: number;
  readonly tier2Delta: number;
  readonly tier3Delta: number;
  readonly tier4Delta: number;
  /** At level 50 after the fourth promotion. */
  readonly tier4Cap50: number;
}

export interface SkillEnhancement {
  readonly skillId: string;
  readonly category: EmployeeRole;
  readonly nameKr: string;
  readonly nameEn: string;
  readonly nameJp: string;
  /** Grades for which the skill doesn't exist are missing. */
  readonly grades: { readonly [grade in EmployeeGrade]?: GradeEnhancement };
}

type SkillTable = Readonly<Record<string, SkillEnhancement>>;

/** The values of a `GradeEnhancement`, in the order of its fields. */
type Values = readonly [number, number, number, number, number, number];
type Rows = Readonly<
  Record<string, { readonly names: readonly [string, string, string] } & { readonly [grade in EmployeeGrade]?: Values }>
>;

const gradeEnhancement = ([baseValue, tier1Delta, tier2Delta, tier3Delta, tier4Delta, tier4Cap50]: Values): GradeEnhancement => ({
  baseValue,
  tier1Delta,
  tier2Delta,
  tier3Delta,
  tier4Delta,
  tier4Cap50,
});

const skillTable = (category: EmployeeRole, rows: Rows): SkillTable =>
  Object.fromEntries(
    Object.entries(rows).map(([skillId, { names, ...values }]) => {
      const [nameKr, nameEn, nameJp] = names;
      const grades = Object.fromEntries(Object.entries(values).map(([grade, row]) => [grade, gradeEnhancement(row)]));
      return [skillId, { skillId, category, nameKr, nameEn, nameJp, grades }];
    }),
  );

const pilotContinentReward = {
  C: [0.05, 0.02, 0.02, 0.03, 0.03, 0.2],
  R: [0.07, 0.03, 0.03, 0.04, 0.04, 0.3],
  SR: [0.1, 0.04, 0.04, 0.05, 0.05, 0.35],
  SSR: [0.15, 0.05, 0.06, 0.07, 0.08, 0.5],
} as const;

const dispatcherContinentReward = {
  R: [0.05, 0.02, 0.02, 0.03, 0.03, 0.2],
  SR: [0.08, 0.02, 0.03, 0.03, 0.04, 0.3],
  SSR: [0.12, 0.03, 0.04, 0.05, 0.06, 0.4],
} as const;

const PILOT_SKILL_ENHANCEMENT = skillTable('PILOT', {
  P01: {
    names: ['연료비 절감', 'Fuel Cost Reduction', '燃料費削減'],
    C: [0.01, 0.01, 0.01, 0.02, 0.03, 0.15],
    R: [0.03, 0.02, 0.02, 0.02, 0.04, 0.2],
    SR: [0.05, 0.03, 0.03, 0.03, 0.05, 0.3],
    SSR: [0.1, 0.05, 0.05, 0.05, 0.07, 0.5],
  },
  P02: {
    names: ['의뢰 보상 증가', 'Contract Reward Increase', '依頼報酬増加'],
    C: [0.01, 0.01, 0.01, 0.01, 0.02, 0.1],
    R: [0.02, 0.01, 0.01, 0.01, 0.02, 0.12],
    SR: [0.05, 0.02, 0.02, 0.02, 0.03, 0.2],
    SSR: [0.1, 0.03, 0.03, 0.04, 0.05, 0.4],
  },
  P0P: {
    names: ['의뢰 보상 증가(패시브)', 'Contract Reward Boost', '依頼報酬増加'],
    C: [0.01, 0.01, 0.01, 0.01, 0.02, 0.1],
    R: [0.03, 0.02, 0.02, 0.02, 0.03, 0.18],
    SR: [0.05, 0.02, 0.03, 0.04, 0.05, 0.3],
    SSR: [0.1, 0.03, 0.05, 0.07, 0.1, 0.5],
  },
  P10: {
    names: ['화물 의뢰 보상 증가', 'Cargo Contract Reward Up', '貨物依頼報酬増加'],
    C: [0.02, 0.02, 0.02, 0.02, 0.03, 0.15],
    R: [0.05, 0.03, 0.03, 0.03, 0.04, 0.25],
    SR: [0.1, 0.04, 0.04, 0.05, 0.06, 0.4],
    SSR: [0.15, 0.05, 0.05, 0.06, 0.07, 0.5],
  },
  P11: {
    names: ['여객 의뢰 보상 증가', 'PAX Contract Reward Up', '旅客依頼報酬増加'],
    C: [0.02, 0.02, 0.02, 0.02, 0.03, 0.15],
    R: [0.05, 0.03, 0.03, 0.03, 0.04, 0.25],
    SR: [0.1, 0.04, 0.04, 0.05, 0.06, 0.4],
    SSR: [0.15, 0.05, 0.05, 0.06, 0.07, 0.5],
  },
  P17: {
    names: ['단발기 의뢰 보상 증가', 'Single Engine Contract Reward Up', '単発機依頼報酬増加'],
    C: [0.05, 0.02, 0.03, 0.04, 0.05, 0.25],
    R: [0.1, 0.03, 0.04, 0.05, 0.06, 0.35],
    SR: [0.15, 0.05, 0.06, 0.07, 0.08, 0.5],
    SSR: [0.3, 0.06, 0.07, 0.08, 0.1, 0.7],
  },
  P18: {
    names: ['다발기 의뢰 보상 증가', 'Multi Engine Contract Reward Up', '多発機依頼報酬増加'],
    C: [0.03, 0.02, 0.03, 0.03, 0.04, 0.2],
    R: [0.05, 0.03, 0.04, 0.05, 0.06, 0.3],
    SR: [0.08, 0.04, 0.05, 0.06, 0.07, 0.4],
    SSR: [0.1, 0.05, 0.06, 0.07, 0.08, 0.5],
  },
  P19: {
    names: ['제트항공기 의뢰 보상 증가', 'Jet Aircraft Contract Reward Up', 'ジェット機依頼報酬増加'],
    C: [0.01, 0.01, 0.01, 0.01, 0.01, 0.2],
    R: [0.05, 0.03, 0.04, 0.05, 0.06, 0.3],
    SR: [0.08, 0.04, 0.05, 0.06, 0.07, 0.4],
    SSR: [0.1, 0.05, 0.06, 0.07, 0.08, 0.5],
  },
  P21: {
    names: ['에어라이너 의뢰 보상 증가', 'Airliner Contract Reward Up', 'エアライナー依頼報酬増加'],
    C: [0.01, 0.01, 0.01, 0.01, 0.01, 0.1],
    R: [0.02, 0.01, 0.01, 0.02, 0.02, 0.12],
    SR: [0.05, 0.02, 0.03, 0.04, 0.05, 0.3],
    SSR: [0.1, 0.05, 0.05, 0.06, 0.08, 0.45],
  },
  P22: { names: ['아프리카 의뢰 보상 증가', 'Africa Contract Reward Up', 'アフリカ依頼報酬増加'], ...pilotContinentReward },
  P23: { names: ['아시아 의뢰 보상 증가', 'Asia Contract Reward Up', 'アジア依頼報酬増加'], ...pilotContinentReward },
  P24: { names: ['유럽 의뢰 보상 증가', 'Europe Contract Reward Up', 'ヨーロッパ依頼報酬増加'], ...pilotContinentReward },
  P25: { names: ['북미 의뢰 보상 증가', 'North America Contract Reward Up', '北米依頼報酬増加'], ...pilotContinentReward },
  P26: { names: ['오세아니아 의뢰 보상 증가', 'Oceania Contract Reward Up', 'オセアニア依頼報酬増加'], ...pilotContinentReward },
  P27: { names: ['남미 의뢰 보상 증가', 'South America Contract Reward Up', '南米依頼報酬増加'], ...pilotContinentReward },
  P03: {
    names: ['의뢰수행시간 단축(직원)', 'Flight Time Reduction (Staff)', '飛行時間短縮（スタッフ）'],
    R: [0.05, 0.01, 0.01, 0.01, 0.01, 0.15],
    SR: [0.07, 0.02, 0.02, 0.02, 0.02, 0.2],
    SSR: [0.1, 0.03, 0.03, 0.03, 0.03, 0.3],
  },
  P04: {
    names: ['일반 아이템 획득률 증가', 'General Item Drop Rate Up', '一般アイテム獲得率増加'],
    R: [0.03, 0.01, 0.01, 0.01, 0.01, 0.1],
    SR: [0.05, 0.01, 0.01, 0.02, 0.02, 0.15],
    SSR: [0.07, 0.02, 0.02, 0.02, 0.02, 0.2],
  },
  P05: {
    names: ['특산품 아이템 획득률 증가', 'Regional Item Drop Rate Up', '特産品アイテム獲得率増加'],
    R: [0.03, 0.01, 0.01, 0.01, 0.01, 0.1],
    SR: [0.05, 0.01, 0.01, 0.02, 0.02, 0.15],
    SSR: [0.07, 0.02, 0.02, 0.02, 0.02, 0.2],
  },
  P12: {
    names: ['VIP 의뢰 보상 증가', 'VIP Contract Reward Up', 'VIP依頼報酬増加'],
    R: [0.05, 0.01, 0.01, 0.02, 0.02, 0.15],
    SR: [0.07, 0.02, 0.02, 0.02, 0.03, 0.2],
    SSR: [0.1, 0.02, 0.02, 0.04, 0.05, 0.3],
  },
  P13: {
    names: ['악천후 의뢰 보상 증가', 'Bad Weather Contract Reward Up', '悪天候依頼報酬増加'],
    R: [0.05, 0.02, 0.02, 0.03, 0.03, 0.2],
    SR: [0.1, 0.03, 0.03, 0.04, 0.05, 0.3],
    SSR: [0.15, 0.04, 0.04, 0.05, 0.06, 0.4],
  },
  P15: {
    names: ['밀수 의뢰 보상 증가', 'Smuggling Contract Reward Up', '密輸依頼報酬増加'],
    R: [0.03, 0.02, 0.02, 0.02, 0.03, 0.2],
    SR: [0.05, 0.03, 0.03, 0.03, 0.04, 0.25],
    SSR: [0.07, 0.04, 0.04, 0.05, 0.06, 0.35],
  },
  P20: {
    names: ['터보프롭 의뢰 보상 증가', 'Turboprop Contract Reward Up', 'ターボプロップ機依頼報酬増加'],
    R: [0.05, 0.03, 0.04, 0.05, 0.06, 0.3],
    SR: [0.08, 0.04, 0.05, 0.06, 0.07, 0.4],
    SSR: [0.1, 0.05, 0.06, 0.07, 0.08, 0.5],
  },
  P06: {
    names: ['도면 아이템 획득률 증가', 'Blueprint Drop Rate Up', '設計図アイテム獲得率増加'],
    SR: [0.05, 0.02, 0.02, 0.02, 0.02, 0.2],
    SSR: [0.1, 0.03, 0.03, 0.03, 0.03, 0.3],
  },
  P07: {
    names: ['의뢰 보상 2배 확률', 'Contract Reward 2x Chance', '依頼報酬2倍確率'],
    SR: [0.03, 0.02, 0.02, 0.02, 0.02, 0.15],
    SSR: [0.07, 0.03, 0.03, 0.03, 0.03, 0.25],
  },
  P09: {
    names: ['착륙 기준 완화', 'Landing Grade Tolerance', '着陸基準緩和'],
    SR: [0.03, 0.01, 0.01, 0.02, 0.02, 0.12],
    SSR: [0.05, 0.02, 0.02, 0.03, 0.03, 0.2],
  },
  P14: {
    names: ['밀수 의뢰 발각 확률 감소', 'Smuggling Detection Rate Down', '密輸依頼発覚確率減少'],
    SSR: [0.05, 0.02, 0.02, 0.03, 0.03, 0.2],
  },
  P16: {
    names: ['의뢰 완료시 회사평판 증가', 'Reputation Gain on Completion', '依頼完了時評判増加'],
    SR: [0.02, 0.01, 0.01, 0.01, 0.01, 0.1],
    SSR: [0.05, 0.02, 0.02, 0.03, 0.03, 0.2],
  },
});

const DISPATCHER_SKILL_ENHANCEMENT = skillTable('DISPATCHER', {
  D01: {
    names: ['직원 의뢰 비행 시간 단축', 'Staff Flight Time Reduction', 'スタッフ飛行時間短縮'],
    C: [0.01, 0.01, 0.01, 0.01, 0.01, 0.07],
    R: [0.02, 0.01, 0.01, 0.02, 0.03, 0.13],
    SR: [0.03, 0.02, 0.02, 0.03, 0.04, 0.2],
    SSR: [0.05, 0.02, 0.03, 0.04, 0.05, 0.3],
  },
  D02: {
    names: ['의뢰 보상 증가', 'Contract Reward Increase', '依頼報酬増加'],
    C: [0.03, 0.01, 0.01, 0.01, 0.01, 0.1],
    R: [0.05, 0.01, 0.01, 0.02, 0.02, 0.15],
    SR: [0.08, 0.02, 0.02, 0.03, 0.03, 0.25],
    SSR: [0.12, 0.02, 0.03, 0.03, 0.05, 0.3],
  },
  D03: {
    names: ['의뢰 슬롯 증가', 'Contract Slot Increase', '依頼スロット増加'],
    C: [1, 1, 1, 1, 1, 7],
    R: [2, 1, 1, 1, 1, 8],
    SR: [4, 1, 1, 2, 2, 12],
    SSR: [6, 2, 2, 2, 2, 16],
  },
  D05: {
    names: ['화물 의뢰 증가', 'Cargo Contract Rate Up', '貨物依頼増加'],
    C: [0.02, 0.01, 0.01, 0.01, 0.01, 0.07],
    R: [0.03, 0.01, 0.01, 0.02, 0.03, 0.15],
    SR: [0.05, 0.02, 0.02, 0.03, 0.04, 0.2],
    SSR: [0.1, 0.02, 0.03, 0.04, 0.05, 0.3],
  },
  D06: {
    names: ['여객 의뢰 증가', 'PAX Contract Rate Up', '旅客依頼増加'],
    C: [0.02, 0.01, 0.01, 0.01, 0.01, 0.07],
    R: [0.03, 0.01, 0.01, 0.02, 0.03, 0.15],
    SR: [0.05, 0.02, 0.02, 0.03, 0.04, 0.2],
    SSR: [0.1, 0.02, 0.03, 0.04, 0.05, 0.3],
  },
  D09: {
    names: ['탑승률/적재율 보장', 'Load Factor Guarantee', '搭乗率/積載率保証'],
    R: [0.6, 0.01, 0.01, 0.01, 0.02, 0.68],
    SR: [0.7, 0.01, 0.01, 0.02, 0.02, 0.8],
    SSR: [0.8, 0.01, 0.01, 0.02, 0.02, 0.9],
  },
  D0P: {
    names: ['원격 디스패치 반경 증가 (패시브)', 'Remote Dispatch Radius Increase', '遠隔ディスパッチ半径増加'],
    C: [200, 100, 100, 150, 200, 1000],
    R: [500, 100, 200, 300, 500, 2500],
    SR: [1500, 300, 500, 800, 1200, 6000],
    SSR: [3000, 500, 1000, 1500, 2000, 11000],
  },
  D10: {
    names: ['비공식 의뢰 횟수 증가', 'Underground Contract Slots Up', '非公式依頼回数増加'],
    SSR: [1, 1, 1, 1, 1, 5],
  },
  D12: {
    names: ['회사 평판 하락 감소', 'Reputation Loss Reduction', '会社評判下落減少'],
    SR: [0.05, 0.02, 0.02, 0.02, 0.02, 0.2],
    SSR: [0.1, 0.03, 0.03, 0.03, 0.03, 0.3],
  },
  D13: { names: ['아프리카 의뢰 보상 증가', 'Africa Contract Reward Up', 'アフリカ依頼報酬増加'], ...dispatcherContinentReward },
  D14: { names: ['아시아 의뢰 보상 증가', 'Asia Contract Reward Up', 'アジア依頼報酬増加'], ...dispatcherContinentReward },
  D15: { names: ['유럽 의뢰 보상 증가', 'Europe Contract Reward Up', 'ヨーロッパ依頼報酬増加'], ...dispatcherContinentReward },
  D16: { names: ['북미 의뢰 보상 증가', 'North America Contract Reward Up', '北米依頼報酬増加'], ...dispatcherContinentReward },
  D17: {
    names: ['오세아니아 의뢰 보상 증가', 'Oceania Contract Reward Up', 'オセアニア依頼報酬増加'],
    ...dispatcherContinentReward,
  },
  D18: { names: ['남미 의뢰 보상 증가', 'South America Contract Reward Up', '南米依頼報酬増加'], ...dispatcherContinentReward },
});

export const MECHANIC_SKILL_ENHANCEMENT = skillTable('MECHANIC', {
  M01: {
    names: ['정비 비용 절감', 'Maintenance Cost Reduction', '整備費用削減'],
    C: [0.03, 0.01, 0.01, 0.01, 0.01, 0.12],
    R: [0.05, 0.01, 0.01, 0.02, 0.02, 0.15],
    SR: [0.1, 0.02, 0.02, 0.03, 0.03, 0.25],
    SSR: [0.15, 0.02, 0.03, 0.03, 0.04, 0.35],
  },
  M08: {
    names: ['왕복엔진 전문', 'Piston Specialist', 'ピストン専門'],
    C: [0.05, 0.01, 0.01, 0.01, 0.02, 0.13],
    R: [0.07, 0.01, 0.02, 0.02, 0.02, 0.2],
    SR: [0.12, 0.02, 0.02, 0.03, 0.04, 0.3],
    SSR: [0.2, 0.02, 0.03, 0.03, 0.04, 0.4],
  },
  M09: {
    names: ['터보프롭 엔진 전문', 'Turboprop Specialist', 'ターボプロップ専門'],
    C: [0.05, 0.01, 0.01, 0.01, 0.02, 0.13],
    R: [0.07, 0.01, 0.02, 0.02, 0.02, 0.2],
    SR: [0.12, 0.02, 0.02, 0.03, 0.04, 0.3],
    SSR: [0.2, 0.02, 0.03, 0.03, 0.04, 0.4],
  },
  M10: {
    names: ['제트엔진 전문', 'Jet Engine Specialist', 'ジェットエンジン専門'],
    C: [0.02, 0.01, 0.01, 0.01, 0.01, 0.1],
    R: [0.05, 0.01, 0.02, 0.02, 0.02, 0.15],
    SR: [0.07, 0.01, 0.02, 0.02, 0.03, 0.2],
    SSR: [0.1, 0.02, 0.03, 0.03, 0.04, 0.3],
  },
  M11: {
    names: ['에어라이너 전문', 'Airliner Specialist', 'エアライナー専門'],
    C: [0.02, 0.01, 0.01, 0.01, 0.01, 0.1],
    R: [0.05, 0.01, 0.02, 0.02, 0.02, 0.15],
    SR: [0.07, 0.01, 0.02, 0.02, 0.03, 0.2],
    SSR: [0.1, 0.02, 0.03, 0.03, 0.04, 0.3],
  },
  M0P: {
    names: ['정비 시간 감소 (패시브)', 'Maintenance Time Reduction', '整備時間短縮'],
    C: [0.05, 0.01, 0.01, 0.01, 0.02, 0.15],
    R: [0.1, 0.01, 0.01, 0.02, 0.02, 0.25],
    SR: [0.15, 0.02, 0.02, 0.03, 0.04, 0.35],
    SSR: [0.2, 0.02, 0.03, 0.03, 0.04, 0.45],
  },
  M03: {
    names: ['아이템 획득확률 증가', 'Item Drop Rate Up', 'アイテム獲得確率増加'],
    R: [0.02, 0.01, 0.01, 0.01, 0.02, 0.1],
    SR: [0.04, 0.01, 0.01, 0.02, 0.02, 0.15],
    SSR: [0.08, 0.02, 0.02, 0.03, 0.04, 0.25],
  },
  M07: {
    names: ['중고 항공기 가격 할인', 'Used Aircraft Price Discount', '中古航空機価格割引'],
    R: [0.05, 0.01, 0.01, 0.01, 0.02, 0.15],
    SR: [0.07, 0.02, 0.02, 0.03, 0.03, 0.25],
    SSR: [0.12, 0.03, 0.03, 0.04, 0.05, 0.35],
  },
  M02: {
    names: ['기체 수명 증가', 'Aircraft Lifespan Extension', '機体寿命増加'],
    SR: [0.05, 0.01, 0.01, 0.01, 0.02, 0.15],
    SSR: [0.1, 0.02, 0.02, 0.03, 0.03, 0.3],
  },
  M04: {
    names: ['도면 획득확률 증가', 'Blueprint Drop Rate Up', '設計図獲得確率増加'],
    SR: [0.03, 0.01, 0.01, 0.01, 0.01, 0.1],
    SSR: [0.05, 0.02, 0.02, 0.02, 0.02, 0.2],
  },
  M06: {
    names: ['순간정비', 'Instant Maintenance', '即時整備'],
    SR: [0.1, 0.02, 0.02, 0.03, 0.03, 0.25],
    SSR: [0.2, 0.03, 0.03, 0.04, 0.05, 0.45],
  },
  M05: {
    names: ['고등급 항공기 제작확률 증가', 'High-Grade Aircraft Craft Rate Up', '高等級航空機製造確率増加'],
    SSR: [0.03, 0.01, 0.02, 0.03, 0.04, 0.2],
  },
});

const HR_SKILL_ENHANCEMENT = skillTable('HR', {
  H01: {
    names: ['직원 충성도 하락 감소', 'Loyalty Drop Reduction', '職員忠誠度下落減少'],
    C: [0.02, 0.01, 0.01, 0.01, 0.015, 0.09],
    R: [0.05, 0.01, 0.015, 0.015, 0.02, 0.15],
    SR: [0.09, 0.015, 0.02, 0.025, 0.03, 0.24],
    SSR: [0.15, 0.02, 0.025, 0.04, 0.05, 0.35],
  },
  H02: {
    names: ['직원 태업 방어 확률 증가', 'Strike Prevention Rate Up', '職員ストライキ防止確率増加'],
    R: [0.05, 0.01, 0.015, 0.015, 0.02, 0.15],
    SR: [0.09, 0.015, 0.02, 0.025, 0.03, 0.24],
    SSR: [0.15, 0.02, 0.025, 0.04, 0.05, 0.35],
  },
  H03: {
    names: ['고등급 직원 획득 확률 증가', 'High-Grade Staff Rate Up', '高等級職員獲得確率増加'],
    SR: [0.02, 0.01, 0.01, 0.01, 0.015, 0.09],
    SSR: [0.05, 0.01, 0.015, 0.015, 0.02, 0.15],
  },
  H04: {
    names: ['직원 획득 경험치 증가', 'Staff XP Gain Up', 'スタッフの獲得経験値アップ'],
    C: [0.02, 0.01, 0.01, 0.01, 0.015, 0.09],
    R: [0.05, 0.01, 0.015, 0.015, 0.02, 0.15],
    SR: [0.09, 0.015, 0.02, 0.025, 0.03, 0.24],
    SSR: [0.15, 0.02, 0.025, 0.04, 0.05, 0.35],
  },
  H05: {
    names: ['급여 만족도 상승', 'Pay Satisfaction Boost', '給与満足度向上'],
    R: [0.05, 0.01, 0.02, 0.02, 0.02, 0.15],
    SR: [0.08, 0.01, 0.02, 0.02, 0.02, 0.2],
    SSR: [0.12, 0.02, 0.02, 0.03, 0.05, 0.3],
  },
  H06: {
    names: ['대기 중 충성도 유지', 'Standby Loyalty Maintenance', '待機中忠誠度維持'],
    SSR: [0.08, 0.01, 0.02, 0.02, 0.02, 0.2],
  },
  H0P: {
    names: ['직원 월급 절감 (패시브)', 'Staff Salary Reduction', '職員給与削減'],
    C: [0.03, 0.01, 0.01, 0.01, 0.01, 0.1],
    R: [0.05, 0.01, 0.02, 0.02, 0.02, 0.15],
    SR: [0.08, 0.01, 0.02, 0.02, 0.02, 0.2],
    SSR: [0.12, 0.02, 0.02, 0.03, 0.05, 0.3],
  },
  H07: {
    names: ['직원 강화 확률', 'Staff Upgrade Chance', 'スタッフ強化成功率アップ'],
    R: [0.01, 0.003, 0.005, 0.01, 0.01, 0.05],
    SR: [0.03, 0.01, 0.015, 0.015, 0.015, 0.1],
    SSR: [0.05, 0.02, 0.02, 0.03, 0.03, 0.2],
  },
  H08: {
    names: ['공과금 절약', 'Utility Cost Savings', '空港関連費・賃料削減'],
    C: [0.01, 0.003, 0.005, 0.01, 0.015, 0.05],
    R: [0.03, 0.01, 0.01, 0.015, 0.02, 0.1],
    SR: [0.05, 0.01, 0.02, 0.02, 0.03, 0.15],
    SSR: [0.1, 0.02, 0.02, 0.03, 0.03, 0.25],
  },
  H09: {
    names: ['항공기 수용량 증가', 'Aircraft Capacity Increase', '航空機収容数の増加'],
    R: [1, 0, 1, 0, 1, 3],
    SR: [1, 1, 1, 1, 1, 7],
    SSR: [3, 1, 1, 1, 1, 10],
  },
  H10: {
    names: ['강화재료 소모량 감소', 'Upgrade Material Reduction', '強化素材消費ダウン'],
    SR: [0.05, 0.02, 0.02, 0.02, 0.02, 0.15],
    SSR: [0.1, 0.02, 0.02, 0.03, 0.03, 0.25],
  },
  H11: {
    names: ['리스 비용 감소', 'Lease Cost Reduction', 'リース費用削減'],
    R: [0.005, 0.005, 0.005, 0.005, 0.005, 0.05],
    SR: [0.01, 0.01, 0.01, 0.01, 0.01, 0.075],
    SSR: [0.015, 0.015, 0.015, 0.015, 0.015, 0.1],
  },
});

const tables: Readonly<Record<EmployeeRole, SkillTable>> = {
  PILOT: PILOT_SKILL_ENHANCEMENT,
  DISPATCHER: DISPATCHER_SKILL_ENHANCEMENT,
  MECHANIC: MECHANIC_SKILL_ENHANCEMENT,
  HR: HR_SKILL_ENHANCEMENT,
};

/** Returns the skills of a role in the order in which they are offered. Empty for an unknown role. */
export const getEnhancementTable = (role: string): SkillTable =>
  Object.hasOwn(tables, role) ? tables[role as EmployeeRole] : {};

export const getSkillEnhancement = (role: string, skillId: string): SkillEnhancement | null =>
  getEnhancementTable(role)[skillId] ?? null;

/**
 * These skills have no effect: the game never offers round trips or smuggling, no flight brings blueprints, no screen lets the
 * player build aircraft, and the staff's loyalty changes nothing.
 */
export const idleSkillIds: readonly string[] = ['D07', 'D10', 'D11', 'H01', 'H02', 'H05', 'H06', 'M05', 'P06', 'P14', 'P15'];
