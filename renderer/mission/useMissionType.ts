/** The aircraft that the mission is priced for: the one chosen, else the cheapest of its category. */
import { ferrySpeedKts } from '../../rules/fleet/ferry.ts';
import { resolveMissionAircraftCategory } from '../../rules/missions/reward.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { useFlightScreen } from '../flight/flightScreen.ts';
import { useCatalogue } from '../offers/referenceData.ts';
import { useShownMission } from './useShownMission.ts';

/** Litres per hour, for types whose fuel burn the catalogue doesn't know. */
const USUAL_LITRES: Readonly<Record<string, number>> = {
  'Single Piston': 30,
  'Multi Piston': 114,
  Turboprop: 114,
  Multi: 114,
  Jet: 946,
  Airliner: 3407,
};

export const missionTypeOf = (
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
    litresPerHour: type?.fuel_burn_lph ?? USUAL_LITRES[rewardCategory] ?? 30,
    mtowLbs: required?.mtow_lbs ?? null,
  };
};

export const useMissionType = () => {
  const mission = useShownMission();
  const required = useFlightScreen((screen) => screen.requiredType);
  return missionTypeOf(mission, required, useCatalogue().types);
};
