import type { Map as LeafletMap } from 'leaflet';
import { useEffect } from 'react';
import { usePlayerStore } from '../state/playerStore.ts';
import { showAirportsInView } from './airportsInView.ts';
import { openAirport } from './travel/openAirport.ts';

/** The map opens at this zoom: large airports alone would only cover the player's own. */
const QUIET_ZOOM = 5;

/** Every airport of the view, the further in the more. The player's own has a marker instead. */
export const Airports = ({ map }: { readonly map: LeafletMap }) => {
  const current = usePlayerStore(({ currentAirportIcao }) => currentAirportIcao);
  useEffect(() => {
    const { remove } = showAirportsInView(map, {
      isShown: ({ icao }, zoom) => zoom !== QUIET_ZOOM && icao !== current,
      onPick: ({ icao }) => void openAirport(map, icao),
    });
    return remove;
  }, [map, current]);
  return null;
};
