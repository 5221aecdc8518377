/** Where in the mission's tab the player is. */
import { create } from 'zustand';
import type { CompetitiveContract } from '../../rules/records/competitive.ts';
import type { MissionOffer } from '../../rules/records/mission.ts';

export type MissionBoard = 'general' | 'competitive';

interface MissionTabState {
  readonly screen: 'list' | 'detail' | 'active';
  readonly board: MissionBoard;
  /** The one whose details show. At most one of the two. */
  readonly offer: MissionOffer | null;
  readonly contract: CompetitiveContract | null;
  /** Something that the details have opened lies over the dispatcher. */
  readonly isPortraitCovered: boolean;
}

const start: MissionTabState = { screen: 'list', board: 'general', offer: null, contract: null, isPortraitCovered: false };

export const useMissionTab = create<MissionTabState>(() => start);

export const showList = (board = useMissionTab.getState().board): void => useMissionTab.setState({ ...start, board });
export const showOffer = (offer: MissionOffer): void => useMissionTab.setState({ screen: 'detail', offer, contract: null });
export const showContract = (contract: CompetitiveContract): void =>
  useMissionTab.setState({ screen: 'detail', contract, offer: null });
export const coverPortrait = (isPortraitCovered: boolean): void => useMissionTab.setState({ isPortraitCovered });
export const showActiveMission = (board = useMissionTab.getState().board): void =>
  useMissionTab.setState({ screen: 'active', board });
