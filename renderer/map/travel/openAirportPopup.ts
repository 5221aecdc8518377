/** Opens the popup about an airport that was clicked on the map. */
import type { Map as LeafletMap } from 'leaflet';
import type { Airport } from '../../../rules/records/airports.ts';
import { playSfx } from '../../sound/soundEffects.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { loadAirports, useAirports } from '../../state/referenceData.ts';
import { coordinatesInNearestWorldCopy } from '../gameMap.ts';
import { showAirport } from '../mapPopups.ts';
import { showTravelMessage, useTravel } from './playerTravel.ts';

/**
 * The country to which nobody can travel. Its airports have no popup, except where the player is, or has a hub or an aircraft.
 */
const BLOCKED_COUNTRY = 'KP';

/** Opens the popup about the airport, or tells the player that nobody can travel to its country. */
const tellOfAirport = async (map: LeafletMap, icao: string): Promise<void> => {
  const { currentAirportIcao, hubIcaos, aircraft } = usePlayerStore.getState();
  await loadAirports([icao, currentAirportIcao]);
  const airport = useAirports.getState()[icao];
  // If the map has been closed meanwhile, there is no place for the popup.
  if (!airport || !map.getContainer().isConnected) return;
  const isOwn = [currentAirportIcao, ...hubIcaos, ...aircraft.map(({ parked_icao }) => parked_icao)].includes(icao);
  if (airport.iso_country === BLOCKED_COUNTRY && !isOwn) return showTravelMessage('blocked');
  useTravel.setState({ error: null });
  showAirport(icao, map.latLngToContainerPoint(coordinatesInNearestWorldCopy(map, airport)));
};

export const openAirportPopup = (map: LeafletMap, icao: string): Promise<void> => {
  playSfx('/sounds/ui/click_airport.mp3');
  return tellOfAirport(map, icao);
};

/** The latitude in degrees at which the map ends. Airports nearer to a pole can't be clicked. */
const LAST_LATITUDE = 85.0511287798;

/** To be called when the view has arrived at the airport. Opens the airport's popup if the map can't show its dot. */
export const openPolarAirport = async (map: LeafletMap, { icao, lat }: Pick<Airport, 'icao' | 'lat'>): Promise<void> => {
  if (Math.abs(lat) > LAST_LATITUDE) await tellOfAirport(map, icao);
};
