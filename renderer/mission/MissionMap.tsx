import { useEffect, useRef, useState } from 'react';
import { redrawOnChanges } from '../attention.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { BaseLayerPicker } from '../map/BaseLayerPicker.tsx';
import { createMapTileOptions } from '../map/baseLayers.ts';
import { AutonomousFlightsOnMissionMap } from '../map/fleet/AutonomousFlightsOnMissionMap.tsx';
import { useMissionStore } from '../state/missionStore.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { formatNumber } from '../texts/amounts.ts';
import { fill, t } from '../texts/texts.ts';
import { createMissionMap, type MissionMapRenderer } from './missionMap.ts';
import './missionMap.css';
import { useDistanceBetweenAirports, useRemainingDistance } from '../flight/useShownMission.ts';
import { clearAiSelection } from '../map/fleet/selectedCrewFlight.ts';
import { onMapClick } from '../map/shapes.ts';

const layers = createMapTileOptions(14);
const none = '---';
const DRAW_MS = 250;

const SpecLine = () => {
  const type = useUnsavedFlightState((flight) => flight.requiredType);
  if (!type) return null;
  const { short_name, display_name, cruise_speed_kts: speed, service_ceiling_ft: ceiling } = type;
  return (
    <p className="spec">
      <b>{fill(t('mas_ac_spec_title'), { name: short_name || display_name })}</b>
      <span>
        {t('mas_cruise_speed')} <b>{speed ? `${speed} kts` : none}</b>
      </span>
      <span>
        {t('mas_service_ceiling')} <b>{ceiling ? `${formatNumber(ceiling)} ft` : none}</b>
      </span>
    </p>
  );
};

const Way = () => {
  const total = useDistanceBetweenAirports();
  const remaining = useRemainingDistance();
  const share = total && remaining !== null ? Math.min(1, Math.max(0, (total - remaining) / total)) : 0;
  const text =
    remaining !== null
      ? `${formatNumber(remaining)}${t('mas_dist_unit')}`
      : total
        ? `${t('mas_dist_total_pre')}${formatNumber(total)} NM`
        : t('mas_dist_calc');
  return (
    <div className="route-progress">
      <progress value={share} aria-label={t('mas_dist_rem')} />
      <span>{text}</span>
    </div>
  );
};

/** Shows the map of one leg. The way back of a round trip has a map of its own. */
export const MissionMap = ({ isActive }: { readonly isActive: boolean }) => {
  const place = useRef<HTMLDivElement>(null);
  const [view, setView] = useState<MissionMapRenderer | null>(null);
  // The map is made when the player first looks at it, because it would load its tiles even while hidden.
  const [isWanted, setIsWanted] = useState(isActive);
  if (isActive && !isWanted) setIsWanted(true);
  const departure = useUnsavedFlightState((flight) => flight.departure);
  const arrival = useUnsavedFlightState((flight) => flight.arrival);
  const waypoints = useMissionStore((store) => store.sbWaypoints);
  const fixes = useMissionStore((store) => store.sbFixes);

  useEffect(() => {
    if (!place.current || !isWanted) return;
    const created = createMissionMap(place.current);
    onMapClick(created.map, clearAiSelection);
    setView(created);
    return created.remove;
  }, [isWanted]);
  useEffect(() => view?.setShown(isActive), [view, isActive]);
  useEffect(() => {
    if (departure && arrival) view?.showRoute([departure, arrival], waypoints, fixes);
  }, [view, departure, arrival, waypoints, fixes]);
  // Samples come up to fifty times a second. The map doesn't need so many.
  useEffect(() => {
    if (!view || !isActive) return;
    const draw = () => {
      const { flightTrail, phase } = useMissionStore.getState();
      view.showTrail(flightTrail);
      view.showAircraft(useSimConnectStore.getState().flightData, phase !== 'IDLE');
    };
    return redrawOnChanges(DRAW_MS, draw, [useMissionStore.subscribe, useSimConnectStore.subscribe]);
  }, [view, isActive]);

  return (
    <section className="mission-map">
      <div ref={place} className="map" />
      {view && <AutonomousFlightsOnMissionMap map={view.map} />}
      <footer>
        <SpecLine />
        <BaseLayerPicker map={view?.map ?? null} options={layers} />
        <Way />
      </footer>
    </section>
  );
};
