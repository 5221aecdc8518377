/** Remembers which screen of the running game is shown, and leads back to the earlier ones. */
import { create } from 'zustand';
import type { EmployeeRole } from '../../rules/records/staff.ts';

export type AppTab = 'main' | 'myinfo' | 'company' | 'hangar' | 'staff' | 'map' | 'market' | 'shop' | 'leaderboard' | 'mission';

/** What the player has selected, filtered and sorted on the staff screen. */
export interface StaffScreenState {
  /** An `employee_id`. */
  readonly selectedEmployeeId: string | null;
  readonly roleFilter: EmployeeRole | 'ALL';
  readonly sortBy: string;
  readonly sortDir: 'asc' | 'desc';
}

interface Tabs {
  readonly shown: AppTab;
  /** Whether the curtain, an animation between two screens, is closing. Until it has closed, no other screen can be chosen. */
  readonly isLeaving: boolean;
  /** How often the screen has changed. With each change, the curtain's animation begins again. */
  readonly changes: number;
  readonly history: readonly AppTab[];
  /** How the staff screen looked when the player left it for the map. Only going back from the map restores that view. */
  readonly staffView: StaffScreenState | null;
}

export const useTabs = create<Tabs>(() => ({ shown: 'main', isLeaving: false, changes: 0, history: [], staffView: null }));

/** How long the curtain between two screens takes to close. The animation in `game.css` must take the same time. */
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

/** Closes the screen or dialog that is open over a tab. Returns false when none is open. */
type SubBackHandler = () => boolean;

let leaveSubScreen: SubBackHandler | null = null;

/** To be called when a tab opens a screen or dialog of its own, and with null when that screen or dialog closes. */
export const registerSubBackHandler = (handler: SubBackHandler | null): void => {
  leaveSubScreen = handler;
};

export const leaveSubScreenOrTab = (): void => {
  if (!leaveSubScreen?.()) goBack();
};
