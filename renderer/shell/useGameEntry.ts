/** Whether the player is in the game or before it. Only a reload leads in. */
import { create } from 'zustand';
import { entersGame } from './entryFlags.ts';

export const useGameEntry = create<{ readonly isStarted: boolean }>(() => ({ isStarted: entersGame }));

export const leaveGame = (): void => useGameEntry.setState({ isStarted: false });
