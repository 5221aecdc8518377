import type { Map as LeafletMap } from 'leaflet';
import { useEffect, useState } from 'react';
import { createFlightLayer } from './drawFlightsOnMap.ts';
import { crewFlightStyleOnMissionMap } from './flightStyles.ts';
import { selectCrewFlight, useSelectedCrewFlight } from './selectedCrewFlight.ts';
import { useCrewFlights } from './useCompanyFlights.ts';

/** Shows the flights of hired crews on the map of the player's own mission. */
export const AutonomousFlightsOnMissionMap = ({ map }: { readonly map: LeafletMap }) => {
  const flights = useCrewFlights();
  const { flightId } = useSelectedCrewFlight();
  const [layer, setLayer] = useState<ReturnType<typeof createFlightLayer> | null>(null);
  useEffect(() => {
    const created = createFlightLayer(map, crewFlightStyleOnMissionMap, selectCrewFlight);
    setLayer(created);
    return created.remove;
  }, [map]);
  useEffect(() => layer?.show(flights), [layer, flights]);
  useEffect(() => layer?.choose(flightId), [layer, flightId]);
  return null;
};
