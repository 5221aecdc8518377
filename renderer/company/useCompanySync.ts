/**
 * Brings the page's stores in line with the company on the server. `useCompanySync` returns true once that is done, or once all
 * attempts have failed.
 */
import { useEffect } from 'react';
import type { AuthorityStatus } from '../../rules/records/server/connection.ts';
import { applyMaintenanceLoginReconcile } from '../hangar/reconcileMaintenanceWithServer.ts';
import { runOrLogError } from '../runOrLogError.ts';
import { triggerCloudSaveUpload } from '../state/cloudSaveUpload.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { runWithSingleSaveRead } from '../state/readAndWriteSave.ts';
import { startsInNewGame } from '../state/screenAfterPageReload.ts';
import { useAuthorityStore, useServerAvailabilityStore } from '../state/serverAndSimulatorStatus.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { registerCompanyUpdater } from '../state/updateCompanyFromServer.ts';
import { useGameEntryStatus } from '../state/useGameEntryStatus.ts';
import { callEachMinute } from '../time/callEachMinute.ts';
import { createAuthoritySyncRecovery } from './serverSyncWithRetries.ts';

export { updateCompanyFromServer } from '../state/updateCompanyFromServer.ts';

/**
 * Reloads the page's stores from the save after a synchronisation, even after a failed one, and then lets the player into the
 * game. If one of the steps fails, the others still run.
 */
const loadCompanyIntoStores = async ({ phase }: AuthorityStatus, isCurrent: () => boolean): Promise<void> => {
  const isReady = phase === 'READY';
  await runWithSingleSaveRead(() =>
    Promise.all([
      runOrLogError('[company data] staff', useStaffStore.getState().reloadFromDb),
      runOrLogError('[company data] player', usePlayerStore.getState().reloadFromDb),
    ]),
  );
  if (isReady) await runOrLogError('[company data] mission', useMissionStore.getState().reconcilePersistedMissionPresence);
  // A failed synchronisation brings no news about aircraft in maintenance, so this step is left out.
  if (isReady) await runOrLogError('[company data] maintenance', applyMaintenanceLoginReconcile);
  if (!isCurrent()) return;
  if (startsInNewGame && isReady) await runOrLogError('[company data] upload', triggerCloudSaveUpload);
  useGameEntryStatus.setState({ isCompanyLoaded: true });
};

/**
 * Syncs the company with the server now. After a failure, it tries again when the server can be reached again, when the player
 * returns to the window, and every minute. Returns the function that stops this.
 */
export const keepCompanySynced = (): (() => void) => {
  const own = createAuthoritySyncRecovery({
    sync: () => window.v1API.authoritySync(),
    getStatus: () => useAuthorityStore.getState().status,
    setStatus: useAuthorityStore.getState().setStatus,
    settled: loadCompanyIntoStores,
  });
  const unregister = registerCompanyUpdater(own.start);
  const retry = () => void own.recover('focus');
  const onConnection = () => void own.recover('connection');
  const unsubscribe = useServerAvailabilityStore.subscribe(({ availability }, before) => {
    if (availability.status === 'online' && before.availability.status !== 'online') onConnection();
  });
  window.addEventListener('focus', retry);
  window.addEventListener('online', onConnection);
  const stopRepeating = callEachMinute(retry);
  void own.start();
  return () => {
    own.dispose();
    stopRepeating();
    unregister();
    unsubscribe();
    window.removeEventListener('focus', retry);
    window.removeEventListener('online', onConnection);
  };
};

export const useCompanySync = (isSignedIn: boolean): boolean => {
  useEffect(() => (isSignedIn ? keepCompanySynced() : undefined), [isSignedIn]);
  return useGameEntryStatus(({ isCompanyLoaded }) => isCompanyLoaded);
};
