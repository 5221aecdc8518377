/** How the staff gets on between two answers of the server, which decides levels and experience in the end. */
import type { StateCreator } from 'zustand';
import { addEmployeeFlightHours, addEmployeeXp, type EmployeeXpSource } from '../../rules/staff/growth.ts';
import { getAssignedHrSkillValue } from '../../rules/staff/hrSkills.ts';
import type { StaffRecord } from './employeeRecord.ts';
import { usePlayerStore } from './playerStore.ts';
import { queueEmployeeProgressEmails } from './progressMails.ts';
import { writeSave } from './saveAccess.ts';
import type { StaffStore } from './staffStore.ts';

export interface StaffGrowth {
  /** Of his own work the player gains a share, until the employee has reached the player's level. */
  addEmployeeXp(
    hiredId: number,
    amount: number,
    options?: {
      readonly source?: EmployeeXpSource;
      /** The amount holds the company's H04 already. */
      readonly hrIncluded?: boolean;
    },
  ): void;
  /** Counts a flown mission too. */
  addEmployeeFlightHours(hiredId: number, hours: number): void;
}

export const createStaffGrowth: StateCreator<StaffStore, [], [], StaffGrowth> = (set, get) => {
  const replace = (before: StaffRecord, after: StaffRecord) =>
    set(({ employees }) => ({ employees: employees.map((each) => (each === before ? after : each)) }));
  const find = (hiredId: number) => get().employees.find(({ hired_id }) => hired_id === hiredId);

  return {
    addEmployeeXp: (hiredId, amount, { source = 'FROM_USER', hrIncluded = false } = {}) => {
      const employee = find(hiredId);
      if (!employee) return;
      const { employees: staff } = get();
      const { level: playerLevel, addUserXp } = usePlayerStore.getState();
      const hrBonus = hrIncluded ? 0 : getAssignedHrSkillValue(staff, 'H04');
      const grown = addEmployeeXp(employee, { amount, source, playerLevel, hrBonus });
      replace(employee, grown.employee);
      queueEmployeeProgressEmails(staff, employee, grown.employee);
      addUserXp(grown.playerXp);
    },
    addEmployeeFlightHours: (hiredId, hours) => {
      const employee = find(hiredId);
      const flown = employee && addEmployeeFlightHours(employee, hours);
      if (!flown || flown === employee) return;
      replace(employee, flown);
      const { hired_id, total_flight_hours, mission_count, isSample } = flown;
      if (!isSample) writeSave((save) => save.upsertEmployee({ hired_id, total_flight_hours, mission_count }));
    },
  };
};
