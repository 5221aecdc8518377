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
  ['P0P', '의뢰 보상 증가(패시브)', 'Contract Reward Boost', '依頼報酬増加', 0.01, 0.03, 0.05, 0.1, 0.5],
  ['P01', '연료비 절감', 'Fuel Cost Reduction', '燃料費削減', 0.01, 0.03, 0.05, 0.1, 0.5],
  ['P17', '단발기 의뢰 보상 증가', 'Single Engine Contract Reward Up', '単発機依頼報酬増加', 0.05, 0.1, 0.15, 0.3, 0.7],
];

// biome-ignore format: a table is read by its columns
const dispatcher: readonly Line[] = [
  ['D0P', '원격 디스패치 반경 증가 (패시브)', 'Remote Dispatch Radius Increase', '遠隔ディスパッチ半径増加', 200, 500, 1500, 3000, 11000],
  ['D03', '의뢰 슬롯 증가', 'Contract Slot Increase', '依頼スロット増加', 1, 2, 4, 6, 16],
  ['D09', '탑승률/적재율 보장', 'Load Factor Guarantee', '搭乗率/積載率保証', no, 0.6, 0.7, 0.8, 0.9],
];

// biome-ignore format: a table is read by its columns
const mechanic: readonly Line[] = [
  ['M0P', '정비 시간 감소 (패시브)', 'Maintenance Time Reduction', '整備時間短縮', 0.05, 0.1, 0.15, 0.2, 0.45],
  ['M08', '왕복엔진 전문', 'Piston Specialist', 'ピストン専門', 0.05, 0.07, 0.12, 0.2, 0.4],
];

// biome-ignore format: a table is read by its columns
const hr: readonly Line[] = [
  ['H0P', '직원 월급 절감 (패시브)', 'Staff Salary Reduction', '職員給与削減', 0.03, 0.05, 0.08, 0.12, 0.3],
  ['H01', '직원 충성도 하락 감소', 'Loyalty Drop Reduction', '職員忠誠度下落減少', 0.02, 0.05, 0.09, 0.15, 0.35],
  ['H09', '항공기 수용량 증가', 'Aircraft Capacity Increase', '航空機収容数の増加', no, 1, 1, 3, 10],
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
