/** Whether the aircraft that flies in the simulator can stand in for the one of the mission. */
import { isSameMatchGroup } from '../fleet/categories.ts';
import type { CatalogueAircraft } from '../records/aircraft.ts';
import { hasCargoCapacity, hasPassengerCapacity } from './capacity.ts';
import { isMissionDistanceAllowed } from './distance.ts';

/** Freighter and passenger aircraft, or two entries, of one airframe. */
const INTERCHANGEABLE_CABIN_FAMILIES: readonly (readonly string[])[] = [
  ['AL028', 'AL029'],
  ['TP011', 'TP012'],
  ['TP013', 'TP014'],
];

/** Whose load and range count. */
export const missionAircraftLimits = (flown: CatalogueAircraft, required: CatalogueAircraft): CatalogueAircraft =>
  INTERCHANGEABLE_CABIN_FAMILIES.some((ids) => ids.includes(flown.aircraft_id) && ids.includes(required.aircraft_id))
    ? required
    : flown;

export type AircraftMismatch = 'category' | 'cargo' | 'pax' | 'range';

export interface MissionDemand {
  /** Neither a contract nor a check ride. */
  readonly isGeneralMission: boolean;
  readonly cargoMission: boolean;
  readonly paxMission: boolean;
  readonly requiredCargoKg: number;
  readonly requiredPax: number;
  readonly distanceNm: number | null;
}

/** Null: it fits, or one of the two isn't known. */
export const aircraftSpecMismatchReason = (
  flown: CatalogueAircraft | null,
  required: CatalogueAircraft | null,
  demand: MissionDemand,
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
