/** What the save's channels need of services that are still to come. To build one, take it out here and pass the real one. */
import type { PendingRequest } from './authority/hubReturnGuard.ts';
import type { RequestContext } from './server/requestContext.ts';

export const laterServices = {
  /** Such as "account:7". Nobody can sign in yet. */
  currentAccountScope: (): string | null => null,
  ownsCanonicalSave: (): boolean => false,
  reconciledAccountContext: (): RequestContext | null => null,
  /** Of the signed-in account, from the request journal. */
  pendingRequests: (): readonly PendingRequest[] => [],
  maintenanceWritesFrozen: (): boolean => false,
  discardEndedCheckRideAcceptances: (): void => undefined,
  /** Null until the airports have been opened in this run, which the catalogues don't tell yet. */
  typeOfAirport: (_icao: string): string | null => null,
};
