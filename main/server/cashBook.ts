/** Enters what the server has booked into the player's ledger. */

import { resolveCashEmployeeDescription, resolveLeaseAircraftDescription } from '../save/ledger/cashDescriptions.ts';
import { recordCashHistory } from '../save/ledger/recordCashHistory.ts';
import type { Mailbox } from '../save/mailbox/mailbox.ts';
import { readMailLanguage } from '../save/mailbox/mailTexts.ts';
import type { SaveStore } from '../save/saveStore.ts';
import type { CaptureMissionDiagnosticState } from '../shell/diagnostics/missionDiagnosticState.ts';
import { V1_ENDPOINTS } from './serverCalls.ts';
import type { V1CallerServices } from './v1Caller.ts';

export interface CashBookServices {
  readonly save: Pick<SaveStore, 'getGameStateDb' | 'getFlightLogDb'>;
  readonly mailbox: Pick<Mailbox, 'emailEmployeeJapaneseName'>;
  readonly captureMissionDiagnosticState: CaptureMissionDiagnosticState;
}

export const createCashBook = ({
  save,
  mailbox,
  captureMissionDiagnosticState,
}: CashBookServices): Pick<V1CallerServices, 'onMutationSuccess' | 'onQuerySuccess'> => {
  const aircraftName = (instanceId: string) => resolveLeaseAircraftDescription(save.getGameStateDb(), instanceId);
  const employeeName = (instanceId: string) => {
    const db = save.getGameStateDb();
    return resolveCashEmployeeDescription(db, instanceId, readMailLanguage(db), mailbox.emailEmployeeJapaneseName);
  };
  return {
    onMutationSuccess: (path, data, requestId) => {
      if (path.includes('/ai-missions/')) captureMissionDiagnosticState();
      recordCashHistory(save.getFlightLogDb(), path, data, requestId, aircraftName, employeeName);
    },
    // It tells of leases that the server has renewed by itself.
    onQuerySuccess: (path, data) => {
      if (path === V1_ENDPOINTS.stateSync) recordCashHistory(save.getFlightLogDb(), path, data, '', aircraftName);
    },
  };
};
