/** Finds the mechanics who work at the hub, and gives them experience. */
import { getHubMechanicsNotOnStrike } from '../../rules/fleet/hubMechanicsAndSkillFactors.ts';
import type { ServerEmployeeProgress } from '../../rules/records/server/company.ts';
import { getAssignedHrSkillValue } from '../../rules/staff/assignedHrStaff.ts';
import { addEmployeeXp } from '../../rules/staff/staffExperience.ts';
import type { EndpointContext } from '../endpointDefinition.ts';
import { getEmployeeProgress, type StaffMember, staffOf, storeEmployeeProgress } from './staffMembers.ts';

export const hubMechanics = ({ game, reference }: EndpointContext): StaffMember[] =>
  getHubMechanicsNotOnStrike(staffOf(game, reference), game.company.hub?.icao);

/** Gives each mechanic `amount` of experience, raised by the skill of the HR staff. Returns the mechanics' new values. */
export const addMechanicXp = (
  { game, reference }: EndpointContext,
  mechanics: readonly StaffMember[],
  amount: number,
): (ServerEmployeeProgress & { readonly xp_gained: number })[] => {
  const hrBonus = getAssignedHrSkillValue(staffOf(game, reference), 'H04');
  return mechanics.flatMap((mechanic) => {
    const employee = game.employees.find(({ instance_id }) => instance_id === mechanic.server_instance_id);
    if (!employee) return [];
    storeEmployeeProgress(employee, addEmployeeXp(mechanic, { amount, playerLevel: game.economy.level, hrBonus }).employee);
    return [{ ...getEmployeeProgress(employee), xp_gained: Math.round(amount * (1 + hrBonus)) }];
  });
};
