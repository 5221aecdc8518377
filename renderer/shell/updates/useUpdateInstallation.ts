import { useEffect } from 'react';
import { useMissionStore } from '../../state/missionStore.ts';
import { useGameEntryStatus } from '../../state/useGameEntryStatus.ts';
import { shouldBlockGameEntry } from './updateScreenRulesAndTexts.ts';
import { subscribeStartupUpdate, useUpdateStore } from './useUpdateStore.ts';

/** Installs the update once it is downloaded. Returns true while the update screen has to replace all others. */
export const useUpdateInstallation = (): boolean => {
  const { state, isDismissed } = useUpdateStore();
  const { isStarted, isMaintenanceBlocked } = useGameEntryStatus();
  const hasMission = useMissionStore(({ activeMission }) => activeMission !== null);
  const isDue = shouldBlockGameEntry(state, isDismissed, isStarted && hasMission);
  const isReady = isDue && state.phase === 'downloaded';

  useEffect(() => subscribeStartupUpdate(window.updateAPI, useUpdateStore.getState().setState), []);
  useEffect(() => {
    // The outcome of the installation arrives as a new `state`.
    if (isReady) window.updateAPI.install().catch(() => undefined);
  }, [isReady]);

  return isDue && !isMaintenanceBlocked;
};
