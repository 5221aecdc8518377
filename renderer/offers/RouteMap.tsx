import { useEffect, useRef, useState } from 'react';
import type { Position } from '../../rules/records/columns.ts';
import { useStaffStore } from '../employees/staffStore.ts';
import { BaseLayerPicker } from '../map/BaseLayerPicker.tsx';
import { createMapTileOptions, normalizeMapTileTheme, saveMapTileTheme } from '../map/baseLayers.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { getEmpName } from '../texts/recordTexts.ts';
import type { CrewFlight } from './crewFlights.ts';
import type { Route } from './offerDetails.ts';
import { loadAirports, useAirports } from './referenceData.ts';
import './routeMap.css';
import { createRouteMap } from './routeMap.ts';

const layers = createMapTileOptions(11);

/** Those whose airports are known. */
const useCrewFlights = (): readonly CrewFlight[] => {
  const missions = usePlayerStore((player) => player.aiActiveMissions);
  const employees = useStaffStore((staff) => staff.employees);
  const airports = useAirports();
  useEffect(() => void loadAirports(missions.flatMap(({ from_icao, to_icao }) => [from_icao, to_icao])), [missions]);
  return missions.flatMap(({ from_icao, to_icao, elapsed_sec, total_sec, pilot_hired_id }) => {
    const [from, to] = [airports[from_icao], airports[to_icao]];
    if (!from || !to) return [];
    const pilot = employees.find(({ hired_id }) => hired_id === pilot_hired_id);
    const progress = Math.min(1, elapsed_sec / Math.max(1, total_sec));
    return { from, to, toIcao: to_icao, progress, pilot: (pilot && getEmpName(pilot)) ?? 'AI' };
  });
};

interface Props extends Route {
  /** Of the player's own flight plan for this route. */
  readonly fixes: readonly Position[] | null;
}

export const RouteMap = ({ dep, arr, fixes }: Props) => {
  const place = useRef<HTMLDivElement>(null);
  const [map, setMap] = useState<ReturnType<typeof createRouteMap> | null>(null);
  const [theme, setTheme] = useState(normalizeMapTileTheme);
  const trail = useMissionStore(({ flightTrail }) => flightTrail);
  const flights = useCrewFlights();

  useEffect(() => {
    if (!place.current) return;
    const created = createRouteMap(place.current, dep, arr);
    setMap(created);
    return created.remove;
  }, [dep, arr]);
  useEffect(() => map?.showBaseLayer(layers.find(({ key }) => key === theme) ?? layers[0]), [map, theme]);
  useEffect(() => map?.showPlan(fixes), [map, fixes]);
  useEffect(() => map?.showTrail(trail), [map, trail]);
  // The list is a new one each time: what it says counts.
  const drawn = JSON.stringify(flights);
  useEffect(() => map?.showCrews(JSON.parse(drawn)), [map, drawn]);
  return (
    <div className="route-map">
      <div ref={place} className="map" />
      <BaseLayerPicker
        options={layers}
        chosen={theme}
        onChoose={({ key }) => {
          saveMapTileTheme(key);
          setTheme(key);
        }}
      />
    </div>
  );
};
