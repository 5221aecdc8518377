/** Returns why the player can't accept an offer, in the player's language, or null when nothing speaks against it. */
import { useEffect } from 'react';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import {
  type CrewAssignmentCheckResult,
  canAssignEmployee,
  checkAcceptance,
} from '../../rules/missions/aircraftAndCrewEligibility.ts';
import { getAircraftCategory } from '../../rules/missions/missionAirportsByAircraftClass.ts';
import type { MissionOffer } from '../../rules/records/mission.ts';
import { useMissionPhase } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { loadAirports, useAircraftTypes, useAirports } from '../state/referenceData.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { formatNumber } from '../texts/amounts.ts';
import { fill, t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';

/**
 * Returns whether the player can fly the boarded aircraft now. Returns null without a boarded aircraft, and until the airports
 * are loaded.
 */
export const useAssignment = (): CrewAssignmentCheckResult | null => {
  const player = usePlayerStore();
  const { activeMission, phase: missionPhase } = useMissionPhase();
  const airports = useAirports();
  const { currentAirportIcao: icao, assignedAircraftId, aiActiveMissions: aiMissions, balance } = player;
  const aircraft = player.aircraft.find(({ id }) => id === assignedAircraftId);
  const parked = aircraft?.parked_icao ?? icao;
  useEffect(() => void loadAirports([icao, parked]), [icao, parked]);
  const [here, there] = [airports[icao], airports[parked]];
  if (!aircraft || here === undefined || there === undefined) return null;
  const distanceNm = here && there && haversineNm(here.lat, here.lon, there.lat, there.lon);
  return canAssignEmployee(icao, aircraft, { activeMission, missionPhase, aiMissions, distanceNm, balance });
};

export const useAcceptObstacle = (offer: MissionOffer, distanceNm: number | null): string | null => {
  const { currentAirportIcao: currentAirport, aircraft, assignedAircraftId } = usePlayerStore();
  const employees = useStaffStore((staff) => staff.employees);
  const catalogue = useAircraftTypes();
  const assignment = useAssignment();
  const { departure, missionType, isCheckRide } = offer;
  if (isCheckRide) return currentAirport === departure ? null : t('mds_checkride_location_mismatch');

  const missionClass = offer.resolvedCategory ?? getAircraftCategory(offer.aircraftCategory);
  const madeForId = offer.assignedAircraft?.id ?? null;
  const wish = { missionClass, missionType, distanceNm, departure, currentAirport, assignedAircraftId, madeForId, assignment };
  const refusal = checkAcceptance(wish, aircraft, catalogue, employees, { now: getUtcNow() });
  if (!refusal) return null;
  const values = Object.entries(refusal.values ?? {});
  const shown = values.map(([name, value]) => [name, typeof value === 'number' ? formatNumber(value) : value]);
  return fill(t(refusal.textKey), Object.fromEntries(shown));
};
