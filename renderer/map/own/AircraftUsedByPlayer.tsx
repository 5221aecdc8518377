import type { Marker } from 'maplibre-gl';
import { useEffect, useState } from 'react';
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { leasePreflightLabel } from '../../../rules/fleet/leasedAircraftReservationBeforeDeparture.ts';
import { isMissionTravelLocked } from '../../../rules/flight/restrictionsDuringMission.ts';
import { redrawOnChanges } from '../../attention.ts';
import { useMissionPhase, useMissionStore } from '../../state/missionStore.ts';
import { forgetPlaceToShow, usePlaceToShow } from '../../state/placeToShowOnMap.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useAirport } from '../../state/referenceData.ts';
import { useSimConnectStore } from '../../state/simConnectStore.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { fill, t } from '../../texts/texts.ts';
import { createAircraftSymbol } from '../aircraftSymbol.ts';
import { addMarker, type GameMap, onMarkerPress, setMarkerTooltip } from '../gameMap.ts';
import { FlightCard } from '../live/FlightCard.tsx';
import { liveFlightDetails } from '../live/liveFlightExchange.ts';
import { MarkerPopup } from '../MarkerPopup.tsx';
import { showOwnAircraft, useClosePopupWhenGone, useMapPopups } from '../mapPopups.ts';
import { createFlownAircraftMarker } from './flownAircraftMarker.ts';

interface Props {
  readonly map: GameMap;
}

interface CardProps extends Props {
  readonly of: 'parked' | 'flown';
  readonly marker: Marker | null;
}

const DRAW_MS = 250;
/**
 * The pixels between the airport and its parked aircraft. The airport's dot stays free, so that the player can still click it to
 * travel there.
 */
const besideAirport: [right: number, down: number] = [21, -17];
const close = () => useMapPopups.setState({ ownAircraft: null });

/** Shows the player's flight as other players would see it. */
const OwnCard = ({ map, of, marker: at }: CardProps) => {
  const isOpen = useMapPopups(({ ownAircraft }) => ownAircraft === of);
  const { companyName, companyTag, playerName, level, aircraft: fleet, assignedAircraftId } = usePlayerStore();
  const activeMission = useMissionStore((store) => store.activeMission);
  const employees = useStaffStore((staff) => staff.employees);
  useClosePopupWhenGone('ownAircraft', isOpen && !at);
  if (!isOpen || !at) return null;
  const missionAircraftId = activeMission?.selectedAircraftId ?? assignedAircraftId;
  const shownId = of === 'parked' ? assignedAircraftId : missionAircraftId;
  const aircraft = fleet.find(({ id }) => id === shownId);
  // If the parked aircraft isn't the one that the mission uses, its card shows no mission.
  const mission = shownId === missionAircraftId ? activeMission : null;
  const flight = {
    company_name: companyTag ? `${companyName}#${companyTag}` : companyName,
    captain_name: playerName,
    aircraft_name: aircraft?.name || aircraft?.short_name || null,
    reputation: null,
    hub_icao: null,
    route: mission ? { dep_icao: mission.departure, arr_icao: mission.arrival } : null,
    details: liveFlightDetails(mission, level, employees),
  };
  return (
    <MarkerPopup map={map} marker={at} onClose={close}>
      <FlightCard flight={flight} />
    </MarkerPopup>
  );
};

const ParkedAircraft = ({ map }: Props) => {
  const aircraft = usePlayerStore(({ aircraft: fleet, assignedAircraftId }) => fleet.find(({ id }) => id === assignedAircraftId));
  const isLocked = useMissionStore(({ activeMission, phase }) => isMissionTravelLocked(activeMission, phase));
  const airport = useAirport(isLocked ? null : aircraft?.parked_icao);
  const name = aircraft?.short_name || aircraft?.aircraft_id;
  const [drawn, setDrawn] = useState<Marker | null>(null);
  useEffect(() => {
    if (!airport || !name) return;
    const added = addMarker(map, airport, createAircraftSymbol('parked').element, { level: 4, offset: besideAirport });
    setMarkerTooltip(added, fill(t('map_my_aircraft'), { name: `${name} (${msfsAirportCode(airport.icao)})` }));
    onMarkerPress(added, () => showOwnAircraft('parked'));
    setDrawn(added);
    return () => {
      added.remove();
      setDrawn(null);
    };
  }, [map, airport, name]);
  return <OwnCard map={map} of="parked" marker={drawn} />;
};

const FlownAircraft = ({ map }: Props) => {
  const [drawn, setDrawn] = useState<Marker | null>(null);
  const { activeMission: mission, phase } = useMissionPhase();
  const { aircraft: fleet, assignedAircraftId } = usePlayerStore();
  const target = usePlaceToShow(({ aircraftId }) => aircraftId);
  useEffect(() => {
    const { icao, aircraftId } = usePlaceToShow.getState();
    const aircraft = createFlownAircraftMarker(map, icao === null && aircraftId === null, setDrawn);
    const rest = redrawOnChanges(DRAW_MS, aircraft.draw, [useMissionStore.subscribe, useSimConnectStore.subscribe]);
    return () => {
      rest();
      aircraft.remove();
    };
  }, [map]);
  const isLeased = Boolean(fleet.find(({ id }) => id === mission?.selectedAircraftId)?.lease_due_at);
  const label = mission && t(phase === 'IDLE' ? leasePreflightLabel(mission, isLeased) : 'mas_active_tag');
  useEffect(() => {
    if (drawn && label) setMarkerTooltip(drawn, label);
  }, [drawn, label]);
  // Until a contract begins, the player is still allowed to travel to the airport below the aircraft. Clicks on the aircraft must
  // therefore reach the airport.
  const isLocked = isMissionTravelLocked(mission, phase);
  useEffect(() => {
    const element = drawn?.getElement();
    if (element) element.style.pointerEvents = isLocked ? '' : 'none';
  }, [drawn, isLocked]);
  // If another screen has asked for this aircraft, the map moves to it as soon as the simulator reports its position.
  const isTarget = target !== null && target === (mission?.selectedAircraftId ?? assignedAircraftId);
  useEffect(() => {
    if (!drawn || !isTarget) return;
    map.jumpTo({ center: drawn.getLngLat() });
    showOwnAircraft('flown');
    forgetPlaceToShow();
  }, [map, drawn, isTarget]);
  return <OwnCard map={map} of="flown" marker={drawn} />;
};

/** Shows the player's aircraft where it is parked, and the one that they fly. */
export const AircraftUsedByPlayer = ({ map }: Props) => (
  <>
    <ParkedAircraft map={map} />
    <FlownAircraft map={map} />
  </>
);
