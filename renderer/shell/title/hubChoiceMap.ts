/** Creates the map on which the player picks the first hub. */
import type { AirportInBounds } from '../../../bridge/referenceCatalogues.ts';
import { showAirportsInView } from '../../map/airportsInView.ts';
import { createGameMap, flyTo } from '../../map/gameMap.ts';

export const createHubChoiceMap = (container: HTMLElement, onPick: (airport: AirportInBounds) => void) => {
  const map = createGameMap(container, { center: { lat: 35, lon: 128 }, zoom: 7, minZoom: 2, maxZoom: 13 });
  const hideAirports = showAirportsInView(map, { onPick });
  return {
    map,
    flyTo: (airport: Pick<AirportInBounds, 'lat' | 'lon'>, onArrival: () => void) => flyTo(map, airport, 11, 1.2, onArrival),
    remove: (): void => {
      hideAirports();
      map.remove();
    },
  };
};
