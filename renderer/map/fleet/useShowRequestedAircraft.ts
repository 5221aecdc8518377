import type { Point } from 'maplibre-gl';
import { useEffect } from 'react';
import { forgetPlaceToShow, usePlaceToShow } from '../../state/placeToShowOnMap.ts';
import { flyTo, type GameMap, pointOnMap } from '../gameMap.ts';
import { type CompanyFlight, projectAiOverlay } from './drawFlightsOnMap.ts';

/** Moves the view to the aircraft that another screen has asked for, and then opens its card. */
export const useShowRequestedAircraft = (
  map: GameMap,
  flights: readonly CompanyFlight[],
  show: (id: number, at: Point) => void,
): void => {
  const target = usePlaceToShow(({ aircraftId }) => aircraftId);
  useEffect(() => {
    const flight = flights.find(({ aircraftId }) => aircraftId === target);
    if (!flight) return;
    forgetPlaceToShow();
    const { aircraft } = projectAiOverlay(flight.from, flight.to, flight.progress);
    flyTo(map, aircraft, 6, 1.2, () => show(flight.id, pointOnMap(map, aircraft)));
  }, [map, flights, target, show]);
};
