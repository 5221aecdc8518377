/**
 * Holds the hired staff. It is read from the save when this module loads, and replaced by each projection of the main process.
 */
import { create } from 'zustand';
import type { LoadSyncSnapshot } from '../../bridge/gameState.ts';
import type { CockpitSeat, HiredEmployeeRow } from '../../rules/records/staff.ts';
import { getUnlockedRating } from '../../rules/staff/licenceRatings.ts';
import { employeeToRow, rowToEmployee, type StaffRecord } from './employeeRowConversion.ts';
import { usePlayerStore } from './playerStore.ts';
import { readSave, readSaveAtPageLoad, writeSave } from './readAndWriteSave.ts';
import { hiredEmployees } from './sampleStaffWhenNobodyHired.ts';
import { createStaffExperienceUpdates, type StaffExperienceUpdates } from './staffExperienceUpdates.ts';

export interface StaffStore extends StaffExperienceUpdates {
  readonly employees: readonly StaffRecord[];
  /** The `hired_id` of each employee about whom the page is asking the server, for example to promote or dismiss them. */
  readonly enhancementPendingIds: readonly number[];
  /** Reads the staff from the save again. Changes nothing if the save can't be read. */
  reloadFromDb(): void;
  /**
   * Adds the employee to the store and to the save. `hired_id` has to be 0, and is then replaced by the id that the save assigns.
   */
  hireEmployee(employee: StaffRecord): Promise<void>;
  /**
   * Gives the pilot a seat in the aircraft. With null the pilot leaves the aircraft, and stays at the airport where it is parked.
   */
  assignPilot(hiredId: number, aircraftId: number | null, slot: CockpitSeat | null): void;
  /** Marks the employee as on strike. This, `grantLoyalty` and `addDuplicateCard` are only for a company without a server. */
  strikeEmployee(hiredId: number): void;
  grantLoyalty(hiredId: number, delta: number): void;
  addDuplicateCard(hiredId: number): void;
}

/** Reads an employee from the save. The rating of a mechanic is computed from the level, and the stored rating is ignored. */
const readEmployee = (row: HiredEmployeeRow): StaffRecord => {
  const employee = rowToEmployee(row);
  if (row.role !== 'MECHANIC' || !row.init_rating) return employee;
  return { ...employee, current_rating: getUnlockedRating(row.init_rating, employee.current_level, 'MECHANIC') };
};

const loadEmployeesFromDb = (saved: LoadSyncSnapshot | null): readonly StaffRecord[] => {
  const rows = saved?.employees ?? [];
  return rows.length > 0 ? rows.map(readEmployee) : hiredEmployees;
};

export const useStaffStore = create<StaffStore>()((set, get, store) => {
  const patch = (hiredId: number, changed: Partial<StaffRecord>) =>
    set(({ employees }) => ({
      employees: employees.map((each) => (each.hired_id === hiredId ? { ...each, ...changed } : each)),
    }));
  const find = (hiredId: number) => get().employees.find(({ hired_id }) => hired_id === hiredId);

  /** Changes an employee in the store and in the save. Each changed field must have the same name in both. */
  const change = (employee: StaffRecord | undefined, changed: Partial<StaffRecord & HiredEmployeeRow>) => {
    if (!employee) return;
    const { hired_id } = employee;
    patch(hired_id, changed);
    if (!employee.isSample) writeSave((save) => save.upsertEmployee({ hired_id, ...changed }));
  };

  const place = (
    employee: StaffRecord,
    placed: Pick<StaffRecord, 'assigned_aircraft_id' | 'pilot_slot' | 'status' | 'assigned_icao'>,
  ) => {
    const { hired_id } = employee;
    patch(hired_id, placed);
    if (employee.isSample) return;
    const { assigned_icao, status, ...seat } = placed;
    writeSave((save) => save.assignPilot({ hired_id, ...seat, status }));
    writeSave((save) => save.assignStaff({ hired_id, assigned_icao, status }));
  };

  return {
    ...createStaffExperienceUpdates(set, get, store),
    employees: loadEmployeesFromDb(readSaveAtPageLoad()),
    enhancementPendingIds: [],
    reloadFromDb: () => {
      const saved = readSave();
      if (saved) set({ employees: loadEmployeesFromDb(saved) });
    },

    hireEmployee: async (employee) => {
      // Removes the invented employees, because the first real one may get the same id as one of them.
      set(({ employees }) => ({ employees: [...employees.filter(({ isSample }) => !isSample), employee] }));
      const hired_id = await window.gameStateAPI?.upsertEmployee(employeeToRow(employee));
      if (typeof hired_id !== 'number' || hired_id <= 0) return;
      const isNew = (each: StaffRecord) => each.hired_id === 0 && each.employee_id === employee.employee_id;
      set(({ employees }) => ({ employees: employees.map((each) => (isNew(each) ? { ...each, hired_id } : each)) }));
    },

    assignPilot: (hiredId, aircraftId, slot) => {
      const pilot = find(hiredId);
      if (!pilot) return;
      const isOccupant = (each: StaffRecord) =>
        each.hired_id !== hiredId && each.assigned_aircraft_id === aircraftId && each.pilot_slot === slot;
      const occupant = aircraftId !== null && slot !== null ? get().employees.find(isOccupant) : undefined;
      const workplace = usePlayerStore.getState().aircraft.find(({ id }) => id === (aircraftId ?? pilot.assigned_aircraft_id));
      place(pilot, {
        assigned_aircraft_id: aircraftId,
        pilot_slot: slot,
        status: aircraftId === null ? 'UNASSIGNED' : 'ASSIGNED',
        assigned_icao: workplace?.parked_icao ?? pilot.assigned_icao,
      });
      if (!occupant) return;
      const { assigned_icao } = occupant;
      place(occupant, { assigned_aircraft_id: null, pilot_slot: null, status: 'UNASSIGNED', assigned_icao });
    },

    strikeEmployee: (hiredId) =>
      change(find(hiredId), { status: 'STRIKE', assigned_icao: null, assigned_aircraft_id: null, pilot_slot: null }),
    grantLoyalty: (hiredId, delta) => {
      const employee = find(hiredId);
      change(employee, { loyalty: Math.min(100, Math.max(0, (employee?.loyalty ?? 0) + delta)) });
    },
    addDuplicateCard: (hiredId) => {
      const employee = find(hiredId);
      change(employee, { dup_cards: (employee?.dup_cards ?? 0) + 1 });
    },
  };
});
