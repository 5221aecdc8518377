/** Creates the map on which the player picks the first hub. */
import type { AirportInBounds } from '../../../bridge/referenceCatalogues.ts';
import { showAirportsInView } from '../../map/airportsInView.ts';
import { coordinatesInNearestWorldCopy, createGameMap } from '../../map/gameMap.ts';

export const createHubChoiceMap = (container: HTMLElement, onPick: (airport: AirportInBounds) => void) => {
  const map = createGameMap(container, { center: [35, 128], zoom: 7, minZoom: 2, maxZoom: 13 });
  const airports = showAirportsInView(map, { onPick });
  return {
    map,
    flyTo: (airport: Pick<AirportInBounds, 'lat' | 'lon'>, onArrival: () => void): void => {
      map.once('moveend', onArrival);
      map.flyTo(coordinatesInNearestWorldCopy(map, airport), 11, { duration: 1.2 });
    },
    remove: (): void => {
      airports.remove();
      map.remove();
    },
  };
};
