/** What the staff's screen shows: whom, and in which order. */
import { create } from 'zustand';
import { type StaffView, useTabs } from '../state/tabs.ts';
import { defaultDirection, SORT_KEYS, type SortKey } from './staffOrder.ts';

interface View extends StaffView {
  readonly sortBy: SortKey;
}

const fresh: View = { selectedEmployeeId: null, roleFilter: 'ALL', sortBy: 'name', sortDir: 'asc' };

export const useStaffView = create<View>(() => fresh);

/** As the player left it for the map, when he comes back from there. */
export const restoreStaffView = (): void => {
  const left = useTabs.getState().staffView;
  const sortBy = SORT_KEYS.find((key) => key === left?.sortBy) ?? fresh.sortBy;
  useStaffView.setState({ ...fresh, ...left, sortBy });
};

export const selectEmployee = (selectedEmployeeId: string | null): void => useStaffView.setState({ selectedEmployeeId });

/** The chosen one again shows everybody. */
export const showRole = (role: View['roleFilter']): void =>
  useStaffView.setState(({ roleFilter }) => ({ roleFilter: roleFilter === role ? 'ALL' : role }));

/** The chosen one again turns the list round. */
export const sortStaffBy = (key: SortKey): void =>
  useStaffView.setState(({ sortBy, sortDir }) => {
    if (sortBy !== key) return { sortBy: key, sortDir: defaultDirection(key) };
    return { sortDir: sortDir === 'asc' ? 'desc' : 'asc' };
  });
