import { useEffect, useReducer } from 'react';
import { ensureListeners } from '../flight/simConnectListeners.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { type HudSimStatus, hudSimStatus, msUntilStale } from './hudSimStatusAndColour.ts';

/**
 * Returns the simulator's current status, which changes even if no more samples arrive. The calling component is rendered only
 * when the status changes.
 */
export const useHudSimStatus = (): HudSimStatus => {
  const [, renderAgain] = useReducer((times: number) => times + 1, 0);
  const status = useSimConnectStore((link) => hudSimStatus(link));
  useEffect(ensureListeners, []);
  useEffect(() => {
    const staleIn = msUntilStale(useSimConnectStore.getState(), status);
    if (staleIn === null) return;
    const timer = setTimeout(renderAgain, staleIn);
    return () => clearTimeout(timer);
  });
  return status;
};
