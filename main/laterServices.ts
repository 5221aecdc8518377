/** What the save's channels need of services that are still to come. To build one, take it out here and pass the real one. */
import type { PendingRequest } from './authority/hubReturnGuard.ts';
import type { SignedInAccount } from './save/ownership.ts';
import type { JournalledRequest } from './save/resetSave.ts';

export const laterServices = {
  /** The stored sign-in. Nobody can sign in yet. */
  loadAuthData: (): SignedInAccount | null => null,
  /** Requests that the server hasn't answered, of every account. */
  requestJournal: {
    pending: (): readonly (JournalledRequest & PendingRequest)[] => [],
    complete: (_requestId: string): void => undefined,
  },
  pendingQueue: { discardForAccount: (_accountId: string): readonly unknown[] => [] },
  pushPendingSettlementCount: (): void => undefined,
  clearProjectionFailure: (): void => undefined,
  maintenanceWritesFrozen: (): boolean => false,
  discardEndedCheckRideAcceptances: (): void => undefined,
  /** Null until the airports have been opened in this run, which the catalogues don't tell yet. */
  typeOfAirport: (_icao: string): string | null => null,
};
