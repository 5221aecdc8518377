import type { CompetitiveContract } from '../../rules/records/competitiveContracts.ts';
import { useMissionTab } from '../state/missionTab.ts';
import { useSelectionEvenIfGone } from '../state/useSelectionEvenIfGone.ts';
import { useCompetitiveContractStore } from './competitiveContractStore.ts';

/** Returns the contract whose details are open. Once it has left the board, its status is "STARTED", and it can't be claimed. */
export const useSelectedContract = (): CompetitiveContract | null => {
  const contractId = useMissionTab((tab) => tab.contractId);
  const listed = useCompetitiveContractStore(({ contracts }) => contracts.find(({ contract_id }) => contract_id === contractId));
  const contract = useSelectionEvenIfGone(contractId, listed);
  return listed || !contract ? contract : { ...contract, status: 'STARTED' };
};
