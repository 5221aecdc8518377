/** Invents employees whom nobody has hired. The page shows them while the save has no employees. */
import type { EmployeeRole, EmployeeSkill } from '../../rules/records/staff.ts';
import { getSkillEnhancement } from '../../rules/staff/skillEffectsByGrade.ts';
import type { StaffRecord } from './employeeRowConversion.ts';

/** A skill, given by its id or by its names, and its strength in percent. */
type SampleSkill = readonly [skill: string | readonly [ko: string, en: string, ja: string], percent: number];

const interval = ['정비 주기 연장', 'Maintenance Interval Extension', '整備間隔延長'] as const;
const overduePay = ['급여 체불 페널티 감소', 'Overdue Pay Penalty Reduction', '給与遅延ペナルティ軽減'] as const;

/**
 * Looks up the names of the skills. Leaves out the skill ids, as the oldest saves do. Without an id, a skill has no effect, and
 * the page shows `value` as its percentage.
 */
const skillsOf = (role: EmployeeRole, skills: readonly SampleSkill[]): readonly EmployeeSkill[] =>
  skills.map(([skill, value], index) => {
    const known = typeof skill === 'string' ? getSkillEnhancement(role, skill) : null;
    const [name, name_ingame, name_jp] = known
      ? [known.nameKr, known.nameEn, known.nameJp]
      : [skill[0] ?? '', skill[1], skill[2]];
    return { slot: index + 1, name, name_ingame, name_jp, description: '', value };
  });

type Sample = Pick<StaffRecord, 'employee_id' | 'name' | 'name_kr' | 'name_jp' | 'role' | 'grade' | 'nationality'> &
  Partial<StaffRecord>;

const makeHired = (sample: Sample, index: number): StaffRecord => ({
  hired_id: index + 1,
  gender: 'F',
  init_rating: sample.current_rating ?? null,
  current_rating: null,
  current_level: 1,
  current_xp: 0,
  status: 'ASSIGNED',
  loyalty: 80,
  hire_date: '2026-01-20',
  last_paid_date: '2026-04-01',
  assigned_aircraft_id: null,
  pilot_slot: null,
  assigned_icao: null,
  location_icao: null,
  image_file: null,
  total_flight_hours: 0,
  mission_count: 0,
  dup_cards: 0,
  skill_reroll_count: 0,
  enhancement_tier: 0,
  swapSlotSkillId: null,
  swapSlotOriginalSkillId: null,
  skills: [],
  intro: '',
  server_instance_id: null,
  ...sample,
  isSample: true,
});

/** The invented employees. Their aircraft don't exist: no aircraft of a save has a negative id. */
export const hiredEmployees: readonly StaffRecord[] = (
  [
    {
      employee_id: 'PLT019',
      name: 'Suyeon',
      name_kr: '수연',
      name_jp: 'スヨン',
      nationality: 'Korean',
      role: 'PILOT',
      grade: 'SSR',
      current_rating: 'Single',
      image_file: 'p_suyeon.png',
      current_level: 7,
      current_xp: 98,
      loyalty: 92,
      hire_date: '2025-09-01',
      assigned_aircraft_id: -7203,
      skills: skillsOf('PILOT', [
        ['P09', 10],
        ['P02', 15],
        ['P07', 10],
        ['P21', 10],
      ]),
    },
    {
      employee_id: 'PLT016',
      name: 'Ember',
      name_kr: '엠버',
      name_jp: 'エンバー',
      nationality: 'Australian',
      role: 'PILOT',
      grade: 'SR',
      current_rating: 'Jet',
      image_file: 'p_ember.png',
      current_level: 4,
      current_xp: 71,
      loyalty: 79,
      hire_date: '2025-11-15',
      last_paid_date: '2026-03-01',
      assigned_aircraft_id: -7042,
      skills: skillsOf('PILOT', [
        ['P11', 20],
        ['P20', 10],
        ['P09', 5],
      ]),
    },
    {
      employee_id: 'PLT009',
      name: 'Aria',
      name_kr: '아리아',
      name_jp: 'アリア',
      nationality: 'Swiss',
      role: 'PILOT',
      grade: 'R',
      current_rating: 'Multi',
      image_file: 'p_aria.png',
      current_level: 2,
      current_xp: 55,
      loyalty: 78,
      status: 'UNASSIGNED',
      skills: skillsOf('PILOT', [
        ['P18', 10],
        ['P04', 5],
      ]),
    },
    {
      employee_id: 'MEC001',
      name: 'Soo-Yeon Park',
      name_kr: '박수연',
      name_jp: 'パク・スヨン',
      nationality: 'Korean',
      role: 'MECHANIC',
      grade: 'SSR',
      current_rating: 'Piston',
      image_file: 'm_sooyeon.png',
      current_level: 9,
      current_xp: 142,
      loyalty: 95,
      hire_date: '2025-08-10',
      assigned_aircraft_id: -7001,
      skills: skillsOf('MECHANIC', [
        ['M01', 15],
        ['M0P', 20],
        [interval, 25],
        ['M08', 18],
      ]),
    },
    {
      employee_id: 'MEC004',
      name: 'Mia Johansson',
      name_kr: '미아 요한슨',
      name_jp: 'ミア・ヨハンソン',
      nationality: 'Swedish',
      role: 'MECHANIC',
      grade: 'R',
      current_rating: 'Piston',
      image_file: 'm_mia.png',
      current_level: 3,
      current_xp: 40,
      loyalty: 62,
      hire_date: '2026-02-01',
      last_paid_date: '2026-02-01',
      assigned_aircraft_id: -7001,
      skills: skillsOf('MECHANIC', [
        ['M01', 9],
        ['M0P', 10],
      ]),
    },
    {
      employee_id: 'HR001',
      name: 'Victoria Lin',
      name_kr: '빅토리아 린',
      name_jp: 'ヴィクトリア・リン',
      nationality: 'Taiwanese',
      role: 'HR',
      grade: 'SSR',
      image_file: 'h_victoria.png',
      current_level: 11,
      current_xp: 160,
      loyalty: 97,
      hire_date: '2025-07-01',
      skills: skillsOf('HR', [
        ['H0P', 10],
        ['H03', 5],
        ['H01', 25],
        [overduePay, 40],
      ]),
    },
  ] satisfies Sample[]
).map(makeHired);
