/** Enters into the player's ledger what the server has booked. */
import type { CaptureMissionDiagnosticState } from '../diagnostics/missionStateCapture.ts';
import { fieldsOf, textOrEmpty } from '../readUntypedValues.ts';
import type { AccountSaveOwnership } from '../save/accountSaveOwnership.ts';
import { resolveCashEmployeeDescription, resolveLeaseAircraftDescription } from '../save/ledger/cashDescriptions.ts';
import { recordCashHistory } from '../save/ledger/recordCashHistory.ts';
import { readMailLanguage } from '../save/mailbox/mailTexts.ts';
import { readTablesWithLostRows } from '../save/restoreRowsLostByDamage.ts';
import type { SaveDatabaseAccess } from '../save/saveDatabaseAccess.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { findCompanyChangingCall, V1_MUTATIONS } from './changes.ts';
import type { RequestJournal } from './requestJournal.ts';
import type { V1CallerServices } from './v1Caller.ts';

export interface CashBookServices extends Pick<SharedServices, 'mailbox'> {
  readonly save: Pick<SaveDatabaseAccess, 'getGameStateDb' | 'getFlightLogDb' | 'getSaveDbPath'>;
  readonly captureMissionDiagnosticState: CaptureMissionDiagnosticState;
  readonly requestJournal: Pick<RequestJournal, 'pending'>;
  readonly ownership: Pick<AccountSaveOwnership, 'ownsCanonicalSave'>;
}

interface CashBook extends Pick<V1CallerServices, 'onMutationSuccess' | 'onQuerySuccess'> {
  /**
   * Returns the name of the aircraft or the person that a request is about. To be called before the request is sent, because its
   * answer can remove them from the save.
   */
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
      const id = textOrEmpty(fieldsOf(body).instance_id);
      const about = id && (aircraftName(id) || employeeName(id));
      return about ? { about } : {};
    },
    onMutationSuccess: (path, data, requestId) => {
      if (path.includes('/ai-missions/')) captureMissionDiagnosticState();
      const sale = requestJournal
        .pending()
        .find((request) => request.requestId === requestId && path === V1_MUTATIONS.sellAircraft);
      const nameAircraft = (id: string) => aircraftName(id) || (sale?.about ?? '');
      recordCashHistory(
        save.getFlightLogDb(),
        findCompanyChangingCall(path)?.money ?? null,
        data,
        requestId,
        nameAircraft,
        employeeName,
      );
    },
    // Adds the fees of renewed leases to the ledger. The server renews leases by itself, and can list them in any answer.
    onQuerySuccess: (_, data) => {
      if (!fieldsOf(data).lease_renewals) return;
      // Nothing is added while the ledger still belongs to another player, or lacks rows that are yet to be restored from the
      // backup.
      if (!ownership.ownsCanonicalSave() || readTablesWithLostRows(save.getSaveDbPath('flight_log.db')).length > 0) return;
      recordCashHistory(save.getFlightLogDb(), null, data, '', aircraftName);
    },
  };
};
