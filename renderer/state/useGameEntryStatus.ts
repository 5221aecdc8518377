/** Remembers whether the player is in the game or still at the title screen. Entering the game always reloads the page. */
import { create } from 'zustand';
import { startsInGame } from './screenAfterPageReload.ts';

interface GameEntryStatus {
  readonly isStarted: boolean;
  /** True once the stores have been updated from the server, or the update has failed. Stays true until the page is reloaded. */
  readonly isCompanyLoaded: boolean;
  /** Whether the game server is shut down, so that nobody can play. */
  readonly isMaintenanceBlocked: boolean;
}

export const useGameEntryStatus = create<GameEntryStatus>(() => ({
  isStarted: startsInGame,
  isCompanyLoaded: false,
  isMaintenanceBlocked: false,
}));

export const returnToTitleScreen = (): void => useGameEntryStatus.setState({ isStarted: false });

/** Stores whether the game server is shut down. A shutdown sends the player back to the title screen. */
export const setIsServerShutDown = (isMaintenanceBlocked: boolean): void =>
  useGameEntryStatus.setState(isMaintenanceBlocked ? { isMaintenanceBlocked, isStarted: false } : { isMaintenanceBlocked });
