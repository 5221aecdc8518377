/** Who is shown while nobody can tell who works here. None of them is hired. */
import type { StaffRecord } from './employeeRecord.ts';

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

export const hiredEmployees: readonly StaffRecord[] = (
  [
    {
      ...{ employee_id: 'PLT019', name: 'Suyeon', name_kr: '수연', name_jp: 'スヨン', nationality: 'Korean' },
      ...{ role: 'PILOT', grade: 'SSR', current_rating: 'Single', image_file: 'p_suyeon.png' },
      ...{ current_level: 7, current_xp: 98, loyalty: 92, hire_date: '2025-09-01' },
    },
    {
      ...{ employee_id: 'PLT016', name: 'Ember', name_kr: '엠버', name_jp: 'エンバー', nationality: 'Australian' },
      ...{ role: 'PILOT', grade: 'SR', current_rating: 'Jet', image_file: 'p_ember.png' },
      ...{ current_level: 4, current_xp: 71, loyalty: 79, hire_date: '2025-11-15', last_paid_date: '2026-03-01' },
    },
    {
      ...{ employee_id: 'PLT009', name: 'Aria', name_kr: '아리아', name_jp: 'アリア', nationality: 'Swiss' },
      ...{ role: 'PILOT', grade: 'R', current_rating: 'Multi', image_file: 'p_aria.png' },
      ...{ current_level: 2, current_xp: 55, loyalty: 78, status: 'UNASSIGNED' },
    },
    {
      ...{ employee_id: 'MEC001', name: 'Soo-Yeon Park', name_kr: '박수연', name_jp: 'パク・スヨン', nationality: 'Korean' },
      ...{ role: 'MECHANIC', grade: 'SSR', current_rating: 'Piston', image_file: 'm_sooyeon.png' },
      ...{ current_level: 9, current_xp: 142, loyalty: 95, hire_date: '2025-08-10' },
    },
    {
      ...{
        employee_id: 'MEC004',
        name: 'Mia Johansson',
        name_kr: '미아 요한슨',
        name_jp: 'ミア・ヨハンソン',
        nationality: 'Swedish',
      },
      ...{ role: 'MECHANIC', grade: 'R', current_rating: 'Piston', image_file: 'm_mia.png' },
      ...{ current_level: 3, current_xp: 40, loyalty: 62, hire_date: '2026-02-01', last_paid_date: '2026-02-01' },
    },
    {
      ...{
        employee_id: 'HR001',
        name: 'Victoria Lin',
        name_kr: '빅토리아 린',
        name_jp: 'ヴィクトリア・リン',
        nationality: 'Taiwanese',
      },
      ...{ role: 'HR', grade: 'SSR', image_file: 'h_victoria.png' },
      ...{ current_level: 11, current_xp: 160, loyalty: 97, hire_date: '2025-07-01' },
    },
  ] satisfies Sample[]
).map(makeHired);
