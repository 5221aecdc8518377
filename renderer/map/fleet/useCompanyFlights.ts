/** Lists the company's flights that are under way. `drawFlightsOnMap.ts` draws them. */
import { useEffect, useMemo } from 'react';
import { calcTransitProgress, getAllTransitingAircraft } from '../../../rules/fleet/aircraftMovedWithoutMission.ts';
import { parseServerTimeMs } from '../../../rules/times.ts';
import { formatAircraftLabel } from '../../looks/aircraftNames.ts';
import { getAiSearchFerryMessage } from '../../state/eventLogLines.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { loadAirports, useAirports } from '../../state/referenceData.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { getEmpName } from '../../texts/staffAndItemNames.ts';
import { useUtcNow } from '../../time/useNow.ts';
import type { CompanyFlight } from './drawFlightsOnMap.ts';

/** Returns the flights of hired crews. A flight is left out until both of its airports are loaded. */
export const useCrewFlights = (): readonly CompanyFlight[] => {
  const missions = usePlayerStore((player) => player.aiActiveMissions);
  const fleet = usePlayerStore((player) => player.aircraft);
  const employees = useStaffStore((staff) => staff.employees);
  const airports = useAirports();
  useEffect(() => void loadAirports(missions.flatMap(({ from_icao, to_icao }) => [from_icao, to_icao])), [missions]);
  return useMemo(
    () =>
      missions.flatMap((mission): CompanyFlight[] => {
        const { id, status, from_icao: fromIcao, to_icao: toIcao, elapsed_sec, total_sec } = mission;
        const [from, to] = [airports[fromIcao], airports[toIcao]];
        if (status !== 'ACTIVE' || !from || !to) return [];
        const pilot = employees.find(({ hired_id }) => hired_id === mission.pilot_hired_id);
        const aircraft = fleet.find((each) => each.id === mission.aircraft_own_id);
        return [
          {
            id,
            aircraftId: mission.aircraft_own_id,
            from,
            to,
            toIcao,
            progress: elapsed_sec / Math.max(1, total_sec),
            name: aircraft?.short_name || mission.aircraft_id,
            title: (pilot && getEmpName(pilot)) || 'AI',
          },
        ];
      }),
    [missions, fleet, employees, airports],
  );
};

/** Returns flights without a mission, such as ferries and deliveries. */
export const useFlightsWithoutMission = () => {
  const hub = usePlayerStore(({ hubIcaos }) => hubIcaos[0] ?? null);
  const fleet = usePlayerStore((player) => player.aircraft);
  const airports = useAirports();
  const moving = useMemo(() => getAllTransitingAircraft(fleet, hub), [fleet, hub]);
  const now = useUtcNow(moving.length > 0 ? 1000 : null);
  useEffect(
    () => void loadAirports(moving.flatMap(({ fromIcao, toIcao }) => (fromIcao ? [fromIcao, toIcao] : [toIcao]))),
    [moving],
  );
  return moving.flatMap((aircraft) => {
    const { id, fromIcao: leaves, toIcao, fromLat: lat, fromLon: lon, etaIso } = aircraft;
    // An aircraft that was called back to the hub during a flight starts from the position where it turned round.
    const from = typeof lat === 'number' && typeof lon === 'number' ? { lat, lon } : airports[leaves ?? ''];
    const [to, progress] = [airports[toIcao], calcTransitProgress(aircraft, now)];
    if (!from || !to || progress === null) return [];
    const arrivesAt = parseServerTimeMs(etaIso);
    const name = formatAircraftLabel(aircraft);
    return [
      {
        id,
        aircraftId: id,
        from,
        to,
        toIcao,
        progress,
        name,
        title: getAiSearchFerryMessage(aircraft) ?? name,
        aircraft,
        leaves,
        arrivesAt,
      },
    ];
  });
};
