/** Finds an employee's picture, or a general one for the role. */
import type { EmployeeRole, HiredEmployee } from '../../../rules/records/staff.ts';
import { smallCharImgSrc } from '../../looks/staffLook.ts';

const npc = '/images/CHARACTERS/general_npc';
const dispatcher = `${npc}/mission/medium_dispatcher.png`;

const standIns: Readonly<Record<EmployeeRole, string>> = {
  PILOT: dispatcher,
  DISPATCHER: dispatcher,
  MECHANIC: `${npc}/hangar/medium_general_mechanic.png`,
  HR: dispatcher,
};

export const getStaffPortrait = (employee: Pick<HiredEmployee, 'role' | 'image_file'>): string =>
  smallCharImgSrc(employee) ?? standIns[employee.role];
