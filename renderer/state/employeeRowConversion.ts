/** Converts a hired employee between the row in the save and the record that the page uses. */
import type { HiredEmployee, HiredEmployeeRow } from '../../rules/records/staff.ts';
import { employeeSkillShape } from '../../rules/records/staffShapes.ts';
import { fittingEntries, parseAndCheckJson } from '../../rules/valueShapes.ts';

/**
 * `isSample` marks an invented employee. Such an employee must never be saved, because a real one might have the same `hired_id`.
 */
export type StaffRecord = HiredEmployee & { readonly isSample?: true };

export const rowToEmployee = (row: HiredEmployeeRow & { readonly name_jp?: string }): StaffRecord => {
  const { hired_at, bonus_skill_id, swap_slot_skill_id, swap_slot_original_skill_id, name_jp, ...columns } = row;
  return {
    ...columns,
    ...(name_jp && { name_jp }),
    name_kr: row.name_kr || '',
    nationality: row.nationality || '',
    gender: row.gender || 'M',
    init_rating: row.init_rating || row.current_rating || null,
    current_rating: row.current_rating || null,
    current_level: row.current_level ?? 1,
    current_xp: row.current_xp ?? 0,
    status: row.status || 'UNASSIGNED',
    loyalty: row.loyalty ?? 80,
    total_flight_hours: row.total_flight_hours ?? 0,
    mission_count: row.mission_count ?? 0,
    dup_cards: row.dup_cards ?? 0,
    enhancement_tier: row.enhancement_tier ?? 0,
    skill_reroll_count: row.skill_reroll_count ?? 0,
    hire_date: hired_at || new Date().toISOString(),
    last_paid_date: row.last_paid_date || null,
    // Old saves hold the id as a string.
    assigned_aircraft_id: row.assigned_aircraft_id ? Number(row.assigned_aircraft_id) : null,
    pilot_slot: row.pilot_slot || null,
    assigned_icao: row.assigned_icao || null,
    location_icao: row.location_icao || null,
    image_file: row.image_file || null,
    server_instance_id: row.server_instance_id || null,
    swapSlotSkillId: swap_slot_skill_id || null,
    swapSlotOriginalSkillId: swap_slot_original_skill_id || null,
    skills: parseAndCheckJson(row.skills, fittingEntries(employeeSkillShape)) ?? [],
    intro: '',
  };
};

/** Converts an employee into a row for the save. Leaves out the columns that only the server's answers are allowed to change. */
export const employeeToRow = (employee: HiredEmployee) =>
  ({
    hired_id: employee.hired_id,
    employee_id: employee.employee_id,
    name: employee.name,
    name_kr: employee.name_kr,
    role: employee.role,
    grade: employee.grade,
    gender: employee.gender,
    init_rating: employee.init_rating ?? employee.current_rating,
    current_rating: employee.current_rating ?? '',
    current_level: employee.current_level,
    current_xp: employee.current_xp,
    status: employee.status,
    loyalty: employee.loyalty,
    hired_at: employee.hire_date,
    ...(employee.last_paid_date !== null && { last_paid_date: employee.last_paid_date }),
    assigned_aircraft_id: employee.assigned_aircraft_id,
    pilot_slot: employee.pilot_slot,
    assigned_icao: employee.assigned_icao,
    image_file: employee.image_file,
    total_flight_hours: employee.total_flight_hours,
    mission_count: employee.mission_count,
    dup_cards: employee.dup_cards,
    enhancement_tier: employee.enhancement_tier,
    swap_slot_skill_id: employee.swapSlotSkillId,
    swap_slot_original_skill_id: employee.swapSlotOriginalSkillId,
    skills: JSON.stringify(employee.skills),
  }) satisfies Partial<HiredEmployeeRow>;
