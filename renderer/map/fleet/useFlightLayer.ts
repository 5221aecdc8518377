import type { Point } from 'maplibre-gl';
import { useEffect, useState } from 'react';
import type { GameMap } from '../gameMap.ts';
import { type CompanyFlight, createFlightLayer, type FlightStyle } from './drawFlightsOnMap.ts';

/** Draws the flights as long as the component is shown. Returns null until the layer exists. */
export const useFlightLayer = (
  map: GameMap,
  style: FlightStyle,
  onChoose: (id: number, at: Point) => void,
  flights: readonly CompanyFlight[],
): ReturnType<typeof createFlightLayer> | null => {
  const [layer, setLayer] = useState<ReturnType<typeof createFlightLayer> | null>(null);
  useEffect(() => {
    const created = createFlightLayer(map, style, onChoose);
    setLayer(created);
    return created.remove;
  }, [map, style, onChoose]);
  useEffect(() => layer?.show(flights), [layer, flights]);
  return layer;
};
