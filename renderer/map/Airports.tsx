import { useEffect } from 'react';
import { usePlayerStore } from '../state/playerStore.ts';
import { showAirportsInView } from './airportsInView.ts';
import type { GameMap } from './gameMap.ts';
import { openAirportPopup } from './travel/openAirportPopup.ts';

/**
 * The zoom level at which the map opens. At this level, no airports are shown, because they would only cover the player's own
 * markers.
 */
const QUIET_ZOOM = 5;

/**
 * Shows the airports in view, and more of them at a higher zoom. The airport where the player is gets no dot, because it has a
 * marker.
 */
export const Airports = ({ map }: { readonly map: GameMap }) => {
  const current = usePlayerStore(({ currentAirportIcao }) => currentAirportIcao);
  useEffect(
    () =>
      showAirportsInView(map, {
        isShown: ({ icao }, zoom) => zoom !== QUIET_ZOOM && icao !== current,
        onPick: ({ icao }) => void openAirportPopup(map, icao),
      }),
    [map, current],
  );
  return null;
};
