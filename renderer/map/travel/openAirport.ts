/** A click on an airport of the map tells what it is. */
import type { Map as LeafletMap } from 'leaflet';
import type { Airport } from '../../../rules/records/airports.ts';
import { playSfx } from '../../sound/soundEffects.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { loadAirports, useAirports } from '../../state/referenceData.ts';
import { placeInView } from '../gameMap.ts';
import { showAirport } from '../mapPopups.ts';
import { tellTraveller, useTravel } from './travel.ts';

/** Nobody travels there, but who is there all the same, or has his hub or an aircraft there. */
const BLOCKED_COUNTRY = 'KP';

/** With the distance from where the player is. */
const tellOfAirport = async (map: LeafletMap, icao: string): Promise<void> => {
  const { currentAirportIcao, hubIcaos, aircraft } = usePlayerStore.getState();
  await loadAirports([icao, currentAirportIcao]);
  const airport = useAirports.getState()[icao];
  // The map may have been closed meanwhile.
  if (!airport || !map.getContainer().isConnected) return;
  const isOwn = [currentAirportIcao, ...hubIcaos, ...aircraft.map(({ parked_icao }) => parked_icao)].includes(icao);
  if (airport.iso_country === BLOCKED_COUNTRY && !isOwn) return tellTraveller('blocked');
  useTravel.setState({ error: null });
  showAirport(icao, map.latLngToContainerPoint(placeInView(map, airport)));
};

export const openAirport = (map: LeafletMap, icao: string): Promise<void> => {
  playSfx('/sounds/ui/click_airport.mp3');
  return tellOfAirport(map, icao);
};

/** Degrees. Nearer to a pole the map has nothing that could be clicked. */
const LAST_LATITUDE = 85.0511287798;

/** Once the view has arrived there. */
export const openPolarAirport = async (map: LeafletMap, { icao, lat }: Pick<Airport, 'icao' | 'lat'>): Promise<void> => {
  if (Math.abs(lat) > LAST_LATITUDE) await tellOfAirport(map, icao);
};
