/** Opens the planning service's page on which the player makes their flight plan. */
import { useRef } from 'react';
import { usePlayerStore } from '../state/playerStore.ts';
import { REPLACED_BY_NEWER_REQUEST, waitForCurrentAircraft } from '../state/recogniseSimulatorAircraft.ts';
import { simbriefDispatchUrl } from '../state/simbriefFlightPlans.ts';

interface Way {
  readonly departure: string;
  readonly arrival: string;
}

/**
 * Returns the function that opens the page. The function first waits until the loaded aircraft is known, because the page's
 * address contains the aircraft's type. If `isWanted` then returns false, the page isn't opened: the player may have changed the
 * mission meanwhile.
 */
export const useFlightPlannerWebsite = ({ departure, arrival }: Way, isWanted = () => true) => {
  const simbriefId = usePlayerStore((player) => player.simbriefId);
  const isOpening = useRef(false);
  return async (): Promise<void> => {
    if (isOpening.current) return;
    isOpening.current = true;
    try {
      const aircraft = await waitForCurrentAircraft();
      if (aircraft === REPLACED_BY_NEWER_REQUEST || !isWanted()) return;
      await window.externalLinksAPI.openExternal(simbriefDispatchUrl(simbriefId, departure, arrival, aircraft));
    } finally {
      isOpening.current = false;
    }
  };
};
