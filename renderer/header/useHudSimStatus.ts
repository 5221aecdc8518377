import { useEffect, useReducer } from 'react';
import { ensureListeners } from '../flight/simConnectListeners.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { type HudSimStatus, hudSimStatus, staleInMs } from './hudSimStatus.ts';

/** The status of this moment, also when the samples stop. Its user is drawn when it changes, not with each sample. */
export const useHudSimStatus = (): HudSimStatus => {
  const [, renderAgain] = useReducer((times: number) => times + 1, 0);
  const status = useSimConnectStore((link) => hudSimStatus(link));
  useEffect(ensureListeners, []);
  useEffect(() => {
    const staleIn = staleInMs(useSimConnectStore.getState(), status);
    if (staleIn === null) return;
    const timer = setTimeout(renderAgain, staleIn);
    return () => clearTimeout(timer);
  });
  return status;
};
