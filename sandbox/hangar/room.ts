/** The office decides how many aircraft a company may have, and its staff finds room for a few more. */
import { OFFICE_LEVELS } from '../../rules/fleet/officeLevels.ts';
import { getAssignedHrSkillValue } from '../../rules/staff/hrSkills.ts';
import type { Turn } from '../endpoint.ts';
import { conflict } from '../refusals.ts';
import { staffOf } from '../staffMembers.ts';

const UNITS_WITHOUT_OFFICE = 3;

export const checkRoom = ({ game, reference }: Turn): void => {
  const office = OFFICE_LEVELS.find(({ level }) => level === game.company.office_level);
  const extra = getAssignedHrSkillValue(staffOf(game, reference), 'H09');
  if (game.aircraft.length >= (office?.capacityUnits ?? UNITS_WITHOUT_OFFICE) + extra) throw conflict('HANGAR_FULL');
};
