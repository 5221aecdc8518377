/** Follows an announced shutdown of the game server, which ends the player's flight and leads back to the title screen. */
import type { MaintenanceSettlementResult } from '../../../bridge/serverShutdownAndFlightPay.ts';
import { forgetEndedCheckRide } from '../../flight/cancelCheckRide.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { followShutdown } from '../../state/serverShutdown.ts';
import { setIsServerShutDown } from '../../state/useGameEntryStatus.ts';
import { cancelSignIn } from '../signIn/useSignInStatus.ts';

/**
 * Removes the flight that the main process has settled, and reads its pay from the save. If the shutdown was called off before the
 * settlement, the flight goes on.
 */
const endFlight = ({ kind, offerToken }: MaintenanceSettlementResult): void => {
  if (kind === 'mission') usePlayerStore.getState().reloadFromDb();
  const { activeMission, reconcilePersistedMissionPresence } = useMissionStore.getState();
  if (!offerToken || activeMission?.token !== offerToken) return;
  if (kind === 'mission' || kind === 'checkride') reconcilePersistedMissionPresence();
  if (kind === 'checkride') forgetEndedCheckRide(offerToken);
};

export const leaveGameAtShutdown = (): (() => void) =>
  followShutdown(({ phase, result }) => {
    setIsServerShutDown(phase === 'blocked');
    if (phase === 'blocked') cancelSignIn();
    if (result) endFlight(result);
  });
