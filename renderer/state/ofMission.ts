import { create } from 'zustand';
import { useMissionStore } from './missionStore.ts';

/**
 * For what belongs to the player's mission, or to one leg of it: it goes when they do. So what an answer still writes
 * after the end is gone before the next mission begins.
 */
export const createOfMission = <State extends object>(start: () => State) => {
  const store = create<State>(start);
  useMissionStore.subscribe(({ activeMission: now }, { activeMission: before }) => {
    if (now?.id !== before?.id || now?.leg !== before?.leg) store.setState(start(), true);
  });
  return store;
};
