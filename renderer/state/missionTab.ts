/** Remembers what the mission tab shows. */
import { create } from 'zustand';
import { useTabs } from './tabsAndSubScreens.ts';

export type MissionBoardKind = 'general' | 'competitive';

interface MissionTabState {
  readonly screen: 'list' | 'detail' | 'active';
  readonly board: MissionBoardKind;
  /** The offer whose details are open. While it is set, `contractId` is null. */
  readonly offerId: string | null;
  readonly contractId: string | null;
  /** Whether a panel that was opened from the details covers the picture of the dispatcher. */
  readonly isPortraitCovered: boolean;
}

const start: MissionTabState = {
  screen: 'list',
  board: 'general',
  offerId: null,
  contractId: null,
  isPortraitCovered: false,
};

export const useMissionTab = create<MissionTabState>(() => start);

export const showMissionList = (board = useMissionTab.getState().board): void => useMissionTab.setState({ ...start, board });
export const showOffer = (offerId: string): void => useMissionTab.setState({ screen: 'detail', offerId, contractId: null });
export const showContract = (contractId: string): void => useMissionTab.setState({ screen: 'detail', contractId, offerId: null });
export const setDispatcherPortraitCovered = (isPortraitCovered: boolean): void => useMissionTab.setState({ isPortraitCovered });
export const showActiveMission = (board = useMissionTab.getState().board): void =>
  useMissionTab.setState({ screen: 'active', board });

/** Whether the player is looking at the details of this offer or contract right now. */
export const areMissionDetailsShown = (id: string): boolean => {
  const { screen, offerId, contractId } = useMissionTab.getState();
  return useTabs.getState().shown === 'mission' && screen === 'detail' && (offerId === id || contractId === id);
};
