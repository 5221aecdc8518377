/*
 * Combines the updater's state with the player's progress in the game to decide whether the update
 * comes first. While mounted, it also feeds the updater's states into the store and installs a
 * downloaded update that is due.
 */
import { useEffect } from 'react';
import { useMissionStore } from '../../state/missionStore.ts';
import { useGameEntry } from '../../state/useGameEntry.ts';
import { shouldBlockGameEntry } from './updateRules.ts';
import { subscribeStartupUpdate, useUpdateStore } from './useUpdateStore.ts';

/** True while an update stands between the player and everything else. */
export const useUpdateGate = (): boolean => {
  const { state, isDismissed } = useUpdateStore();
  const { isStarted, isMaintenanceBlocked } = useGameEntry();
  const hasMission = useMissionStore(({ activeMission }) => activeMission !== null);
  const isDue = shouldBlockGameEntry(state, isDismissed, isStarted && hasMission);
  const isReady = isDue && state.phase === 'downloaded';

  useEffect(() => subscribeStartupUpdate(window.updateAPI, useUpdateStore.getState().setState), []);
  useEffect(() => {
    // Its outcome arrives as a state.
    if (isReady) window.updateAPI.install().catch(() => undefined);
  }, [isReady]);

  // Maintenance only changes the returned value. The installation depends on `isReady`, so it
  // starts regardless.
  return isDue && !isMaintenanceBlocked;
};
