/** What is needed of services that are still to come. To build one, take it out here and pass the real one. */
import type { AuthorityStatus } from '../rules/records/server/connection.ts';
import type { SignedInAccount } from './save/ownership.ts';
import type { RetryServices } from './server/retryPendingOperations.ts';
import type { V1CallerServices } from './server/v1Caller.ts';

export const laterServices = {
  /** The stored sign-in. Nobody can sign in yet. */
  loadAuthData: (): SignedInAccount | null => null,
  currentSaveToken: (): string | null => null,

  /** Writes the server's replies into the save. Until then the next state of the server does. */
  applyMutation: (() => undefined) satisfies V1CallerServices['applyMutation'],
  authorityStatus: (): Pick<AuthorityStatus, 'phase'> => ({ phase: 'OFFLINE' }),
  onAuthorityReadFailed: (): void => undefined,
  restoreMissionCrew: (): void => undefined,
  onMaintenance: (): void => undefined,
  notifyClientBelowMinimum: (): void => undefined,

  /** Of what the page is told. */
  onServerAvailability: (): void => undefined,
  onPendingSettlementCount: (): void => undefined,
  onMissionAcceptanceState: (): void => undefined,

  /** Of the flight: whether a crash that the simulator reports counts, and whether one is stored. */
  recordSimulatorCrash: (): undefined => undefined,
  storedFlightCrashed: (): boolean => false,
  livePositionPublisher: { handleTelemetry: (): void => undefined, telemetryUnavailable: (): void => undefined },

  /** Whoever builds an operation that must not be lost adds how it is sent again. */
  retrySenders: {} satisfies RetryServices['retrySenders'],
  retryUnresolvedHubMoves: async (): Promise<void> => undefined,

  maintenanceWritesFrozen: (): boolean => false,
  /** Null until the airports have been opened in this run, which the catalogues don't tell yet. */
  typeOfAirport: (_icao: string): string | null => null,
};
