import { useEffect } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useAirport } from '../state/referenceData.ts';
import { fill, t } from '../texts/texts.ts';
import { addMarker, type GameMap, onMarkerPress, setMarkerTooltip, textElement } from './gameMap.ts';
import { openAirportPopup } from './travel/openAirportPopup.ts';

interface Props {
  readonly map: GameMap;
  readonly airport: AirportWithRunways | null;
  readonly className: 'current-place' | 'hub-place' | 'found-place';
  readonly sign?: string;
  readonly title: string;
  readonly level: number;
}

/** Marks a special airport, such as the company's hub. A click on the marker opens the popup about the airport. */
export const HighlightedAirportMarker = ({ map, airport, className, sign = '', title, level }: Props) => {
  useEffect(() => {
    if (!airport) return;
    const marker = addMarker(map, airport, textElement(className, sign), { level });
    onMarkerPress(marker, () => void openAirportPopup(map, airport.icao));
    setMarkerTooltip(marker, title);
    return () => void marker.remove();
  }, [map, airport, className, sign, title, level]);
  return null;
};

const titleOf = (key: 'map_cur_location' | 'map_hub_airport', icao: string): string =>
  fill(t(key), { icao: msfsAirportCode(icao) });

/** Marks the airport where the player is, and the hub of their company. */
export const PlayerAndHubMarkers = ({ map }: { readonly map: GameMap }) => {
  const { currentAirportIcao: current, hubIcaos } = usePlayerStore();
  const [hub = ''] = hubIcaos;
  const [currentAirport, hubAirport] = [useAirport(current), useAirport(hub)];
  return (
    <>
      <HighlightedAirportMarker
        map={map}
        airport={currentAirport}
        className="current-place"
        level={3}
        title={titleOf('map_cur_location', current)}
      />
      <HighlightedAirportMarker
        map={map}
        airport={hubAirport}
        className="hub-place"
        sign="★"
        level={5}
        title={titleOf('map_hub_airport', hub)}
      />
    </>
  );
};
