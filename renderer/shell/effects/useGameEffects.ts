/** The work that goes on whatever screen shows: the main process's news, and what starts with the game. */
import { useEffect } from 'react';
import { followMainProcess } from '../../state/mainProcessNews.ts';

/** For the root view alone, once. It also answers the main process's wish to save the flight. */
export const useGameEffects = (): void => {
  useEffect(followMainProcess, []);
};
