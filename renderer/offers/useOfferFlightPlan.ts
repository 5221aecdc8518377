/** Opens the page on which the player plans a flight for an offer, and loads the latest plan from there. */
import { useState } from 'react';
import type { MissionOffer } from '../../rules/records/mission.ts';
import { type LoadedFlightPlan, loadFlightPlan, storeFlightPlan } from '../flight/loadedFlightPlan.ts';
import { useFlightPlannerWebsite } from '../flight/useFlightPlannerWebsite.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { t } from '../texts/texts.ts';

export const useOfferFlightPlan = (offer: MissionOffer) => {
  const simbriefId = usePlayerStore((player) => player.simbriefId);
  const [plan, setPlan] = useState<LoadedFlightPlan | null>(null);
  const [isLoading, setIsLoading] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const openPage = useFlightPlannerWebsite(offer);

  const load = async () => {
    setPlan(null);
    setError(simbriefId ? null : t('mds_sb_no_id_error'));
    if (!simbriefId) return;
    setIsLoading(true);
    try {
      const loaded = await loadFlightPlan(simbriefId, offer);
      const { activeMission } = useMissionStore.getState();
      // The plan is stored in case the player accepts the offer. If the player has accepted another offer meanwhile, this plan
      // must not replace the plan of that mission.
      if (!activeMission || activeMission.id === offer.id) storeFlightPlan(loaded);
      setPlan(loaded);
    } catch (reason) {
      setError(`${t('mds_sb_load_fail')}: ${reason instanceof Error ? reason.message : String(reason)}`);
    }
    setIsLoading(false);
  };
  return { hasId: Boolean(simbriefId), plan, isLoading, error, load, openPage };
};
