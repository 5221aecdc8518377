import { useEffect, useReducer } from 'react';
import { type HudSimStatus, hudSimStatus, staleInMs } from './hudSimStatus.ts';
import type { SimConnect } from './simConnectStore.ts';

/** The status of this moment, also when the samples stop. */
export const useHudSimStatus = (link: SimConnect): HudSimStatus => {
  const [, renderAgain] = useReducer((times: number) => times + 1, 0);
  const status = hudSimStatus(link);
  useEffect(() => {
    const staleIn = staleInMs(link, status);
    if (staleIn === null) return;
    const timer = setTimeout(renderAgain, staleIn);
    return () => clearTimeout(timer);
  });
  return status;
};
