import type { Map as LeafletMap } from 'leaflet';
import { useCallback, useEffect, useRef, useState } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import { forgetPlaceToShow, usePlaceToShow } from '../state/placeToShowOnMap.ts';
import { t } from '../texts/texts.ts';
import { AirportCodeField, useAirportCodeEntry } from './AirportCodeField.tsx';
import { coordinatesInNearestWorldCopy } from './gameMap.ts';
import { closeAirportPopup } from './mapPopups.ts';
import { HighlightedAirportMarker } from './PlayerAndHubMarkers.tsx';
import { openPolarAirport } from './travel/openAirportPopup.ts';

/**
 * Focuses the marker of the found airport, so that Enter opens the popup about the airport. The airport's dot can't have the
 * focus, because it is only painted on a canvas.
 */
const focusFound = (map: LeafletMap): void => {
  const marker = map.getContainer().querySelector('.found-place')?.parentElement;
  marker?.focus({ preventScroll: true });
};

/** Lets the player find an airport by its code. Also shows an airport that another screen has asked for. */
export const AirportSearch = ({ map }: { readonly map: LeafletMap }) => {
  const [found, setFound] = useState<AirportWithRunways | null>(null);
  const target = usePlaceToShow(({ icao }) => icao);
  /**
   * Whether the player has begun to type the next code, or to pull the map. If so, the focus doesn't move to the found airport: it
   * would leave the field, or move the map back.
   */
  const hasGoneOn = useRef(false);
  useEffect(() => {
    const goOn = () => {
      hasGoneOn.current = true;
    };
    map.on('dragstart', goOn);
    return () => void map.off('dragstart', goOn);
  }, [map]);

  const show = useCallback(
    (airport: AirportWithRunways): void => {
      setFound(airport);
      hasGoneOn.current = false;
      // The popup of another airport would stay in the middle of the screen, beside the found one.
      closeAirportPopup();
      map.once('moveend', () => {
        if (!hasGoneOn.current) focusFound(map);
        void openPolarAirport(map, airport);
      });
      map.flyTo(coordinatesInNearestWorldCopy(map, airport), 11, { duration: 1.2 });
    },
    [map],
  );
  const entry = useAirportCodeEntry(show);
  const { write } = entry;
  useEffect(() => {
    if (!target) return;
    let isCurrent = true;
    write(target);
    window.airportsAPI.getByIcao(target).then(
      (airport) => {
        if (!isCurrent || !airport) return;
        show(airport);
        forgetPlaceToShow();
      },
      (error) => console.warn(`[map] no airport ${target}:`, error),
    );
    return () => {
      isCurrent = false;
    };
  }, [target, show, write]);

  return (
    <form
      className="airport-search"
      onSubmit={entry.handleIcaoSearch}
      onInput={() => {
        hasGoneOn.current = true;
      }}
    >
      <AirportCodeField entry={entry} aria-label={t('map_search_title')} title={t('map_search_title')} />
      <HighlightedAirportMarker
        map={map}
        airport={found}
        className="found-place"
        // The marker of the found airport lies above all others.
        zIndexOffset={2500}
        title={found ? `${msfsAirportCode(found.icao)} – ${found.name}` : ''}
      />
    </form>
  );
};
