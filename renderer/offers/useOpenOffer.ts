import { useMemo } from 'react';
import type { MissionOffer } from '../../rules/records/mission.ts';
import { useLastKnown } from '../state/lastKnown.ts';
import { useMissionTab } from '../state/missionTab.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { checkRideOffer } from './checkRideOffer.ts';
import { useBoardRows } from './useBoardRows.ts';

/**
 * The offer whose briefing shows, as it is for the player now. The board may be drawn anew meanwhile: what he reads waits
 * for him. Null without one, and once the exam is over.
 */
export const useOpenOffer = (): MissionOffer | null => {
  const offerId = useMissionTab((tab) => tab.offerId);
  const checkRide = usePlayerStore((player) => player.checkRideStatus);
  const listed = usePlayerStore(({ airportMissionCache }) =>
    Object.values(airportMissionCache)
      .flatMap(({ missions }) => missions)
      .find(({ id }) => id === offerId),
  );
  const drawn = useLastKnown(offerId, listed);
  const [row] = useBoardRows(useMemo(() => (drawn ? [drawn] : []), [drawn]));
  const exam = useMemo(() => checkRide && checkRideOffer(checkRide), [checkRide]);
  return exam?.id === offerId ? exam : (row?.offer ?? null);
};
