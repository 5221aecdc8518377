/** Which screen of the running game shows, and the way back to those before it. */
import { create } from 'zustand';

export type AppTab = 'main' | 'myinfo' | 'company' | 'hangar' | 'staff' | 'map' | 'market' | 'shop' | 'leaderboard' | 'mission';

interface Tabs {
  readonly shown: AppTab;
  /** The curtain falls over the shown screen. Until it covers it, nothing else can be chosen. */
  readonly isLeaving: boolean;
  /** Each one draws the curtain anew. */
  readonly changes: number;
  readonly history: readonly AppTab[];
}

export const useTabs = create<Tabs>(() => ({ shown: 'main', isLeaving: false, changes: 0, history: [] }));

/** The curtain's animation is as long at its beginning, and then takes 180 ms to rise. */
const LEAVE_MS = 80;

const show = (shown: AppTab, history: readonly AppTab[]): void => {
  useTabs.setState(({ changes }) => ({ isLeaving: true, changes: changes + 1, history }));
  setTimeout(() => useTabs.setState({ shown, isLeaving: false }), LEAVE_MS);
};

export const changeTab = (tab: AppTab): void => {
  const { shown, isLeaving, history } = useTabs.getState();
  if (tab !== shown && !isLeaving) show(tab, [...history, shown]);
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
