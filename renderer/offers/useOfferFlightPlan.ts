/** Opens the page on which the player plans a flight for an offer, and loads the latest plan from there. */
import { useState } from 'react';
import type { MissionOffer } from '../../rules/records/mission.ts';
import { useFlightPlannerWebsite } from '../flight/useFlightPlannerWebsite.ts';
import { useMissionStore } from '../state/missionStore.ts';
import type { PlannedRoute, PlannedWaypoint } from '../state/missionStoreTypes.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { addRunwayDetails, fetchFlightPlan, isPlanFor } from '../state/simbriefFlightPlans.ts';
import { t } from '../texts/texts.ts';

export interface OfferFlightPlan {
  readonly route: PlannedRoute;
  /** Null when the plan is for another route than the offer. */
  readonly fixes: readonly PlannedWaypoint[] | null;
}

/**
 * Loads the flight plan and the data of its runways. The plan is stored for the mission, in case the player accepts the offer.
 */
const loadPlan = async (simbriefId: string, { id, departure, arrival }: MissionOffer): Promise<OfferFlightPlan> => {
  const { fixes, route } = await fetchFlightPlan(simbriefId);
  const known = isPlanFor(route, departure, arrival) ? await addRunwayDetails(route, departure, arrival) : null;
  const { activeMission, setSbNavlog, setSbRouteInfo } = useMissionStore.getState();
  // If the player has accepted another offer meanwhile, this plan must not replace the plan of that mission.
  if (!activeMission || activeMission.id === id) {
    setSbNavlog(known && fixes.length >= 2 ? fixes : null);
    setSbRouteInfo(known);
  }
  return known ? { route: known, fixes } : { route, fixes: null };
};

export const useOfferFlightPlan = (offer: MissionOffer) => {
  const simbriefId = usePlayerStore((player) => player.simbriefId);
  const [plan, setPlan] = useState<OfferFlightPlan | null>(null);
  const [isLoading, setIsLoading] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const openPage = useFlightPlannerWebsite(offer);

  const load = async () => {
    setPlan(null);
    setError(simbriefId ? null : t('mds_sb_no_id_error'));
    if (!simbriefId) return;
    setIsLoading(true);
    try {
      setPlan(await loadPlan(simbriefId, offer));
    } catch (reason) {
      setError(`${t('mds_sb_load_fail')}: ${reason instanceof Error ? reason.message : String(reason)}`);
    }
    setIsLoading(false);
  };
  return { hasId: Boolean(simbriefId), plan, isLoading, error, load, openPage };
};
