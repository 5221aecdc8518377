/** The player gives the running mission up. */
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { askForClaim } from '../contracts/claimedContract.ts';
import { useCompetitiveContractStore } from '../contracts/competitiveContractStore.ts';
import { breakOffMission } from '../flight/breakOff.ts';
import { cancelCheckRide } from '../flight/cancelCheckRide.ts';
import { useFlightScreen } from '../flight/flightScreen.ts';
import { keepAsking, tellRefusal } from '../flight/openWish.ts';
import { currentStage, mayEnd } from '../flight/ownFlight.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { settle } from '../state/settle.ts';

const isRunning = ({ id, token }: ActiveMission): boolean => {
  const { activeMission } = useMissionStore.getState();
  return activeMission?.id === id && activeMission.token === token;
};

type Returned = Pick<ServerReplyData<'POST /v1/competitive-contracts/{contract_id}/abandon'>, 'contract' | 'economy'>;

/** The contract is on the board again, where others find it. The server may tell so late. */
export const endReturnedContract = (contractId: string, { contract, economy }: Returned): void => {
  if (economy) usePlayerStore.getState().applyServerEconomy(economy);
  useCompetitiveContractStore.getState().applyReleasedContract(contractId, contract);
  const { activeMission, abandonMission } = useMissionStore.getState();
  if (activeMission?.competitiveContractId === contractId) abandonMission();
};

const returnContract = (contractId: string): Promise<void> =>
  settle(window.v1API.competitiveContractAbandon(contractId), {
    done: (returned) => endReturnedContract(contractId, returned),
    refused: async (failure) => {
      // Whoever doesn't hold it any more has nothing to return.
      const held = await askForClaim();
      if (held && held.claim?.contract.contract_id !== contractId) useMissionStore.getState().abandonMission();
      else tellRefusal('cmp_abandon_fail_title', failure, 'cmp_abandon_fail_body');
    },
    unanswered: (failure) => keepAsking({ kind: 'return', ask: () => returnContract(contractId) }, failure),
  });

const giveUp = async (mission: ActiveMission): Promise<void> => {
  if (mission.isCheckRide) await cancelCheckRide(mission.token);
  else if (!mission.isCompetitive) await breakOffMission(mission);
  else if (mission.competitiveContractId) await returnContract(mission.competitiveContractId);
};

/** `onBack` leads to the board, once the mission is gone. */
export const handleAbandon = async (onBack: () => void): Promise<void> => {
  const { activeMission: mission, landingDetection } = useMissionStore.getState();
  if (!mission || useFlightScreen.getState().isAbandoning) return;
  // Also a mission that has to stay must not hold him in its warning.
  useFlightScreen.setState({ cheatWarning: null });
  const { isCheckRide } = mission;
  // A crash ends the mission in its own way.
  if (!isCheckRide && landingDetection.crashDetected && !useFlightScreen.getState().isReportRefused) return;
  if (!mayEnd('givenUp')) {
    // It was priced or reported while he made up his mind.
    const code = currentStage();
    const line = code === 'PRICED' ? 'mas_abandon_paid' : 'mas_unanswered';
    useFlightScreen.setState({ notice: { title: 'mas_abandon_btn', lines: [line], code } });
    return;
  }
  useFlightScreen.setState({ isAbandoning: true });
  try {
    await giveUp(mission);
    if (isCheckRide || !isRunning(mission)) onBack();
  } finally {
    useFlightScreen.setState({ isAbandoning: false });
  }
};
