import { useMemo } from 'react';
import type { MissionOffer } from '../../rules/records/mission.ts';
import { useMissionTab } from '../state/missionTab.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useSelectionEvenIfGone } from '../state/useSelectionEvenIfGone.ts';
import { checkRideOffer } from './offerForCheckRide.ts';
import { useBoardRows } from './useBoardRows.ts';

/**
 * Returns the offer whose details are open, or null. An offer that has left the board is still returned, but a check ride that is
 * over isn't.
 */
export const useSelectedOffer = (): MissionOffer | null => {
  const offerId = useMissionTab((tab) => tab.offerId);
  const checkRide = usePlayerStore((player) => player.checkRideStatus);
  const listed = usePlayerStore(({ airportMissionCache }) =>
    Object.values(airportMissionCache)
      .flatMap(({ missions }) => missions)
      .find(({ id }) => id === offerId),
  );
  const drawn = useSelectionEvenIfGone(offerId, listed);
  const [row] = useBoardRows(useMemo(() => (drawn ? [drawn] : []), [drawn]));
  const exam = useMemo(() => checkRide && checkRideOffer(checkRide), [checkRide]);
  return exam?.id === offerId ? exam : (row?.offer ?? null);
};
