/** The player gives the running mission up. */
import type { ActiveMission } from '../../../rules/records/mission.ts';
import { breakOffMission } from '../../flight/breakOff.ts';
import { cancelCheckRide } from '../../flight/cancelCheckRide.ts';
import { isCompletionPending } from '../../flight/crashes.ts';
import { useFlightScreen } from '../../flight/flightScreen.ts';
import { useCompetitiveContractStore } from '../../planning/contracts/competitiveContractStore.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { usePlayerStore } from '../../state/playerStore.ts';

const isRunning = ({ id, token }: ActiveMission): boolean => {
  const { activeMission } = useMissionStore.getState();
  return activeMission?.id === id && activeMission.token === token;
};

/** The contract goes back to the board, where others find it. */
const returnContract = async (mission: ActiveMission, contractId: string): Promise<boolean> => {
  const answer = await window.v1API.competitiveContractAbandon(contractId).catch(() => null);
  if (!answer?.ok) {
    useFlightScreen.setState({ returnError: answer?.code ?? 'NETWORK_ERROR' });
    return false;
  }
  if (answer.data.economy) usePlayerStore.getState().applyServerEconomy(answer.data.economy);
  useCompetitiveContractStore.getState().applyReleasedContract(contractId, answer.data.contract);
  if (isRunning(mission)) useMissionStore.getState().abandonMission();
  return true;
};

const returnMission = async (mission: ActiveMission): Promise<boolean> => {
  // The flight may have been paid meanwhile.
  const isOver = await breakOffMission(mission, () => !isCompletionPending() && isRunning(mission)).catch(() => false);
  if (isOver) useMissionStore.getState().abandonMission();
  return isOver;
};

const giveUp = async (mission: ActiveMission): Promise<boolean> => {
  if (mission.isCheckRide) {
    await cancelCheckRide(mission.token);
    return true;
  }
  if (mission.isCompetitive) {
    return mission.competitiveContractId ? returnContract(mission, mission.competitiveContractId) : false;
  }
  return returnMission(mission);
};

/** `onBack` leads to the board, once the mission is gone. */
export const handleAbandon = async (onBack: () => void): Promise<void> => {
  const { activeMission: mission, landingDetection, settlementPrep } = useMissionStore.getState();
  if (!mission || useFlightScreen.getState().isAbandoning) return;
  // Also a mission that has to stay must not hold him in its warning.
  useFlightScreen.setState({ cheatWarning: null });
  const { isCheckRide, isCompetitive } = mission;
  // A crash ends the mission in its own way, and a paid flight can only be completed.
  if (!isCheckRide && (landingDetection.crashDetected || (settlementPrep.ready && !isCompetitive))) return;
  useFlightScreen.setState({ isAbandoning: true });
  try {
    if (await giveUp(mission)) onBack();
  } finally {
    useFlightScreen.setState({ isAbandoning: false });
  }
};
