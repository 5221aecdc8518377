import type { Map as LeafletMap } from 'leaflet';
import { useEffect } from 'react';
import { useMissionStore } from '../state/missionStore.ts';
import { useAirport } from '../state/referenceData.ts';
import { onMapMove } from './gameMap.ts';
import { createRoute, type RouteStyle } from './routes.ts';

const COLOR = '#ffe600';
const style: RouteStyle = { color: COLOR, line: { color: COLOR, weight: 2, dashArray: '8 5', opacity: 0.85 }, dot: 4 };

/** Shows the route of the player's own mission. */
export const MissionRoute = ({ map }: { readonly map: LeafletMap }) => {
  const mission = useMissionStore(({ activeMission }) => activeMission);
  const [from, to] = [useAirport(mission?.departure), useAirport(mission?.arrival)];
  const isCompetitive = mission?.isCompetitive === true;
  useEffect(() => {
    if (!from || !to) return;
    // An ordinary mission begins where the player is. The map marks this airport anyway, so only a contract's route shows the
    // code of the departure airport.
    const route = createRoute({ from, to, fromIcao: isCompetitive ? from.icao : null, toIcao: to.icao }, style);
    route.layers.addTo(map);
    const unfollow = onMapMove(map, route.turnTo);
    return () => {
      unfollow();
      route.layers.remove();
    };
  }, [map, from, to, isCompetitive]);
  return null;
};
