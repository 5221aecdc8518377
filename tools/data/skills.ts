/** The skills of the staff. Most come from the tables in `rules/staff/`. Only those that have no table there are written here. */
import type { EmployeeRole } from '../../rules/records/staff.ts';
import { getEnhancementTable, type SkillEnhancement } from '../../rules/staff/skillEffectsByGrade.ts';

export type SkillRow = {
  readonly id: string;
  readonly name_kr: string;
  readonly name_ingame: string;
  readonly name_jp: string;
  /** The skill's value at level 1, by grade. Null means that the skill doesn't occur at this grade. */
  readonly val_c: number | null;
  readonly val_r: number | null;
  readonly val_sr: number | null;
  readonly val_ssr: number | null;
  /** The skill's value at level 50. */
  readonly val_cap: number;
};

type Names = readonly [ko: string, en: string, ja: string];
type Worth = readonly [c: number | null, r: number | null, sr: number | null, ssr: number | null, cap: number];

const row = (id: string, [name_kr, name_ingame, name_jp]: Names, [val_c, val_r, val_sr, val_ssr, val_cap]: Worth): SkillRow => ({
  id,
  name_kr,
  name_ingame,
  name_jp,
  val_c,
  val_r,
  val_sr,
  val_ssr,
  val_cap,
});

const fromRules = ({ skillId, nameKr, nameEn, nameJp, grades: { C, R, SR, SSR } }: SkillEnhancement): SkillRow => {
  // Only SSR mechanics have the skill M05. But when an aircraft is built from blueprints, the game reads the value for grade R.
  // So the value for SSR is stored there, too.
  const atR = skillId === 'M05' ? SSR : R;
  const worth = [C?.baseValue ?? null, atR?.baseValue ?? null, SR?.baseValue ?? null, SSR?.baseValue ?? null] as const;
  return row(skillId, [nameKr, nameEn, nameJp], [...worth, SSR?.tier4Cap50 ?? 0]);
};

const rulesOf = (role: EmployeeRole) => Object.values(getEnhancementTable(role)).map(fromRules);

export const skills: Readonly<Record<EmployeeRole, readonly SkillRow[]>> = {
  PILOT: [
    ...rulesOf('PILOT'),
    row('P08', ['항공기 마모 감소', 'Aircraft Wear Reduction', '機体摩耗軽減'], [0.03, 0.05, 0.08, 0.12, 0.3]),
  ],
  DISPATCHER: [
    ...rulesOf('DISPATCHER'),
    // How often the offers can be refreshed each day. Once is possible without this skill, so its lowest value is 2.
    row('D04', ['의뢰 갱신 횟수 증가', 'Contract Refresh Increase', '依頼更新回数増加'], [2, 2, 3, 4, 8]),
    row('D07', ['왕복 의뢰 보상 증가', 'Round Trip Contract Reward Up', '往復依頼報酬増加'], [null, 0.05, 0.08, 0.12, 0.3]),
    row('D11', ['긴급 의뢰 횟수 증가', 'Urgent Contract Slots Up', '緊急依頼回数増加'], [null, null, 1, 2, 5]),
  ],
  MECHANIC: rulesOf('MECHANIC'),
  HR: rulesOf('HR'),
};
