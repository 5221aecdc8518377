/** Which screen of the running game shows, and the way back to those before it. */
import { create } from 'zustand';
import type { EmployeeRole } from '../../rules/records/staff.ts';

export type AppTab = 'main' | 'myinfo' | 'company' | 'hangar' | 'staff' | 'map' | 'market' | 'shop' | 'leaderboard' | 'mission';

/** How the player has arranged the staff's screen. */
export interface StaffView {
  /** An `employee_id`. */
  readonly selectedEmployeeId: string | null;
  readonly roleFilter: EmployeeRole | 'ALL';
  readonly sortBy: string;
  readonly sortDir: 'asc' | 'desc';
}

interface Tabs {
  readonly shown: AppTab;
  /** The curtain falls over the shown screen. Until it covers it, nothing else can be chosen. */
  readonly isLeaving: boolean;
  /** Each one draws the curtain anew. */
  readonly changes: number;
  readonly history: readonly AppTab[];
  /** Of the staff's screen that the player left for the map. The way back finds it so, any other way afresh. */
  readonly staffView: StaffView | null;
}

export const useTabs = create<Tabs>(() => ({ shown: 'main', isLeaving: false, changes: 0, history: [], staffView: null }));

/** The curtain's animation is as long at its beginning, and then takes 180 ms to rise. */
const LEAVE_MS = 80;

const show = (shown: AppTab, history: readonly AppTab[]): void => {
  useTabs.setState(({ changes }) => ({ isLeaving: true, changes: changes + 1, history }));
  setTimeout(() => useTabs.setState({ shown, isLeaving: false }), LEAVE_MS);
};

export const changeTab = (tab: AppTab): void => {
  const { shown, isLeaving, history } = useTabs.getState();
  if (tab === shown || isLeaving) return;
  useTabs.setState({ staffView: null });
  show(tab, [...history, shown]);
};

export const goBack = (): void => {
  const { isLeaving, history } = useTabs.getState();
  const before = history.at(-1);
  if (before && !isLeaving) show(before, history.slice(0, -1));
};

/** Leaves what lies over a tab's screen. False when nothing does. */
type SubBackHandler = () => boolean;

let leaveSubScreen: SubBackHandler | null = null;

/** For a tab that shows a screen or dialog of its own. Null when that closes. */
export const registerSubBackHandler = (handler: SubBackHandler | null): void => {
  leaveSubScreen = handler;
};

export const stepBack = (): void => {
  if (!leaveSubScreen?.()) goBack();
};
