import { useEffect } from 'react';
import type { GameMap } from '../gameMap.ts';
import { crewFlightStyleOnMissionMap } from './flightStyles.ts';
import { selectCrewFlight, useSelectedCrewFlight } from './selectedCrewFlight.ts';
import { useCrewFlights } from './useCompanyFlights.ts';
import { useFlightLayer } from './useFlightLayer.ts';

/** Shows the flights of hired crews on the map of the player's own mission. */
export const AutonomousFlightsOnMissionMap = ({ map }: { readonly map: GameMap }) => {
  const { flightId } = useSelectedCrewFlight();
  const layer = useFlightLayer(map, crewFlightStyleOnMissionMap, selectCrewFlight, useCrewFlights());
  useEffect(() => layer?.choose(flightId), [layer, flightId]);
  return null;
};
