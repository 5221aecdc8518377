/**
 * Returns the values that the mission's pay depends on, such as the aircraft's speed. If the player has chosen no aircraft, the
 * values are those of the cheapest type in the mission's category.
 */
import { ferrySpeedKts, litresPerHour } from '../../rules/fleet/ferry.ts';
import { resolveMissionAircraftCategory } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { useAircraftCatalogue } from '../state/referenceData.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';
import { useShownMission } from './useShownMission.ts';

export const findMissionAircraftCapabilities = (
  mission: ActiveMission,
  required: CatalogueAircraft | null,
  types: readonly CatalogueAircraft[] | null,
) => {
  const category = resolveMissionAircraftCategory(mission);
  const usual = types?.find((type) => type.category === category) ?? null;
  const type = required ?? usual;
  const rewardCategory = type?.category ?? mission.rewardCategory ?? category;
  return {
    category,
    rewardCategory,
    maxPax: mission.maxPax ?? usual?.max_pax ?? null,
    cargoCapKg: mission.cargoCapKg ?? usual?.cargo_capacity_kg ?? null,
    premiumMultiplier: type?.premium_reward_multiplier ?? 1,
    cruiseKts: ferrySpeedKts(type?.cruise_speed_kts, category),
    litresPerHour: litresPerHour(type?.fuel_burn_lph, rewardCategory),
    mtowLbs: required?.mtow_lbs ?? null,
  };
};

export const useMissionAircraftCapabilities = () => {
  const mission = useShownMission();
  const required = useUnsavedFlightState((flight) => flight.requiredType);
  return findMissionAircraftCapabilities(mission, required, useAircraftCatalogue().types);
};
