/** The board of contracts that all companies share: loaded from the server, then kept up to date by the server's events. */
import { create } from 'zustand';
import type { GlobalEvent } from '../../bridge/serverEventsAndPlayerPositions.ts';
import type { CompetitiveContract } from '../../rules/records/competitiveContracts.ts';
import { parseServerTimeMs, type ServerMs } from '../../rules/times.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { type ContractBoard, findBoardChanges } from './contractEventsFromServer.ts';
import {
  applyDueBatches,
  applyReleasedContract,
  type Contracts,
  isContractBatchVisible,
  mergeLiveChanges,
  sortContractBatches,
} from './contractsOnBoard.ts';

type ServerBatch = Readonly<{ visible_from: string; contracts: Contracts }>;

interface BoardState extends ContractBoard {
  readonly needsSnapshot: boolean;
  /** Counts how often the page might have missed events. If the count rises while the board loads, the board is loaded again. */
  readonly losses: number;
}

interface CompetitiveContractStore extends BoardState {
  /**
   * Replaces the board by the server's list, and the announced contracts by those in `batches`, if given. `base` is the board
   * from before the request: changes since then are kept.
   */
  replaceSnapshot(contracts: Contracts, batches?: readonly ServerBatch[], base?: BoardState): void;
  applyReleasedContract(contractId: string, contract: CompetitiveContract | null): void;
  markSnapshotRequired(): void;
  receiveGlobalEvent(event: Pick<GlobalEvent, 'type' | 'payload'>): void;
  applyPendingBatchIfDue(now?: ServerMs): void;
  /** Empties the board. To be called when the player goes on without the server, since only the server has the contracts. */
  reset(): void;
}

export const useCompetitiveContractStore = create<CompetitiveContractStore>()((set, get) => ({
  contracts: [],
  pendingBatches: [],
  needsSnapshot: true,
  losses: 0,

  replaceSnapshot: (contracts, batches, base) =>
    set((current) => {
      const sent =
        batches?.flatMap(({ visible_from: visibleFrom, contracts: announced }) =>
          Number.isNaN(parseServerTimeMs(visibleFrom)) ? [] : { visibleFrom, contracts: announced },
        ) ?? current.pendingBatches;
      const board: ContractBoard = base
        ? {
            contracts: mergeLiveChanges(contracts, base.contracts, current.contracts, ({ contract_id }) => contract_id),
            pendingBatches: mergeLiveChanges(sent, base.pendingBatches, current.pendingBatches, ({ visibleFrom }) => visibleFrom),
          }
        : { contracts, pendingBatches: sent };
      return {
        ...applyDueBatches(board.contracts, sortContractBatches(board.pendingBatches), getUtcNow()),
        needsSnapshot: base !== undefined && base.losses !== current.losses,
      };
    }),
  applyReleasedContract: (contractId, contract) =>
    set(({ contracts }) => ({ contracts: applyReleasedContract(contracts, contractId, contract) })),
  markSnapshotRequired: () => set(({ losses }) => ({ needsSnapshot: true, losses: losses + 1 })),
  receiveGlobalEvent: (event) => {
    get().applyPendingBatchIfDue();
    set((board) => findBoardChanges(board, event));
    // If the event has announced contracts that are to appear at once, they appear now.
    get().applyPendingBatchIfDue();
  },
  applyPendingBatchIfDue: (now = getUtcNow()) => {
    const { contracts, pendingBatches } = get();
    if (pendingBatches.some((batch) => isContractBatchVisible(batch, now))) set(applyDueBatches(contracts, pendingBatches, now));
  },
  reset: () => set(({ losses }) => ({ contracts: [], pendingBatches: [], needsSnapshot: true, losses: losses + 1 })),
}));
