/** Whether the player is in the game or before it. Only a reload leads in. */
import { create } from 'zustand';
import { entersGame } from './entryFlags.ts';

interface GameEntry {
  readonly isStarted: boolean;
  /** The stores show what the server knows, or it is clear that they can't. It stays true for as long as the page lives. */
  readonly isCompanyLoaded: boolean;
  /** The game server is shut down. */
  readonly isMaintenanceBlocked: boolean;
}

export const useGameEntry = create<GameEntry>(() => ({
  isStarted: entersGame,
  isCompanyLoaded: false,
  isMaintenanceBlocked: false,
}));

export const leaveGame = (): void => useGameEntry.setState({ isStarted: false });

/** A shutdown of the server sends the player back to the title screen. */
export const setMaintenanceBlocked = (isMaintenanceBlocked: boolean): void =>
  useGameEntry.setState(isMaintenanceBlocked ? { isMaintenanceBlocked, isStarted: false } : { isMaintenanceBlocked });
