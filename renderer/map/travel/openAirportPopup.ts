/** Opens the popup about an airport that was clicked on the map. */
import type { Point } from 'maplibre-gl';
import type { Airport } from '../../../rules/records/airports.ts';
import { playSfx } from '../../sound/soundEffects.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { loadAirports, useAirports } from '../../state/referenceData.ts';
import { type GameMap, LAST_LATITUDE, pointOnMap } from '../gameMap.ts';
import { showAirport } from '../mapPopups.ts';
import { showTravelMessage, useTravel } from './playerTravel.ts';

/**
 * The country to which nobody can travel. Its airports have no popup, except where the player is, or has a hub or an aircraft.
 */
const BLOCKED_COUNTRY = 'KP';

/** Opens the popup about the airport, or tells the player that nobody can travel to its country. */
const tellOfAirport = async (map: GameMap, icao: string, at?: Point): Promise<void> => {
  const { currentAirportIcao, hubIcaos, aircraft } = usePlayerStore.getState();
  await loadAirports([icao, currentAirportIcao]);
  const airport = useAirports.getState()[icao];
  // If the map has been closed meanwhile, there is no place for the popup.
  if (!airport || !map.getContainer().isConnected) return;
  const isOwn = [currentAirportIcao, ...hubIcaos, ...aircraft.map(({ parked_icao }) => parked_icao)].includes(icao);
  if (airport.iso_country === BLOCKED_COUNTRY && !isOwn) return showTravelMessage('blocked');
  useTravel.setState({ error: null });
  showAirport(icao, at ?? pointOnMap(map, airport));
};

export const openAirportPopup = (map: GameMap, icao: string): Promise<void> => {
  playSfx('/sounds/ui/click_airport.mp3');
  return tellOfAirport(map, icao);
};

/**
 * To be called when the view has arrived at the airport. Opens the airport's popup in the middle of the map if the airport is so
 * near to a pole that the map can't show its dot.
 */
export const openPolarAirport = async (map: GameMap, { icao, lat }: Pick<Airport, 'icao' | 'lat'>): Promise<void> => {
  if (Math.abs(lat) > LAST_LATITUDE) await tellOfAirport(map, icao, map.project(map.getCenter()));
};
