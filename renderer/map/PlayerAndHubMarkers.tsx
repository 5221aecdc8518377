import { type Map as LeafletMap, marker } from 'leaflet';
import { useEffect } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useAirport } from '../state/referenceData.ts';
import { fill, t } from '../texts/texts.ts';
import {
  coordinatesInNearestWorldCopy,
  createIconFromHtmlElement,
  onMapMove,
  onMarkerPress,
  setMarkerTooltip,
  textElement,
} from './gameMap.ts';
import { openAirportPopup } from './travel/openAirportPopup.ts';

interface Props {
  readonly map: LeafletMap;
  readonly airport: AirportWithRunways | null;
  readonly className: 'current-place' | 'hub-place' | 'found-place';
  readonly sign?: string;
  readonly title: string;
  readonly zIndexOffset: number;
}

/** Marks a special airport, such as the company's hub. A click on the marker opens the popup about the airport. */
export const HighlightedAirportMarker = ({ map, airport, className, sign = '', title, zIndexOffset }: Props) => {
  useEffect(() => {
    if (!airport) return;
    const icon = createIconFromHtmlElement(textElement(className, sign));
    const drawn = marker(coordinatesInNearestWorldCopy(map, airport), { icon, zIndexOffset }).addTo(map);
    setMarkerTooltip(
      onMarkerPress(drawn, () => void openAirportPopup(map, airport.icao)),
      title,
    );
    const unfollow = onMapMove(map, () => drawn.setLatLng(coordinatesInNearestWorldCopy(map, airport)));
    return () => {
      unfollow();
      drawn.remove();
    };
  }, [map, airport, className, sign, title, zIndexOffset]);
  return null;
};

const titleOf = (key: 'map_cur_location' | 'map_hub_airport', icao: string): string =>
  fill(t(key), { icao: msfsAirportCode(icao) });

/** Marks the airport where the player is, and the hub of their company. */
export const PlayerAndHubMarkers = ({ map }: { readonly map: LeafletMap }) => {
  const { currentAirportIcao: current, hubIcaos } = usePlayerStore();
  const [hub = ''] = hubIcaos;
  const [currentAirport, hubAirport] = [useAirport(current), useAirport(hub)];
  return (
    <>
      <HighlightedAirportMarker
        map={map}
        airport={currentAirport}
        className="current-place"
        zIndexOffset={1500}
        title={titleOf('map_cur_location', current)}
      />
      <HighlightedAirportMarker
        map={map}
        airport={hubAirport}
        className="hub-place"
        sign="★"
        zIndexOffset={2000}
        title={titleOf('map_hub_airport', hub)}
      />
    </>
  );
};
