/** Enters what the server has booked into the player's ledger. */
import type { CaptureMissionDiagnosticState } from '../diagnostics/missionDiagnosticState.ts';
import type { Ground } from '../ground/ground.ts';
import { resolveCashEmployeeDescription, resolveLeaseAircraftDescription } from '../save/ledger/cashDescriptions.ts';
import { recordCashHistory } from '../save/ledger/recordCashHistory.ts';
import { readLostRows } from '../save/lostRows.ts';
import { readMailLanguage } from '../save/mailbox/mailTexts.ts';
import type { SaveOwnership } from '../save/ownership.ts';
import type { SaveStore } from '../save/saveStore.ts';
import { fieldsOf, textOf } from '../untypedFields.ts';
import { changeOf, V1_MUTATIONS } from './changes.ts';
import type { RequestJournal } from './requestJournal.ts';
import type { V1CallerServices } from './v1Caller.ts';

export interface CashBookServices extends Pick<Ground, 'mailbox'> {
  readonly save: Pick<SaveStore, 'getGameStateDb' | 'getFlightLogDb' | 'getSaveDbPath'>;
  readonly captureMissionDiagnosticState: CaptureMissionDiagnosticState;
  readonly requestJournal: Pick<RequestJournal, 'pending'>;
  readonly ownership: Pick<SaveOwnership, 'ownsCanonicalSave'>;
}

interface CashBook extends Pick<V1CallerServices, 'onMutationSuccess' | 'onQuerySuccess'> {
  /** Of the aircraft or the person that a request is about: with the answer both may leave the save, and their names. */
  nameSubject(body: unknown): { readonly about?: string };
}

export const createCashBook = (services: CashBookServices): CashBook => {
  const { save, mailbox, captureMissionDiagnosticState, requestJournal, ownership } = services;
  const aircraftName = (instanceId: string) => resolveLeaseAircraftDescription(save.getGameStateDb(), instanceId);
  const employeeName = (instanceId: string) => {
    const db = save.getGameStateDb();
    return resolveCashEmployeeDescription(db, instanceId, readMailLanguage(db), mailbox.emailEmployeeJapaneseName);
  };
  return {
    nameSubject: (body) => {
      const id = textOf(fieldsOf(body).instance_id);
      const about = id && (aircraftName(id) || employeeName(id));
      return about ? { about } : {};
    },
    onMutationSuccess: (path, data, requestId) => {
      if (path.includes('/ai-missions/')) captureMissionDiagnosticState();
      const sale = requestJournal
        .pending()
        .find((request) => request.requestId === requestId && path === V1_MUTATIONS.sellAircraft);
      const nameAircraft = (id: string) => aircraftName(id) || (sale?.about ?? '');
      recordCashHistory(save.getFlightLogDb(), changeOf(path)?.money ?? null, data, requestId, nameAircraft, employeeName);
    },
    // Any answer may tell of leases that the server has renewed by itself.
    onQuerySuccess: (_, data) => {
      if (!fieldsOf(data).lease_renewals) return;
      // Whoever signs in asks first: the books that are still here may be another player's, or wait for lines that were lost.
      if (!ownership.ownsCanonicalSave() || readLostRows(save.getSaveDbPath('flight_log.db')).length > 0) return;
      recordCashHistory(save.getFlightLogDb(), null, data, '', aircraftName);
    },
  };
};
