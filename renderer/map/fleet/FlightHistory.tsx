import { useEffect } from 'react';
import type { AiFlightRow } from '../../../rules/records/autonomousMissions.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { loadAirports, useAirports } from '../../state/referenceData.ts';
import { useNow } from '../../time/useNow.ts';
import { useAsyncResult } from '../../widgets/useAsyncResult.ts';
import type { GameMap } from '../gameMap.ts';
import { addRoutes } from '../routes.ts';
import { flightHistoryStyle } from './flightStyles.ts';

interface Props {
  readonly map: GameMap;
  readonly aircraftId: number;
}

const noFlights: readonly AiFlightRow[] = [];

const readHistory = async (aircraftId: number): Promise<readonly AiFlightRow[]> => {
  const flights = await window.aiMissionsAPI.getFlightHistory(aircraftId);
  await loadAirports(flights.flatMap(({ dep_icao, arr_icao }) => [dep_icao, arr_icao]));
  return flights;
};

/** Draws where an aircraft flew today without the player. */
export const FlightHistory = ({ map, aircraftId }: Props) => {
  const today = new Date(useNow(60_000)).toDateString();
  // This string changes whenever a flight begins or ends, so that the history is read again.
  const moves = usePlayerStore(({ aiActiveMissions, aircraft }) =>
    [aircraft.find(({ id }) => id === aircraftId)?.transit_eta, ...aiActiveMissions.map(({ id }) => id)].join(),
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: `today` and `moves` only decide when the history is read
  const flights = useAsyncResult(
    () => readHistory(aircraftId),
    [aircraftId, today, moves],
    noFlights,
    '[ai-history] local history read failed',
  );
  useEffect(() => {
    const airports = useAirports.getState();
    const routes = flights.flatMap(({ dep_icao: fromIcao, arr_icao: toIcao }) => {
      const [from, to] = [airports[fromIcao], airports[toIcao]];
      return from && to ? [{ from, to, fromIcao, toIcao }] : [];
    });
    return addRoutes(map, routes, flightHistoryStyle);
  }, [map, flights]);
  return null;
};
