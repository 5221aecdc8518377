import { useEffect, useRef, useState } from 'react';
import type { FlightLogRow } from '../../rules/records/ledger.ts';
import { BaseLayerPicker } from '../map/BaseLayerPicker.tsx';
import { createMapTileOptions } from '../map/baseLayers.ts';
import type { GameMap } from '../map/gameMap.ts';
import { formatNumber } from '../texts/amounts.ts';
import { t, textForCount } from '../texts/texts.ts';
import { CloseButton } from '../widgets/CloseButton.tsx';
import { Dialog } from '../widgets/Dialog.tsx';
import './flightMap.css';
import { createFlightMap, drawFlights, MAX_ZOOM } from './flightMap.ts';

const layers = createMapTileOptions(MAX_ZOOM);

const FlightMap = ({ flights }: { readonly flights: readonly FlightLogRow[] }) => {
  const place = useRef<HTMLDivElement>(null);
  const [map, setMap] = useState<GameMap | null>(null);
  useEffect(() => {
    if (!place.current) return;
    const created = createFlightMap(place.current);
    setMap(created);
    let isShown = true;
    const icaos = new Set(flights.flatMap(({ dep, arr }) => [dep, arr]));
    window.airportsAPI.getByIcaos([...icaos]).then(
      (airports) => isShown && drawFlights(created, flights, airports),
      (error) => console.warn('[profile] no airports for the map:', error),
    );
    return () => {
      isShown = false;
      created.remove();
    };
  }, [flights]);
  return (
    <div className="flight-map">
      <div ref={place} className="map" />
      <BaseLayerPicker map={map} options={layers} />
    </div>
  );
};

interface Props {
  readonly flights: readonly FlightLogRow[];
  readonly onClose: () => void;
}

/** Shows the flights of the player's career on a map. */
export const FlightMapDialog = ({ flights, onClose }: Props) => (
  <Dialog label={t('log_map_title')} className="flight-map-dialog" onDismiss={onClose}>
    <header>
      <h2>{t('log_map_title')}</h2>
      <p>
        {formatNumber(flights.length)}
        {textForCount('log_records_unit', flights.length)}
      </p>
      <CloseButton onClick={onClose} />
    </header>
    <FlightMap flights={flights} />
  </Dialog>
);
