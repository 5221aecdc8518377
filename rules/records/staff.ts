/** Hired employees, their skills, and the catalogue of employees. */

export const employeeRoles = ['PILOT', 'DISPATCHER', 'MECHANIC', 'HR'] as const;
export type EmployeeRole = (typeof employeeRoles)[number];
/** Lowest first. */
export const employeeGrades = ['C', 'R', 'SR', 'SSR'] as const;
export type EmployeeGrade = (typeof employeeGrades)[number];
export type EmployeeStatus = 'UNASSIGNED' | 'ASSIGNED' | 'STRIKE';
export const cockpitSeats = ['CAPTAIN', 'COPILOT'] as const;
export type CockpitSeat = (typeof cockpitSeats)[number];
export const pilotLicenceRatings = ['Single', 'Multi', 'Jet', 'Airliner', 'Heavy'] as const;
export type PilotLicenceRating = (typeof pilotLicenceRatings)[number];
export type MechanicLicenceRating = 'Piston' | 'Turboprop' | 'Jet' | 'Airliner';
/** The Korean words mean "domestic routes" and "international routes". They can't change, because old saves hold them. */
type DispatcherLicenceRating = '국내선' | '국외선';
export type EmployeeLicenceRating = PilotLicenceRating | MechanicLicenceRating | DispatcherLicenceRating;

/** Table `hired_employees`. */
export type HiredEmployeeRow = {
  readonly hired_id: number;
  /** Id in the catalogue, such as "PLT014". */
  readonly employee_id: string;
  readonly name: string;
  readonly name_kr: string;
  readonly nationality: string;
  readonly role: EmployeeRole;
  readonly grade: EmployeeGrade;
  readonly gender: 'M' | 'F';
  /** Empty for HR staff. */
  readonly current_rating: EmployeeLicenceRating | '';
  /** 1 to 50. */
  readonly current_level: number;
  readonly current_xp: number;
  readonly status: EmployeeStatus;
  /** 0 to 100. */
  readonly loyalty: number;
  /** A date, or an ISO time. */
  readonly hired_at: string;
  readonly last_paid_date: string;
  /** JSON list of `EmployeeSkill`. */
  readonly skills: string | null;
  /** The airport where the employee works. `location_icao` tells where the employee is now. */
  readonly assigned_icao: string | null;
  readonly assigned_aircraft_id: number | null;
  readonly pilot_slot: CockpitSeat | null;
  readonly image_file: string | null;
  readonly init_rating: EmployeeLicenceRating | null;
  readonly total_flight_hours: number;
  readonly dup_cards: number;
  /** 0 to 4. */
  readonly enhancement_tier: number;
  /** The additional skill that the employee got at promotion tier 4. */
  readonly bonus_skill_id: string | null;
  readonly skill_reroll_count: number;
  readonly swap_slot_skill_id: string | null;
  /** The skill that the player has had replaced. The employee now has `swap_slot_skill_id` instead. */
  readonly swap_slot_original_skill_id: string | null;
  readonly mission_count: number;
  readonly server_instance_id: string | null;
  readonly location_icao: string | null;
};

export type EmployeeSkill = {
  /** 0 for the skill that everybody of the role has, 1 to 4 for the employee's own skills, 5 for the bonus skill of tier 4. */
  readonly slot: number;
  readonly name: string;
  readonly name_ingame?: string;
  readonly name_jp?: string;
  readonly description: string;
  readonly value: number;
  /** This and the fields from `val_c` to `val_cap` are absent in the oldest saves. */
  readonly skill_id?: string;
  readonly val_c?: number | null;
  readonly val_r?: number | null;
  readonly val_sr?: number | null;
  readonly val_ssr?: number | null;
  readonly val_cap?: number | null;
  /** The skill's own grade. If it is set, the skill's value depends on it, and not on the employee's grade. */
  readonly enhancement_grade?: EmployeeGrade;
};

/** A hired employee for screens and rules: the row with its skills parsed, and with null instead of empty strings. */
export type HiredEmployee = Omit<
  HiredEmployeeRow,
  | 'current_rating'
  | 'hired_at'
  | 'last_paid_date'
  | 'skills'
  | 'bonus_skill_id'
  | 'swap_slot_skill_id'
  | 'swap_slot_original_skill_id'
> & {
  readonly name_jp?: string;
  readonly current_rating: EmployeeLicenceRating | null;
  /** The row's `hired_at`. */
  readonly hire_date: string;
  readonly last_paid_date: string | null;
  readonly skills: readonly EmployeeSkill[];
  readonly swapSlotSkillId: string | null;
  readonly swapSlotOriginalSkillId: string | null;
  readonly intro: string;
};

/** An employee of the catalogue. */
export type MasterEmployee = {
  readonly id: string;
  readonly name: string;
  readonly name_kr: string;
  readonly name_jp?: string;
  readonly nationality: string;
  readonly role: EmployeeRole;
  readonly grade: EmployeeGrade;
  readonly gender: 'M' | 'F' | null;
  readonly rating: string | null;
  readonly init_rating: string | null;
  /** The text that introduces the employee. It isn't translated. */
  readonly intro: string;
  readonly image_file: string | null;
  readonly skill_1: string | null;
  readonly skill_2: string | null;
  readonly skill_3: string | null;
  readonly skill_4: string | null;
  readonly skills: readonly EmployeeSkill[];
};
