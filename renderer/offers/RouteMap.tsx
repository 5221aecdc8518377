import { useEffect, useRef, useState } from 'react';
import type { Position } from '../../rules/records/columnTypes.ts';
import { BaseLayerPicker } from '../map/BaseLayerPicker.tsx';
import { createMapTileOptions } from '../map/baseLayers.ts';
import { useCrewFlights } from '../map/fleet/useCompanyFlights.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { ErrorBoundary } from '../widgets/ErrorBoundary.tsx';
import type { RouteAirports } from './computeOfferDetails.ts';
import './routeMap.css';
import { createRouteMap } from './routeMap.ts';

const layers = createMapTileOptions(11);

interface Props extends RouteAirports {
  /** The points of the player's own flight plan for this route. */
  readonly fixes?: readonly Position[] | null;
  /** Whether the map also shows where the player has flown, and the flights of hired crews. */
  readonly hasTraffic?: boolean;
}

const MapOfRoute = ({ dep, arr, fixes = null, hasTraffic = false }: Props) => {
  const place = useRef<HTMLDivElement>(null);
  const [map, setMap] = useState<ReturnType<typeof createRouteMap> | null>(null);
  const trail = useMissionStore(({ flightTrail }) => flightTrail);
  const flights = useCrewFlights();

  useEffect(() => {
    if (!place.current) return;
    const created = createRouteMap(place.current, dep, arr);
    setMap(created);
    return created.remove;
  }, [dep, arr]);
  useEffect(() => map?.showPlan(fixes), [map, fixes]);
  useEffect(() => {
    if (hasTraffic) map?.showTrail(trail);
  }, [map, hasTraffic, trail]);
  useEffect(() => {
    if (hasTraffic) map?.crews.show(flights);
  }, [map, hasTraffic, flights]);
  return (
    <div className="route-map">
      <div ref={place} className="map" />
      <BaseLayerPicker map={map?.map ?? null} options={layers} />
    </div>
  );
};

/** Shows the route of an offer on a map. If the graphics driver can't draw maps, the player can still read and accept the offer. */
export const RouteMap = (props: Props) => (
  <ErrorBoundary name="route-map" as="panel">
    <MapOfRoute {...props} />
  </ErrorBoundary>
);
