import { useEffect } from 'react';
import { useMissionStore } from '../state/missionStore.ts';
import { useAirport } from '../state/referenceData.ts';
import type { GameMap } from './gameMap.ts';
import { addRoutes, type RouteStyle } from './routes.ts';

const COLOR = '#ffe600';
const style: RouteStyle = { color: COLOR, line: { color: COLOR, width: 2, dash: [5, 1.5], opacity: 0.85 }, dot: 4 };

/** Shows the route of the player's own mission. */
export const MissionRoute = ({ map }: { readonly map: GameMap }) => {
  const mission = useMissionStore(({ activeMission }) => activeMission);
  const [from, to] = [useAirport(mission?.departure), useAirport(mission?.arrival)];
  const isCompetitive = mission?.isCompetitive === true;
  useEffect(() => {
    if (!from || !to) return;
    // An ordinary mission begins where the player is. The map marks this airport anyway, so only a contract's route shows the
    // code of the departure airport.
    return addRoutes(map, [{ from, to, fromIcao: isCompetitive ? from.icao : null, toIcao: to.icao }], style);
  }, [map, from, to, isCompetitive]);
  return null;
};
