/** Remembers which employees the staff screen lists, in which order, and whose details are open. */
import { create } from 'zustand';
import { type StaffScreenState, useTabs } from '../state/tabsAndSubScreens.ts';
import { defaultDirection, SORT_KEYS, type SortKey } from './staffSorting.ts';

interface View extends StaffScreenState {
  readonly sortBy: SortKey;
}

const fresh: View = { selectedEmployeeId: null, roleFilter: 'ALL', sortBy: 'name', sortDir: 'asc' };

export const useStaffScreenState = create<View>(() => fresh);

/** Restores the view if the player comes back from the map. Otherwise the screen starts with the full list. */
export const restoreStaffView = (): void => {
  const left = useTabs.getState().staffView;
  const sortBy = SORT_KEYS.find((key) => key === left?.sortBy) ?? fresh.sortBy;
  useStaffScreenState.setState({ ...fresh, ...left, sortBy });
};

export const setSelectedEmployee = (selectedEmployeeId: string | null): void =>
  useStaffScreenState.setState({ selectedEmployeeId });

/** Shows only employees with this role. If the role is already chosen, shows everybody again. */
export const toggleRoleFilter = (role: View['roleFilter']): void =>
  useStaffScreenState.setState(({ roleFilter }) => ({ roleFilter: roleFilter === role ? 'ALL' : role }));

/** Sorts the employees by this key. If the key is already chosen, reverses the order. */
export const chooseStaffOrder = (key: SortKey): void =>
  useStaffScreenState.setState(({ sortBy, sortDir }) => {
    if (sortBy !== key) return { sortBy: key, sortDir: defaultDirection(key) };
    return { sortDir: sortDir === 'asc' ? 'desc' : 'asc' };
  });
