import type { Map as LeafletMap, Point } from 'leaflet';
import { useEffect } from 'react';
import { forgetPlaceToShow, usePlaceToShow } from '../../state/placeToShowOnMap.ts';
import { type CompanyFlight, projectAiOverlay } from './drawFlightsOnMap.ts';

/** Moves the view to the aircraft that another screen has asked for, and then opens its card. */
export const useShowRequestedAircraft = (
  map: LeafletMap,
  flights: readonly CompanyFlight[],
  show: (id: number, at: Point) => void,
): void => {
  const target = usePlaceToShow(({ aircraftId }) => aircraftId);
  useEffect(() => {
    const flight = flights.find(({ aircraftId }) => aircraftId === target);
    if (!flight) return;
    forgetPlaceToShow();
    const { aircraft } = projectAiOverlay(flight.from, flight.to, flight.progress, map.getCenter().lng);
    map.once('moveend', () => show(flight.id, map.latLngToContainerPoint(aircraft)));
    map.flyTo(aircraft, 6, { duration: 1.2 });
  }, [map, flights, target, show]);
};
