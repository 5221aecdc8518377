/** The company as the server knows it. True once the stores show it, or once it is clear that they can't. */
import { useEffect, useState } from 'react';
import type { AuthorityStatus } from '../../../rules/records/server/connection.ts';
import { triggerCloudSaveUpload } from '../../state/cloudSaveUpload.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { isNewGame } from '../entryFlags.ts';
import { createAuthoritySyncRecovery } from './authoritySyncRecovery.ts';

let status: AuthorityStatus = { phase: 'OFFLINE', step: null, errorCode: null, syncedAt: null, retryable: false };

export const useCompanyData = (isSignedIn: boolean): boolean => {
  const [isLoaded, setIsLoaded] = useState(false);
  useEffect(() => {
    if (!isSignedIn) return;
    const recovery = createAuthoritySyncRecovery({
      sync: () => window.v1API.authoritySync(),
      getStatus: () => status,
      setStatus: (next) => {
        status = next;
      },
      settled: ({ phase }) => {
        try {
          usePlayerStore.getState().reloadFromDb();
          if (isNewGame && phase === 'READY') triggerCloudSaveUpload();
        } finally {
          // Whatever fails: the player must not wait for ever.
          setIsLoaded(true);
        }
      },
    });
    const onFocus = () => void recovery.recover('focus');
    const onConnection = () => void recovery.recover('connection');
    window.addEventListener('focus', onFocus);
    window.addEventListener('online', onConnection);
    const unsubscribe = window.v1API.onServerAvailability(onConnection);
    void recovery.start();
    return () => {
      recovery.dispose();
      window.removeEventListener('focus', onFocus);
      window.removeEventListener('online', onConnection);
      unsubscribe();
    };
  }, [isSignedIn]);
  return isLoaded;
};
