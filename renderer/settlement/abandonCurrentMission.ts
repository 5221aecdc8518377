/** Ends the current mission when the player gives it up. */
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { fetchActiveClaim } from '../contracts/claimedContract.ts';
import { useCompetitiveContractStore } from '../contracts/competitiveContractStore.ts';
import { cancelCheckRide } from '../flight/cancelCheckRide.ts';
import { currentFlightStage, mayEndCurrentFlight } from '../flight/currentFlightStage.ts';
import { giveUpGeneralMission } from '../flight/giveUpGeneralMission.ts';
import { keepSendingWish, showWishRefusal } from '../flight/unansweredWish.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { settle } from '../state/settle.ts';

const isRunning = ({ id, token }: ActiveMission): boolean => {
  const { activeMission } = useMissionStore.getState();
  return activeMission?.id === id && activeMission.token === token;
};

type Returned = Pick<ServerReplyData<'POST /v1/competitive-contracts/{contract_id}/abandon'>, 'contract' | 'economy'>;

/** To be called when the server has put the contract back on the board, even if its answer comes late. Ends the mission. */
export const endMissionOfReturnedContract = (contractId: string, { contract, economy }: Returned): void => {
  if (economy) usePlayerStore.getState().applyServerEconomy(economy);
  useCompetitiveContractStore.getState().applyReleasedContract(contractId, contract);
  const { activeMission, abandonMission } = useMissionStore.getState();
  if (activeMission?.competitiveContractId === contractId) abandonMission();
};

const returnContract = (contractId: string): Promise<void> =>
  settle(window.v1API.competitiveContractAbandon(contractId), {
    done: (returned) => endMissionOfReturnedContract(contractId, returned),
    refused: async (failure) => {
      // If the server refuses because the player no longer holds the contract, the mission simply ends.
      const held = await fetchActiveClaim();
      if (held && held.claim?.contract.contract_id !== contractId) useMissionStore.getState().abandonMission();
      else showWishRefusal('cmp_abandon_fail_title', failure, 'cmp_abandon_fail_body');
    },
    unanswered: (failure) => keepSendingWish({ kind: 'return', ask: () => returnContract(contractId) }, failure),
  });

const giveUp = async (mission: ActiveMission): Promise<void> => {
  if (mission.isCheckRide) await cancelCheckRide(mission.token);
  else if (!mission.isCompetitive) await giveUpGeneralMission(mission);
  else if (mission.competitiveContractId) await returnContract(mission.competitiveContractId);
};

/** Gives up the current mission, then calls `onBack`, which opens the mission board. */
export const handleAbandon = async (onBack: () => void): Promise<void> => {
  const { activeMission: mission, landingDetection } = useMissionStore.getState();
  if (!mission || useUnsavedFlightState.getState().isAbandoning) return;
  // The cheat warning closes even if the mission can't be given up. Otherwise the player would be stuck in the warning.
  useUnsavedFlightState.setState({ cheatWarning: null });
  const { isCheckRide } = mission;
  // A crash ends the mission by itself, unless the server has refused the report of the crash.
  if (!isCheckRide && landingDetection.crashDetected && !useUnsavedFlightState.getState().isReportRefused) return;
  if (!mayEndCurrentFlight('givenUp')) {
    // The mission can't be given up any more if the flight was priced or reported while the player was still deciding.
    const code = currentFlightStage();
    const line = code === 'PRICED' ? 'mas_abandon_paid' : 'mas_unanswered';
    useUnsavedFlightState.setState({ notice: { title: 'mas_abandon_btn', lines: [line], code } });
    return;
  }
  useUnsavedFlightState.setState({ isAbandoning: true });
  try {
    await giveUp(mission);
    if (isCheckRide || !isRunning(mission)) onBack();
  } finally {
    useUnsavedFlightState.setState({ isAbandoning: false });
  }
};
