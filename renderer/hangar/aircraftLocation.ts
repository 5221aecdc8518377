/** Describes in one line where an aircraft is. */

import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { findAirspace } from '../../rules/airports/overflownCountryOrOcean.ts';
import {
  type CurrentAircraftFlight,
  findCurrentAircraftFlight,
  getAircraftInterpolatedCoords,
} from '../../rules/fleet/currentAircraftFlight.ts';
import { countryName } from '../looks/countryFlagsAndNames.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { useAirports } from '../state/referenceData.ts';
import { useAuthorityStore, useServerOnline } from '../state/serverAndSimulatorStatus.ts';
import { fill, t } from '../texts/texts.ts';
import { useUtcNow } from '../time/useNow.ts';
import type { useOwnedAircraftFacts } from './aircraftCrewAndMaintenance.ts';

const getAirspaceLabel = (lat: number, lon: number): string => t(`hgr_airspace_${findAirspace({ lat, lon })}`);

type Airports = ReturnType<typeof useAirports.getState>;

const describeJourney = (journey: CurrentAircraftFlight, airports: Airports): (string | false)[] => {
  const { by, from, to, progress } = journey;
  const place = getAircraftInterpolatedCoords(journey, (icao) => airports[icao]);
  const isUnknown = airports[from] === null || airports[to] === null;
  const flown = progress === null ? t('hgr_location_progress_unavailable') : `${Math.round(progress * 100)}%`;
  return [
    place !== null && getAirspaceLabel(place.lat, place.lon),
    `${msfsAirportCode(from)} → ${msfsAirportCode(to)}`,
    by !== 'player' && flown,
    isUnknown && t('hgr_location_lookup_failed'),
  ];
};

export const getAircraftLocationLabel = (
  aircraft: OwnedAircraft,
  journey: CurrentAircraftFlight | null,
  airports: Airports,
): string => {
  const { parked_icao, ai_status } = aircraft;
  const icao = msfsAirportCode(parked_icao);
  const isMoving = ai_status === 'ON_MISSION_AI' || ai_status === 'TRANSIT';
  const parts = journey
    ? describeJourney(journey, airports)
    : isMoving
      ? [fill(t('hgr_location_last_confirmed'), { icao }), t('hgr_location_movement_unavailable')]
      : [icao || t('hgr_location_unavailable'), countryName(airports[parked_icao]?.iso_country)];
  return parts.filter(Boolean).join(' · ');
};

const LOOK_MS = 10_000;

type Facts = Pick<ReturnType<typeof useOwnedAircraftFacts>, 'activeMission' | 'phase' | 'crewMission' | 'hubIcao' | 'isOnAir'>;

export const useAircraftLocation = (aircraft: OwnedAircraft, facts: Facts) => {
  const { activeMission, phase, crewMission, hubIcao, isOnAir } = facts;
  const now = useUtcNow(isOnAir ? LOOK_MS : null);
  const airports = useAirports();
  const isOnline = useServerOnline();
  const isBehind = useAuthorityStore(({ status }) => ['SYNC_ERROR', 'AUTHORITY_SYNC_PENDING'].includes(status.phase));
  const isUnderWay = phase !== 'IDLE' && phase !== 'COMPLETED';
  const traffic = { mission: isUnderWay ? activeMission : null, crewMissions: crewMission ? [crewMission] : [], hubIcao };
  const label = getAircraftLocationLabel(aircraft, findCurrentAircraftFlight(aircraft, traffic, now), airports);
  return isOnline && !isBehind ? label : `${label} · ${t('hgr_location_sync_delayed')}`;
};
