/** The skills of the staff, by role. The values are those of level 1, by grade; the last is the most that a skill can reach. */
import type { EmployeeRole } from '../../rules/records/staff.ts';

export type SkillRow = {
  readonly id: string;
  readonly name_kr: string;
  readonly name_ingame: string;
  readonly name_jp: string;
  /** Null: the skill doesn't occur at this grade. */
  readonly val_c: number | null;
  readonly val_r: number | null;
  readonly val_sr: number | null;
  readonly val_ssr: number | null;
  readonly val_cap: number;
};

type Value = number | null;
type Line = readonly [id: string, ko: string, en: string, ja: string, c: Value, r: Value, sr: Value, ssr: Value, cap: number];

const no = null;

// biome-ignore format: a table is read by its columns
const pilot: readonly Line[] = [
  ['P0P', '의뢰 보상 증가(패시브)',    'Contract Reward Boost',            '依頼報酬増加',                 0.01, 0.03, 0.05,  0.1,  0.5],
  ['P01', '연료비 절감',               'Fuel Cost Reduction',              '燃料費削減',                   0.01, 0.03, 0.05,  0.1,  0.5],
  ['P02', '의뢰 보상 증가',            'Contract Reward Increase',         '依頼報酬増加',                 0.01, 0.02, 0.05,  0.1,  0.4],
  ['P03', '의뢰수행시간 단축(직원)',   'Flight Time Reduction (Staff)',    '飛行時間短縮（スタッフ）',       no, 0.05, 0.07,  0.1,  0.3],
  ['P04', '일반 아이템 획득률 증가',   'General Item Drop Rate Up',        '一般アイテム獲得率増加',         no, 0.03, 0.05, 0.07,  0.2],
  ['P05', '특산품 아이템 획득률 증가', 'Regional Item Drop Rate Up',       '特産品アイテム獲得率増加',       no, 0.03, 0.05, 0.07,  0.2],
  ['P06', '도면 아이템 획득률 증가',   'Blueprint Drop Rate Up',           '設計図アイテム獲得率増加',       no,   no, 0.05,  0.1,  0.3],
  ['P07', '의뢰 보상 2배 확률',        'Contract Reward 2x Chance',        '依頼報酬2倍確率',                no,   no, 0.03, 0.07, 0.25],
  ['P08', '항공기 마모 감소',          'Aircraft Wear Reduction',          '機体摩耗軽減',                 0.03, 0.05, 0.08, 0.12,  0.3],
  ['P09', '착륙 기준 완화',            'Landing Grade Tolerance',          '着陸基準緩和',                   no,   no, 0.03, 0.05,  0.2],
  ['P10', '화물 의뢰 보상 증가',       'Cargo Contract Reward Up',         '貨物依頼報酬増加',             0.02, 0.05,  0.1, 0.15,  0.5],
  ['P11', '여객 의뢰 보상 증가',       'PAX Contract Reward Up',           '旅客依頼報酬増加',             0.02, 0.05,  0.1, 0.15,  0.5],
  ['P12', 'VIP 의뢰 보상 증가',        'VIP Contract Reward Up',           'VIP依頼報酬増加',                no, 0.05, 0.07,  0.1,  0.3],
  ['P13', '악천후 의뢰 보상 증가',     'Bad Weather Contract Reward Up',   '悪天候依頼報酬増加',             no, 0.05,  0.1, 0.15,  0.4],
  ['P14', '밀수 의뢰 발각 확률 감소',  'Smuggling Detection Rate Down',    '密輸依頼発覚確率減少',           no,   no,   no, 0.05,  0.2],
  ['P15', '밀수 의뢰 보상 증가',       'Smuggling Contract Reward Up',     '密輸依頼報酬増加',               no, 0.03, 0.05, 0.07, 0.35],
  ['P16', '의뢰 완료시 회사평판 증가', 'Reputation Gain on Completion',    '依頼完了時評判増加',             no,   no, 0.02, 0.05,  0.2],
  ['P17', '단발기 의뢰 보상 증가',     'Single Engine Contract Reward Up', '単発機依頼報酬増加',           0.05,  0.1, 0.15,  0.3,  0.7],
  ['P18', '다발기 의뢰 보상 증가',     'Multi Engine Contract Reward Up',  '多発機依頼報酬増加',           0.03, 0.05, 0.08,  0.1,  0.5],
  ['P19', '제트항공기 의뢰 보상 증가', 'Jet Aircraft Contract Reward Up',  'ジェット機依頼報酬増加',       0.01, 0.05, 0.08,  0.1,  0.5],
  ['P20', '터보프롭 의뢰 보상 증가',   'Turboprop Contract Reward Up',     'ターボプロップ機依頼報酬増加',   no, 0.05, 0.08,  0.1,  0.5],
  ['P21', '에어라이너 의뢰 보상 증가', 'Airliner Contract Reward Up',      'エアライナー依頼報酬増加',     0.01, 0.02, 0.05,  0.1, 0.45],
  ['P22', '아프리카 의뢰 보상 증가',   'Africa Contract Reward Up',        'アフリカ依頼報酬増加',         0.05, 0.07,  0.1, 0.15,  0.5],
  ['P23', '아시아 의뢰 보상 증가',     'Asia Contract Reward Up',          'アジア依頼報酬増加',           0.05, 0.07,  0.1, 0.15,  0.5],
  ['P24', '유럽 의뢰 보상 증가',       'Europe Contract Reward Up',        'ヨーロッパ依頼報酬増加',       0.05, 0.07,  0.1, 0.15,  0.5],
  ['P25', '북미 의뢰 보상 증가',       'North America Contract Reward Up', '北米依頼報酬増加',             0.05, 0.07,  0.1, 0.15,  0.5],
  ['P26', '오세아니아 의뢰 보상 증가', 'Oceania Contract Reward Up',       'オセアニア依頼報酬増加',       0.05, 0.07,  0.1, 0.15,  0.5],
  ['P27', '남미 의뢰 보상 증가',       'South America Contract Reward Up', '南米依頼報酬増加',             0.05, 0.07,  0.1, 0.15,  0.5],
];

// biome-ignore format: a table is read by its columns
const dispatcher: readonly Line[] = [
  ['D0P', '원격 디스패치 반경 증가 (패시브)', 'Remote Dispatch Radius Increase',  '遠隔ディスパッチ半径増加',  200,  500, 1500, 3000, 11000],
  ['D01', '직원 의뢰 비행 시간 단축',         'Staff Flight Time Reduction',      'スタッフ飛行時間短縮',     0.01, 0.02, 0.03, 0.05,   0.3],
  ['D02', '의뢰 보상 증가',                   'Contract Reward Increase',         '依頼報酬増加',             0.03, 0.05, 0.08, 0.12,   0.3],
  ['D03', '의뢰 슬롯 증가',                   'Contract Slot Increase',           '依頼スロット増加',            1,    2,    4,    6,    16],
  ['D04', '의뢰 갱신 횟수 증가',              'Contract Refresh Increase',        '依頼更新回数増加',            2,    2,    3,    4,     8],
  ['D05', '화물 의뢰 증가',                   'Cargo Contract Rate Up',           '貨物依頼増加',             0.02, 0.03, 0.05,  0.1,   0.3],
  ['D06', '여객 의뢰 증가',                   'PAX Contract Rate Up',             '旅客依頼増加',             0.02, 0.03, 0.05,  0.1,   0.3],
  ['D07', '왕복 의뢰 보상 증가',              'Round Trip Contract Reward Up',    '往復依頼報酬増加',           no, 0.05, 0.08, 0.12,  0.35],
  ['D09', '탑승률/적재율 보장',               'Load Factor Guarantee',            '搭乗率/積載率保証',          no,  0.6,  0.7,  0.8,   0.9],
  ['D10', '비공식 의뢰 횟수 증가',            'Underground Contract Slots Up',    '非公式依頼回数増加',         no,   no,   no,    1,     5],
  ['D11', '긴급 의뢰 횟수 증가',              'Urgent Contract Slots Up',         '緊急依頼回数増加',           no,   no,    1,    2,     5],
  ['D12', '회사 평판 하락 감소',              'Reputation Loss Reduction',        '会社評判下落減少',           no,   no, 0.05,  0.1,   0.3],
  ['D13', '아프리카 의뢰 보상 증가',          'Africa Contract Reward Up',        'アフリカ依頼報酬増加',       no, 0.05, 0.08, 0.12,   0.4],
  ['D14', '아시아 의뢰 보상 증가',            'Asia Contract Reward Up',          'アジア依頼報酬増加',         no, 0.05, 0.08, 0.12,   0.4],
  ['D15', '유럽 의뢰 보상 증가',              'Europe Contract Reward Up',        'ヨーロッパ依頼報酬増加',     no, 0.05, 0.08, 0.12,   0.4],
  ['D16', '북미 의뢰 보상 증가',              'North America Contract Reward Up', '北米依頼報酬増加',           no, 0.05, 0.08, 0.12,   0.4],
  ['D17', '오세아니아 의뢰 보상 증가',        'Oceania Contract Reward Up',       'オセアニア依頼報酬増加',     no, 0.05, 0.08, 0.12,   0.4],
  ['D18', '남미 의뢰 보상 증가',              'South America Contract Reward Up', '南米依頼報酬増加',           no, 0.05, 0.08, 0.12,   0.4],
];

// biome-ignore format: a table is read by its columns
const mechanic: readonly Line[] = [
  ['M0P', '정비 시간 감소 (패시브)',     'Maintenance Time Reduction',        '整備時間短縮',             0.05,  0.1, 0.15,  0.2, 0.45],
  ['M01', '정비 비용 절감',              'Maintenance Cost Reduction',        '整備費用削減',             0.03, 0.05,  0.1, 0.15, 0.35],
  ['M02', '기체 수명 증가',              'Aircraft Lifespan Extension',       '機体寿命増加',               no,   no, 0.05,  0.1,  0.3],
  ['M03', '아이템 획득확률 증가',        'Item Drop Rate Up',                 'アイテム獲得確率増加',       no, 0.02, 0.04, 0.08, 0.25],
  ['M04', '도면 획득확률 증가',          'Blueprint Drop Rate Up',            '設計図獲得確率増加',         no,   no, 0.03, 0.05,  0.2],
  // Craft completion takes the value of R, whatever the grade of the mechanic. Only SSR mechanics have the skill.
  ['M05', '고등급 항공기 제작확률 증가', 'High-Grade Aircraft Craft Rate Up', '高等級航空機製造確率増加',   no, 0.03,   no, 0.03,  0.2],
  ['M06', '순간정비',                    'Instant Maintenance',               '即時整備',                   no,   no,  0.1,  0.2, 0.45],
  ['M07', '중고 항공기 가격 할인',       'Used Aircraft Price Discount',      '中古航空機価格割引',         no, 0.05, 0.07, 0.12, 0.35],
  ['M08', '왕복엔진 전문',               'Piston Specialist',                 'ピストン専門',             0.05, 0.07, 0.12,  0.2,  0.4],
  ['M09', '터보프롭 엔진 전문',          'Turboprop Specialist',              'ターボプロップ専門',       0.05, 0.07, 0.12,  0.2,  0.4],
  ['M10', '제트엔진 전문',               'Jet Engine Specialist',             'ジェットエンジン専門',     0.02, 0.05, 0.07,  0.1,  0.3],
  ['M11', '에어라이너 전문',             'Airliner Specialist',               'エアライナー専門',         0.02, 0.05, 0.07,  0.1,  0.3],
];

// biome-ignore format: a table is read by its columns
const hr: readonly Line[] = [
  ['H0P', '직원 월급 절감 (패시브)',    'Staff Salary Reduction',      '職員給与削減',               0.03,  0.05, 0.08,  0.12,  0.3],
  ['H01', '직원 충성도 하락 감소',      'Loyalty Drop Reduction',      '職員忠誠度下落減少',         0.02,  0.05, 0.09,  0.15, 0.35],
  ['H02', '직원 태업 방어 확률 증가',   'Strike Prevention Rate Up',   '職員ストライキ防止確率増加',   no,  0.05, 0.09,  0.15, 0.35],
  ['H03', '고등급 직원 획득 확률 증가', 'High-Grade Staff Rate Up',    '高等級職員獲得確率増加',       no,    no, 0.02,  0.05, 0.15],
  ['H04', '직원 획득 경험치 증가',      'Staff XP Gain Up',            'スタッフの獲得経験値アップ', 0.02,  0.05, 0.09,  0.15, 0.35],
  ['H05', '급여 만족도 상승',           'Pay Satisfaction Boost',      '給与満足度向上',               no,  0.05, 0.08,  0.12,  0.3],
  ['H06', '대기 중 충성도 유지',        'Standby Loyalty Maintenance', '待機中忠誠度維持',             no,    no,   no,  0.08,  0.2],
  ['H07', '직원 강화 확률',             'Staff Upgrade Chance',        'スタッフ強化成功率アップ',     no,  0.01, 0.03,  0.05,  0.2],
  ['H08', '공과금 절약',                'Utility Cost Savings',        '空港関連費・賃料削減',       0.01,  0.03, 0.05,   0.1, 0.25],
  ['H09', '항공기 수용량 증가',         'Aircraft Capacity Increase',  '航空機収容数の増加',           no,     1,    1,     3,   10],
  ['H10', '강화재료 소모량 감소',       'Upgrade Material Reduction',  '強化素材消費ダウン',           no,    no, 0.05,   0.1, 0.25],
  ['H11', '리스 비용 감소',             'Lease Cost Reduction',        'リース費用削減',               no, 0.005, 0.01, 0.015,  0.1],
];

const row = ([id, ko, en, ja, c, r, sr, ssr, cap]: Line): SkillRow => ({
  id,
  name_kr: ko,
  name_ingame: en,
  name_jp: ja,
  val_c: c,
  val_r: r,
  val_sr: sr,
  val_ssr: ssr,
  val_cap: cap,
});

export const skills: Readonly<Record<EmployeeRole, readonly SkillRow[]>> = {
  PILOT: pilot.map(row),
  DISPATCHER: dispatcher.map(row),
  MECHANIC: mechanic.map(row),
  HR: hr.map(row),
};
