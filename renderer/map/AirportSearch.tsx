import type { Map as LeafletMap } from 'leaflet';
import { type SyntheticEvent, useCallback, useEffect, useState } from 'react';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import { msfsAirportCode } from '../../rules/staff/airportCode.ts';
import { forgetMapTarget, useMapTarget } from '../shell/game/mapTarget.ts';
import { t } from '../texts/texts.ts';
import { placeInView } from './gameMap.ts';
import { AirportMarker } from './HomeMarkers.tsx';
import { openPolarAirport } from './travel/openAirport.ts';

/** With the keyboard the next Enter then tells of the airport: its dot is only painted. */
const focusFound = (map: LeafletMap): void => {
  const marker = map.getContainer().querySelector('.found-place')?.parentElement;
  marker?.focus({ preventScroll: true });
};

/** Finds an airport by its code, also the one that another screen asked for. */
export const AirportSearch = ({ map }: { readonly map: LeafletMap }) => {
  const [code, setCode] = useState('');
  const [isMissing, setIsMissing] = useState(false);
  const [found, setFound] = useState<AirportWithRunways | null>(null);
  const target = useMapTarget(({ icao }) => icao);

  const show = useCallback(
    (airport: AirportWithRunways): void => {
      setFound(airport);
      map.once('moveend', () => {
        focusFound(map);
        void openPolarAirport(map, airport);
      });
      map.flyTo(placeInView(map, airport), 11, { duration: 1.2 });
    },
    [map],
  );
  useEffect(() => {
    if (!target) return;
    let isCurrent = true;
    setCode(target.toUpperCase());
    setIsMissing(false);
    void window.airportsAPI.getByIcao(target).then((airport) => {
      if (!isCurrent || !airport) return;
      show(airport);
      forgetMapTarget();
    });
    return () => {
      isCurrent = false;
    };
  }, [target, show]);

  const handleIcaoSearch = async (event: SyntheticEvent) => {
    event.preventDefault();
    const icao = code.trim();
    if (!icao) return;
    const airport = await window.airportsAPI.getByIcao(icao).catch(() => null);
    setIsMissing(!airport);
    if (!airport) return;
    setCode('');
    show(airport);
  };
  return (
    <form className="airport-search" onSubmit={handleIcaoSearch}>
      <input
        value={code}
        maxLength={4}
        spellCheck={false}
        aria-label={t('map_search_title')}
        aria-invalid={isMissing}
        title={t('map_search_title')}
        placeholder={t('map_search_placeholder')}
        onChange={({ target: { value } }) => {
          setCode(value.toUpperCase());
          setIsMissing(false);
        }}
      />
      {/* No submit button: a disabled one would hold back Enter, and with it the word that nothing was found. */}
      <button type="button" className="primary" disabled={code.length < 2} onClick={handleIcaoSearch}>
        {t('map_search_go')}
      </button>
      {isMissing && (
        <p className="error" role="alert">
          {t('map_not_found')}
        </p>
      )}
      <AirportMarker
        {...{ map, airport: found, className: 'found-place', zIndexOffset: 1000 }}
        title={found ? `${msfsAirportCode(found.icao)} – ${found.name}` : ''}
      />
    </form>
  );
};
