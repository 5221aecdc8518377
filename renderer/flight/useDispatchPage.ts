/** Opens the page of the planning service on which the player makes his flight plan. */
import { useRef } from 'react';
import { SUPERSEDED, waitForCurrentAircraft } from '../state/aircraftRecognition.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { simbriefDispatchUrl } from '../state/simbrief.ts';

interface Way {
  readonly departure: string;
  readonly arrival: string;
}

/** Once it is known which aircraft is loaded, since the page is told its type. By then the player may want another one. */
export const useDispatchPage = ({ departure, arrival }: Way, isWanted = () => true) => {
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
