/** The pictures of the staff. */
import type { EmployeeRole, HiredEmployee } from '../../../rules/records/staff.ts';

const npc = '/images/CHARACTERS/general_npc';
const dispatcher = `${npc}/mission/medium_dispatcher.png`;

const portraits: Readonly<Record<EmployeeRole, { readonly folder: string; readonly standIn: string }>> = {
  PILOT: { folder: 'pilots', standIn: dispatcher },
  DISPATCHER: { folder: 'dispatchers', standIn: dispatcher },
  MECHANIC: { folder: 'mechanics', standIn: `${npc}/hangar/medium_general_mechanic.png` },
  HR: { folder: 'hr', standIn: dispatcher },
};

export const getStaffPortrait = ({ role, image_file }: Pick<HiredEmployee, 'role' | 'image_file'>): string => {
  const { folder, standIn } = portraits[role];
  return image_file ? `/images/CHARACTERS/${folder}/${image_file}` : standIn;
};
