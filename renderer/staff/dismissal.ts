/** Decides whether an employee can be dismissed. Those needed for a flight can't, and neither can the last HR employee. */
import { isDispatchCrewLocked } from '../../rules/fleet/aircraftStateAndDispatchChecks.ts';
import { isEmployeeGeneralCrewLocked } from '../../rules/staff/aircraftAndCrewAvailability.ts';
import type { StaffRecord } from '../state/employeeRowConversion.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { isWishOpen, type OpenRequests, useOpenRequests } from '../state/openRequests.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import type { TextKey } from '../texts/texts.ts';

/** Whether the server has been asked to dismiss the employee, and hasn't answered yet. */
const isLeaving = (open: OpenRequests, { server_instance_id }: StaffRecord): boolean =>
  Boolean(server_instance_id) && isWishOpen(open, 'POST /v1/employees/fire', server_instance_id);

export const useIsBeingDismissed = (employee: StaffRecord): boolean => useOpenRequests((open) => isLeaving(open, employee));

/** Returns why the employee can't be dismissed, or null when they can. */
export const useDismissalObstacle = (employee: StaffRecord): TextKey | null => {
  const { hired_id, role, assigned_aircraft_id } = employee;
  const open = useOpenRequests();
  const isLastClerk = useStaffStore(
    ({ employees }) => role === 'HR' && employees.filter((each) => each.role === 'HR' && !isLeaving(open, each)).length <= 1,
  );
  const isInMission = useMissionStore(({ activeMission, phase }) => isEmployeeGeneralCrewLocked(employee, activeMission, phase));
  const isTaken = usePlayerStore(
    ({ aircraft, aiActiveMissions }) =>
      aircraft.some((each) => each.id === assigned_aircraft_id && isDispatchCrewLocked(each)) ||
      aiActiveMissions.some(
        ({ status, pilot_hired_id, copilot_hired_id }) =>
          status === 'ACTIVE' && [pilot_hired_id, copilot_hired_id].includes(hired_id),
      ),
  );
  if (isLastClerk) return 'stf_fire_hr_limit';
  return isInMission || isTaken ? 'stf_fire_busy' : null;
};
