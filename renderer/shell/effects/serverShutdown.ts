/** Follows an announced shutdown of the game server, which ends the player's flight and keeps him out of the game. */
import type { MaintenanceSettlementResult, MaintenanceState } from '../../../bridge/serverShutdown.ts';
import { clearCheckRide } from '../../flight/cancelCheckRide.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { setMaintenanceBlocked } from '../../state/useGameEntry.ts';
import { turnBack } from '../signIn/useAccountGate.ts';

/** The main process has settled the flight. Called off, it goes on by itself. */
const endFlight = ({ kind, offerToken }: MaintenanceSettlementResult): void => {
  const { activeMission, reconcilePersistedMissionPresence } = useMissionStore.getState();
  if (!offerToken || activeMission?.token !== offerToken) return;
  if (kind === 'mission' || kind === 'checkride') reconcilePersistedMissionPresence();
  if (kind === 'checkride') clearCheckRide(offerToken);
};

export const followServerMaintenance = (): (() => void) => {
  let isActive = true;
  let lastSequence = Number.NEGATIVE_INFINITY;
  const receive = ({ sequence, phase, result }: MaintenanceState): void => {
    if (!isActive || sequence < lastSequence) return;
    lastSequence = sequence;
    setMaintenanceBlocked(phase === 'blocked');
    if (phase === 'blocked') turnBack();
    if (result) endFlight(result);
  };
  const unsubscribe = window.appAPI.onMaintenanceState(receive);
  // Without an answer the next news bring the state.
  window.appAPI.getMaintenanceState().then(receive, () => undefined);
  return () => {
    isActive = false;
    unsubscribe();
  };
};
