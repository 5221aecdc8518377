/** How people are named and pictured, on every screen that shows them. */
import type { EmployeeRole, EmployeeStatus, HiredEmployee } from '../../rules/records/staff.ts';
import { EMPLOYEE_EXP, getXpPercent, getXpRequired } from '../../rules/staff/levels.ts';
import { counted, fill, type TextKey, t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';

/** While there is no picture, or it can't be loaded. */
export const BASIC_CHARACTER = '/images/basic_character.png';

export const ROLE_ICON: Readonly<Record<EmployeeRole, string>> = { PILOT: '✈️', MECHANIC: '🔧', DISPATCHER: '📡', HR: '👔' };

const roleTexts = {
  PILOT: 'stf_role_pilot',
  MECHANIC: 'stf_role_mechanic',
  DISPATCHER: 'stf_role_dispatcher',
  HR: 'stf_role_hr',
} as const satisfies Record<EmployeeRole, TextKey>;

/** A role that only the server knows goes by its own word. */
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

/** The same, for lists: 300 pixels wide. */
export const smallCharImgSrc = ({ role, image_file }: Pictured): string | null =>
  image_file && CHAR_FOLDER[role] ? `/images/CHARACTERS/${CHAR_FOLDER[role]}/small/${image_file}` : null;

const statusTexts = {
  UNASSIGNED: 'stf_status_unassigned',
  ASSIGNED: 'stf_status_assigned',
  STRIKE: 'stf_status_strike',
} as const satisfies Record<EmployeeStatus, TextKey>;

export const getStatusLabel = (status: EmployeeStatus): string => t(statusTexts[status]);

const DAY_MS = 86_400_000;

/** With the days since then. */
export const formatHireDate = (hireDate: string): string => {
  const hiredAt = Date.parse(hireDate);
  if (Number.isNaN(hiredAt)) return hireDate;
  const days = Math.max(0, Math.floor((getUtcNow() - hiredAt) / DAY_MS));
  // The server tells the time of day too.
  return `${hireDate.slice(0, 10)} ${fill(counted('stf_days_worked', days), { n: days })}`;
};

/** Of the way to the next level; 100 at the last. */
export const xpPercent = ({ current_level, current_xp }: Pick<HiredEmployee, 'current_level' | 'current_xp'>): number =>
  getXpPercent(current_xp, getXpRequired(EMPLOYEE_EXP, current_level));
