/** Checks whether the aircraft that the simulator shows is good enough for the mission. */
import { isSameMatchGroup } from '../fleet/categoryForMissionsAndPilotRatings.ts';
import type { CatalogueAircraft } from '../records/aircraft.ts';
import { isMissionDistanceAllowed } from './missionDistanceAndSearchArea.ts';
import { hasCargoCapacity, hasPassengerCapacity } from './passengerAndCargoCapacity.ts';

/** Groups of types that share an airframe, such as a passenger aircraft and its freighter. */
const INTERCHANGEABLE_CABIN_FAMILIES: readonly (readonly string[])[] = [
  ['AL028', 'AL029'],
  ['TP011', 'TP012'],
  ['TP013', 'TP014'],
];

/**
 * Returns the type whose capacity and range are compared with the mission: the flown type, or the required one if both share an
 * airframe.
 */
export const missionAircraftLimits = (flown: CatalogueAircraft, required: CatalogueAircraft): CatalogueAircraft =>
  INTERCHANGEABLE_CABIN_FAMILIES.some((ids) => ids.includes(flown.aircraft_id) && ids.includes(required.aircraft_id))
    ? required
    : flown;

export type AircraftMismatch = 'category' | 'cargo' | 'pax' | 'range';

export interface MissionRequirements {
  /** Whether the mission is neither a contract nor a check ride. */
  readonly isGeneralMission: boolean;
  readonly cargoMission: boolean;
  readonly paxMission: boolean;
  readonly requiredCargoKg: number;
  readonly requiredPax: number;
  readonly distanceNm: number | null;
}

/** Returns what the flown aircraft lacks. Returns null when it lacks nothing, or when one of the two types isn't known. */
export const aircraftSpecMismatchReason = (
  flown: CatalogueAircraft | null,
  required: CatalogueAircraft | null,
  demand: MissionRequirements,
): AircraftMismatch | null => {
  if (!flown || !required) return null;
  const isSameKind = isSameMatchGroup(
    flown.category,
    flown.engine_count ?? 1,
    flown.engine_type,
    required.category,
    required.engine_count ?? 1,
    required.engine_type,
  );
  if (!isSameKind) return 'category';
  const limits = missionAircraftLimits(flown, required);
  const carriesCargo = hasCargoCapacity(limits) && (limits.cargo_capacity_kg ?? 0) >= demand.requiredCargoKg;
  if (demand.cargoMission && !carriesCargo) return 'cargo';
  const carriesPax = hasPassengerCapacity(limits) && (limits.max_pax ?? 0) >= demand.requiredPax;
  if (demand.paxMission && !carriesPax) return 'pax';
  const { mission_dist_min_nm: shortest } = demand.isGeneralMission ? required : limits;
  const reaches = demand.distanceNm === null || isMissionDistanceAllowed(demand.distanceNm, shortest, limits.range_nm);
  return reaches ? null : 'range';
};
