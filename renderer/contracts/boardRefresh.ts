/** Loads the board of contracts from the server: once in each half hour, and whenever the page might have missed changes. */
import { create } from 'zustand';
import { COMPETITIVE_BOARD_REFRESH_MS, hasContractAirportDisplays } from '../../rules/missions/competitiveContractBoard.ts';
import { competitiveContractShape } from '../../rules/records/competitiveContractShapes.ts';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import { parseServerTimeMs } from '../../rules/times.ts';
import { fittingEntries, fittingOrNull } from '../../rules/valueShapes.ts';
import { settle } from '../state/settle.ts';
import { callAtServerTime } from '../time/callAtServerTime.ts';
import { callEachMinute } from '../time/callEachMinute.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { useCompetitiveContractStore } from './competitiveContractStore.ts';
import type { Contracts } from './contractsOnBoard.ts';

interface BoardRefresh {
  readonly isLoading: boolean;
  /** The error code of the last refresh, or null when it succeeded. */
  readonly error: string | null;
  /** When the last successful refresh ended, in milliseconds. */
  readonly refreshedAt: number;
}

export const useBoardRefresh = create<BoardRefresh>(() => ({ isLoading: false, error: null, refreshedAt: 0 }));

type ContractList = ServerReplyData<'GET /v1/competitive-contracts'>;

/** Whether each contract includes the details of its two airports that the cards show. An older server might not send them. */
const canShow = (contracts: unknown): boolean => Array.isArray(contracts) && contracts.every(hasContractAirportDisplays);

/** Loads the board into the store. Returns null, or the error code if that fails. */
const readBoard = (): Promise<string | null> => {
  const base = useCompetitiveContractStore.getState();
  return settle<ContractList, string | null>(window.v1API.competitiveContractsList(), {
    done: ({ contracts, pending_batches: batches }) => {
      const isWhole =
        canShow(contracts) &&
        (batches ?? []).every(
          (batch: (typeof batches & object)[number] | null) =>
            batch && !Number.isNaN(parseServerTimeMs(batch.visible_from)) && canShow(batch.contracts),
        );
      if (!isWhole) {
        base.replaceSnapshot([]);
        return 'COMPETITIVE_CONTRACT_DISPLAY_DATA_MISSING';
      }
      const shown = (sent: unknown): Contracts => fittingOrNull(fittingEntries(competitiveContractShape), sent) ?? [];
      const announced = batches?.map((batch) => ({ ...batch, contracts: shown(batch.contracts) }));
      base.replaceSnapshot(shown(contracts), announced, base);
      return null;
    },
    refused: ({ code }) => code,
    unanswered: ({ code }) => code,
  }).catch((error) => {
    console.warn('[contracts] unreadable list:', error);
    return 'MALFORMED_RESPONSE';
  });
};

/** Loads the board from the server. Does nothing while another refresh is under way. */
export const refreshBoard = async (): Promise<void> => {
  if (useBoardRefresh.getState().isLoading) return;
  useBoardRefresh.setState({ isLoading: true });
  let error: string | null;
  do {
    error = await readBoard();
    // If the page missed changes while the list was loading, they might be missing in the list. So the list is loaded again.
  } while (!error && useCompetitiveContractStore.getState().needsSnapshot);
  useBoardRefresh.setState({ isLoading: false, error, ...(!error && { refreshedAt: getUtcNow() }) });
};

/** To be called when the player opens the board. Keeps it up to date until the returned function is called. */
export const keepBoardFresh = (): (() => void) => {
  let triedSlot = 0;
  const checkSlot = (): void => {
    const now = getUtcNow();
    const slot = now - (now % COMPETITIVE_BOARD_REFRESH_MS);
    if (useBoardRefresh.getState().refreshedAt < slot && triedSlot !== slot) {
      triedSlot = slot;
      void refreshBoard();
    }
  };

  let cancelBatch = (): void => undefined;
  const awaitBatch = (): void => {
    cancelBatch();
    const { pendingBatches, applyPendingBatchIfDue } = useCompetitiveContractStore.getState();
    const [next] = pendingBatches;
    if (next) cancelBatch = callAtServerTime(parseServerTimeMs(next.visibleFrom), applyPendingBatchIfDue);
  };

  const unsubscribe = useCompetitiveContractStore.subscribe((board, before) => {
    if (board.pendingBatches[0] !== before.pendingBatches[0]) awaitBatch();
    if (board.needsSnapshot && board.losses !== before.losses) void refreshBoard();
  });
  if (useCompetitiveContractStore.getState().needsSnapshot) void refreshBoard();
  checkSlot();
  const stopLooking = callEachMinute(checkSlot);
  awaitBatch();
  return () => {
    unsubscribe();
    stopLooking();
    cancelBatch();
  };
};
