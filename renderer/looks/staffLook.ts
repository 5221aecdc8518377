/** Returns how employees are named and pictured, on every screen that shows them. */
import type { EmployeeRole, EmployeeStatus, HiredEmployee } from '../../rules/records/staff.ts';
import { EMPLOYEE_EXP, getXpPercent, getXpRequired } from '../../rules/staff/experiencePerLevel.ts';
import { fill, type TextKey, t, textForCount } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';

/** The picture of an employee who has no other, or whose picture can't be loaded. */
export const FALLBACK_CHARACTER_IMAGE = '/images/basic_character.png';

export const ROLE_ICON: Readonly<Record<EmployeeRole, string>> = { PILOT: '✈️', MECHANIC: '🔧', DISPATCHER: '📡', HR: '👔' };

const roleTexts = {
  PILOT: 'stf_role_pilot',
  MECHANIC: 'stf_role_mechanic',
  DISPATCHER: 'stf_role_dispatcher',
  HR: 'stf_role_hr',
} as const satisfies Record<EmployeeRole, TextKey>;

/** Returns the role's name. A role that only a newer server knows has no name here, and is returned as it is. */
export const roleName = (role: EmployeeRole): string => (Object.hasOwn(roleTexts, role) ? t(roleTexts[role]) : role);

const CHAR_FOLDER: Readonly<Record<EmployeeRole, string>> = {
  PILOT: 'pilots',
  DISPATCHER: 'dispatchers',
  MECHANIC: 'mechanics',
  HR: 'hr',
};

type Pictured = Pick<HiredEmployee, 'role' | 'image_file'>;

export const charImgSrc = ({ role, image_file }: Pictured): string | null =>
  image_file && CHAR_FOLDER[role] ? `/images/CHARACTERS/${CHAR_FOLDER[role]}/${image_file}` : null;

/** Returns the address of the employee's picture for lists, which is 300 pixels wide. */
export const smallCharImgSrc = ({ role, image_file }: Pictured): string | null =>
  image_file && CHAR_FOLDER[role] ? `/images/CHARACTERS/${CHAR_FOLDER[role]}/small/${image_file}` : null;

const statusTexts = {
  UNASSIGNED: 'stf_status_unassigned',
  ASSIGNED: 'stf_status_assigned',
  STRIKE: 'stf_status_strike',
} as const satisfies Record<EmployeeStatus, TextKey>;

/** Returns the status in the player's language. Like a role, a status that only a newer server knows is returned as it is. */
export const getStatusLabel = (status: EmployeeStatus): string =>
  Object.hasOwn(statusTexts, status) ? t(statusTexts[status]) : status;

const DAY_MS = 86_400_000;

/** Returns the date, and the number of days since then. */
export const formatHireDate = (hireDate: string): string => {
  const hiredAt = Date.parse(hireDate);
  if (Number.isNaN(hiredAt)) return hireDate;
  const days = Math.max(0, Math.floor((getUtcNow() - hiredAt) / DAY_MS));
  // The server's dates also have a time of day, which isn't shown.
  return `${hireDate.slice(0, 10)} ${fill(textForCount('stf_days_worked', days), { n: days })}`;
};

/** How far the employee has come to the next level, from 0 to 100. At the last level, it is 100. */
export const xpPercent = ({ current_level, current_xp }: Pick<HiredEmployee, 'current_level' | 'current_xp'>): number =>
  getXpPercent(current_xp, getXpRequired(EMPLOYEE_EXP, current_level));
