/** Loads the player's newest flight plan for a mission or an offer, and finds the runways in it. */
import type { Runway } from '../../rules/records/airports.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { useMissionStore } from '../state/missionStore.ts';
import type { PlannedRoute, PlannedWaypoint } from '../state/missionStoreTypes.ts';
import { addRunwayDetails, fetchFlightPlan, isPlanFor } from '../state/simbriefFlightPlans.ts';

export interface LoadedFlightPlan {
  readonly route: PlannedRoute;
  /** Null when the plan is for another route than the mission. */
  readonly fixes: readonly PlannedWaypoint[] | null;
}

export const loadFlightPlan = async (
  simbriefId: string,
  { departure, arrival }: Pick<ActiveMission, 'departure' | 'arrival'>,
): Promise<LoadedFlightPlan> => {
  const { fixes, route } = await fetchFlightPlan(simbriefId);
  if (!isPlanFor(route, departure, arrival)) return { route, fixes: null };
  return { route: await addRunwayDetails(route, departure, arrival), fixes };
};

/** Stores the plan for the mission's screen. A plan for another route only removes the stored one. */
export const storeFlightPlan = ({ route, fixes }: LoadedFlightPlan): void => {
  const { setSbNavlog, setSbRouteInfo } = useMissionStore.getState();
  setSbNavlog(fixes && fixes.length >= 2 ? fixes : null);
  setSbRouteInfo(fixes && route);
};

export interface PlannedRunway extends Pick<Runway, 'length_ft' | 'surface'> {
  /** The runway and the departure or arrival route (SID or STAR), in the order in which they are flown. */
  readonly names: readonly string[];
}

/** Returns null when the plan names no runway. */
export const plannedRunway = (plan: PlannedRoute | null, side: 'dep' | 'arr'): PlannedRunway | null => {
  if (!plan) return null;
  const { depRwy, depSid, depLengthFt, depSurface, arrRwy, arrStar, arrLengthFt, arrSurface } = plan;
  if (side === 'dep')
    return depRwy ? { names: [`RWY ${depRwy}`, depSid || []].flat(), length_ft: depLengthFt, surface: depSurface } : null;
  return arrRwy ? { names: [arrStar || [], `RWY ${arrRwy}`].flat(), length_ft: arrLengthFt, surface: arrSurface } : null;
};
