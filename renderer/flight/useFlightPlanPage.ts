/** Opens the planning service's page on which the player makes their flight plan. */
import { useRef } from 'react';
import { SUPERSEDED, waitForCurrentAircraft } from '../state/aircraftRecognition.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { simbriefDispatchUrl } from '../state/simbrief.ts';

interface Way {
  readonly departure: string;
  readonly arrival: string;
}

/**
 * Returns the function that opens the page. It first waits until the loaded aircraft is known, because the page's address
 * contains its type. Then it asks `isWanted`, since the player may want another page by that time.
 */
export const useFlightPlanPage = ({ departure, arrival }: Way, isWanted = () => true) => {
  const simbriefId = usePlayerStore((player) => player.simbriefId);
  const isOpening = useRef(false);
  return async (): Promise<void> => {
    if (isOpening.current) return;
    isOpening.current = true;
    try {
      const aircraft = await waitForCurrentAircraft();
      if (aircraft === SUPERSEDED || !isWanted()) return;
      await window.externalLinksAPI.openExternal(simbriefDispatchUrl(simbriefId, departure, arrival, aircraft));
    } finally {
      isOpening.current = false;
    }
  };
};
