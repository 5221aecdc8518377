import { useCallback, useEffect, useRef, useState } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import { forgetPlaceToShow, usePlaceToShow } from '../state/placeToShowOnMap.ts';
import { t } from '../texts/texts.ts';
import { AirportCodeField, useAirportCodeEntry } from './AirportCodeField.tsx';
import { flyTo, type GameMap } from './gameMap.ts';
import { closeAirportPopup } from './mapPopups.ts';
import { HighlightedAirportMarker } from './PlayerAndHubMarkers.tsx';
import { openPolarAirport } from './travel/openAirportPopup.ts';

/**
 * Focuses the marker of the found airport, so that Enter opens the popup about the airport. The airport's dot can't have the
 * focus, because it is only painted on a canvas.
 */
const focusFound = (map: GameMap): void => {
  const marker = map.getContainer().querySelector('.found-place')?.parentElement;
  marker?.focus({ preventScroll: true });
};

/** Lets the player find an airport by its code. Also shows an airport that another screen has asked for. */
export const AirportSearch = ({ map }: { readonly map: GameMap }) => {
  const [found, setFound] = useState<AirportWithRunways | null>(null);
  const target = usePlaceToShow(({ icao }) => icao);
  /** Whether the player has begun to type the next code. If so, the focus stays in the field. */
  const hasGoneOn = useRef(false);

  const show = useCallback(
    (airport: AirportWithRunways): void => {
      setFound(airport);
      hasGoneOn.current = false;
      // The popup of another airport would stay in the middle of the screen, beside the found one.
      closeAirportPopup();
      flyTo(map, airport, 11, 1.2, () => {
        if (!hasGoneOn.current) focusFound(map);
        void openPolarAirport(map, airport);
      });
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
        level={6}
        title={found ? `${msfsAirportCode(found.icao)} – ${found.name}` : ''}
      />
    </form>
  );
};
