/** Adds experience and flight hours to the staff on the page. The server's next answer decides on levels and experience. */
import type { StateCreator } from 'zustand';
import { getAssignedHrSkillValue } from '../../rules/staff/assignedHrStaff.ts';
import {
  addEmployeeFlightHours,
  addEmployeeXp,
  grantStaffXpForPlayerFlight,
  type PlayersFlight,
} from '../../rules/staff/staffExperience.ts';
import { queueEmployeeProgressEmails } from './employeeLevelAndRatingMails.ts';
import type { StaffRecord } from './employeeRowConversion.ts';
import { usePlayerStore } from './playerStore.ts';
import { writeSave } from './readAndWriteSave.ts';
import type { StaffStore } from './staffStore.ts';

export interface StaffExperienceUpdates {
  /**
   * Adds experience for the employee's own work. The player gains a tenth of it, unless the employee has reached the player's
   * level.
   */
  addEmployeeXp(hiredId: number, amount: number): void;
  /** Gives all employees experience for a flight of the player. The caller has already added the player's own experience. */
  learnFromFlight(copilotHiredId: number | null, flight: PlayersFlight): void;
  /** Adds flight hours to the employee, and counts one more mission. */
  addEmployeeFlightHours(hiredId: number, hours: number): void;
}

export const createStaffExperienceUpdates: StateCreator<StaffStore, [], [], StaffExperienceUpdates> = (set, get) => {
  const replace = (before: StaffRecord, after: StaffRecord) =>
    set(({ employees }) => ({ employees: employees.map((each) => (each === before ? after : each)) }));
  const find = (hiredId: number) => get().employees.find(({ hired_id }) => hired_id === hiredId);
  const companyNow = () => ({
    playerLevel: usePlayerStore.getState().level,
    hrBonus: getAssignedHrSkillValue(get().employees, 'H04'),
  });

  return {
    addEmployeeXp: (hiredId, amount) => {
      const employee = find(hiredId);
      if (!employee) return;
      const { employees: staff } = get();
      const grown = addEmployeeXp(employee, { ...companyNow(), amount, source: 'OWN_ACTIVITY' });
      replace(employee, grown.employee);
      queueEmployeeProgressEmails(staff, employee, grown.employee);
      usePlayerStore.getState().addUserXp(grown.playerXp);
    },
    learnFromFlight: (copilotHiredId, flight) => {
      const { employees: before } = get();
      const copilot = before.find(({ hired_id }) => hired_id === copilotHiredId);
      const { staff, playerXp } = grantStaffXpForPlayerFlight(before, copilot, flight, companyNow());
      set({ employees: staff });
      for (const [index, grown] of staff.entries()) {
        const employee = before[index];
        if (employee) queueEmployeeProgressEmails(before, employee, grown);
      }
      usePlayerStore.getState().addUserXp(playerXp);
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
