/** The office decides how many aircraft a company may have, and its staff finds room for a few more. */
import { officeCapacity } from '../../rules/company/officeLevels.ts';
import { getAssignedHrSkillValue } from '../../rules/staff/hrSkills.ts';
import type { Turn } from '../endpoint.ts';
import { conflict } from '../refusals.ts';
import { staffOf } from '../staff/staffMembers.ts';

export const checkRoom = ({ game, reference }: Turn): void => {
  const extra = getAssignedHrSkillValue(staffOf(game, reference), 'H09');
  if (game.aircraft.length >= officeCapacity(game.company.office_level) + extra) throw conflict('HANGAR_FULL');
};
