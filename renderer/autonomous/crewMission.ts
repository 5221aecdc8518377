/** Finds a mission for a hired crew: the best-paid of a few that begin at the same airport. */
import { AI_TYPICAL_PAX } from '../../rules/autonomous/crewMissionPayReceipt.ts';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import { calcReward } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import { getDispatcherSkillVal, pickBestDispatcherClient } from '../../rules/missions/bestDispatcherForMission.ts';
import { isMissionRouteAllowed } from '../../rules/missions/forbiddenRoutesAndVisitedAirports.ts';
import { generatePerAircraftMissionCandidates } from '../../rules/missions/generation.ts';
import {
  getAircraftCategory,
  missionCandidateQueryZoom,
  operableAirportTypes,
} from '../../rules/missions/missionAirportsByAircraftClass.ts';
import { getMissionCandidateBounds, missionMaxDistanceNm } from '../../rules/missions/missionDistanceAndSearchArea.ts';
import { hasCargoCapacity, hasPassengerCapacity } from '../../rules/missions/passengerAndCargoCapacity.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { Airport, AirportWithRunways } from '../../rules/records/airports.ts';
import type { AiMissionCandidate } from '../../rules/records/autonomousMissions.ts';
import { lacksCopilot } from '../../rules/staff/aircraftAndCrewAvailability.ts';
import { pickCategoryCargoLabel } from '../offers/cargoLabels.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { loadAirports, useAirports } from '../state/referenceData.ts';
import { useStaffStore } from '../state/staffStore.ts';

const CANDIDATES = 6;

/** Returns the airport, or null when the airport doesn't exist or couldn't be read. */
export const getAiAirportCoords = async (icao: string): Promise<AirportWithRunways | null> => {
  await loadAirports([icao]);
  return useAirports.getState()[icao] ?? null;
};

/**
 * Returns false when no mission can suit the crew: a needed copilot is missing, or the range or the permitted airports of the
 * aircraft type aren't known.
 */
export const canCrewFly = (aircraft: OwnedAircraft, type: CatalogueAircraft): boolean => {
  if (lacksCopilot(aircraft, useStaffStore.getState().employees)) return false;
  return Boolean(type.range_nm) && operableAirportTypes(type.allowed_airport_types).length > 0;
};

type Place = Pick<Airport, 'icao' | 'type' | 'lat' | 'lon'>;

/**
 * Adds the hub to the destinations if the aircraft can reach it. `found` can lack the hub, because only some sizes of airports
 * were searched for.
 */
const buildAiDestinationCandidates = (
  from: Place,
  found: readonly Place[],
  hub: Place | null,
  maxDistanceNm: number,
  allowedTypes: readonly string[],
): readonly Place[] => {
  const isMissing = hub && hub.icao !== from.icao && !found.some(({ icao }) => icao === hub.icao);
  const isGoal =
    isMissing && allowedTypes.includes(hub.type) && haversineNm(from.lat, from.lon, hub.lat, hub.lon) <= maxDistanceNm;
  return isGoal ? [...found, hub] : found;
};

interface Search {
  readonly aircraft: OwnedAircraft;
  readonly type: CatalogueAircraft;
  readonly exclusions: ReadonlySet<string>;
}

export const generateAiMissionFor = async (
  { aircraft, type, exclusions }: Search,
  icao: string,
  accepts: (arrival: string) => Promise<boolean>,
): Promise<AiMissionCandidate | null> => {
  const hubIcao = usePlayerStore.getState().hubIcaos[0] ?? null;
  const [from, hub] = await Promise.all([getAiAirportCoords(icao), hubIcao ? getAiAirportCoords(hubIcao) : null]);
  if (!from || !type.range_nm || !canCrewFly(aircraft, type)) return null;
  const category = getAircraftCategory(type.category, type.engine_count);
  const allowedTypes = operableAirportTypes(type.allowed_airport_types);
  const maxDistanceNm = missionMaxDistanceNm(type.range_nm);
  const bounds = getMissionCandidateBounds(from.lat, from.lon, maxDistanceNm);
  const zoom = missionCandidateQueryZoom(type.allowed_airport_types, 7);
  const wanted = allowedTypes.filter((size) => category !== 'Single' || size !== 'large_airport');
  const found = (await window.airportsAPI.queryBounds({ ...bounds, zoom })).filter((to) => wanted.includes(to.type));
  const places = new Map(
    buildAiDestinationCandidates(from, found, hub, maxDistanceNm, allowedTypes)
      .filter((to) => isMissionRouteAllowed(exclusions, from.icao, to.icao))
      .map((to) => [to.icao, to]),
  );

  const dispatcher = pickBestDispatcherClient(useStaffStore.getState().employees);
  const candidates = generatePerAircraftMissionCandidates(
    {
      idPrefix: `ai-${aircraft.id}`,
      departure: from,
      airports: [...places.values()],
      category,
      hubIcao,
      allowedAirportTypes: type.allowed_airport_types,
      distMinNm: type.mission_dist_min_nm,
      rangeNm: type.range_nm,
      profile: type.dist_profile ?? 'medium',
      rules: {
        canPax: hasPassengerCapacity(type),
        canCargo: hasCargoCapacity(type),
        vipEligible: type.vip_eligible === 1,
        d05CargoBonus: getDispatcherSkillVal(dispatcher, 'D05'),
        d06PaxBonus: getDispatcherSkillVal(dispatcher, 'D06'),
        d09LoadFactorFloor: getDispatcherSkillVal(dispatcher, 'D09'),
      },
      count: Math.min(CANDIDATES, places.size),
    },
    { rng: Math.random, pickCargoLabel: pickCategoryCargoLabel },
  );

  const typicalPax = type.max_pax ?? AI_TYPICAL_PAX[aircraft.category] ?? 3;
  const ranked = candidates
    .flatMap((candidate) => {
      const to = places.get(candidate.arrival);
      if (!to) return [];
      const { missionType, variation, loadFactor } = candidate;
      const isCargo = missionType === 'Cargo';
      const [pax, cargoKg] = isCargo ? [null, type.cargo_capacity_kg] : [typicalPax, null];
      const distanceNm = haversineNm(from.lat, from.lon, to.lat, to.lon);
      return { candidate, reward: calcReward(distanceNm, missionType, variation, loadFactor, category, pax, cargoKg) };
    })
    .sort((a, b) => b.reward - a.reward);
  for (const { candidate } of ranked) {
    if (!(await accepts(candidate.arrival))) continue;
    // If the player has moved the hub meanwhile, the candidates are out of date.
    if ((usePlayerStore.getState().hubIcaos[0] ?? null) !== hubIcao) return null;
    const {
      departure,
      arrival,
      missionType,
      aircraftCategory,
      loadFactor,
      variation,
      durationOffsetMin = 0,
      cargoLabel,
    } = candidate;
    const mission = { departure, arrival, missionType, aircraftCategory, loadFactor, variation, durationOffsetMin };
    return cargoLabel ? { ...mission, cargoLabel } : mission;
  }
  return null;
};
