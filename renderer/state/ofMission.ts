import { create } from 'zustand';
import { useMissionStore } from './missionStore.ts';

/**
 * Creates a store for what belongs to the player's mission, or to one leg of it. The store is reset when the mission or the leg
 * changes, so that the next mission or leg starts without old values.
 */
export const createOfMission = <State extends object>(start: () => State) => {
  const store = create<State>(start);
  useMissionStore.subscribe(({ activeMission: now }, { activeMission: before }) => {
    if (now?.id !== before?.id || now?.leg !== before?.leg) store.setState(start(), true);
  });
  return store;
};
