import { useEffect } from 'react';
import { useMissionStore } from '../../state/missionStore.ts';
import { useGameEntry } from '../useGameEntry.ts';
import { isForceUpdate, shouldBlockGameEntry } from './updateRules.ts';
import { subscribeStartupUpdate, useUpdateStore } from './useUpdateStore.ts';

/** True while an update stands between the player and everything else. */
export const useUpdateGate = (): boolean => {
  const { state, isDismissed } = useUpdateStore();
  const { isStarted, isMaintenanceBlocked } = useGameEntry();
  const hasMission = useMissionStore(({ activeMission }) => activeMission !== null);
  // The update's screen would end the watch over the flight, and the installation the program.
  const canWait = isStarted && hasMission && !isForceUpdate(state);
  const isReady = state.phase === 'downloaded' && !canWait;

  useEffect(() => subscribeStartupUpdate(window.updateAPI, useUpdateStore.getState().setState), []);
  useEffect(() => {
    // Its outcome arrives as a state.
    if (isReady) window.updateAPI.install().catch(() => undefined);
  }, [isReady]);

  return !isMaintenanceBlocked && !canWait && shouldBlockGameEntry(state, isDismissed);
};
