/** Concludes from the outcome of every call whether the game server can be reached. Nothing else tests the connection. */

import type { V1Result } from '../../rules/records/server/callResult.ts';
import type { ServerAvailability } from '../../rules/records/server/connection.ts';
import { recordV1Failure, type ServerRequestInfo } from '../diagnostics/failedServerCalls.ts';
import type { LocalDiagnostics } from '../diagnostics/localDiagnostics.ts';
import type { SignedInAccount } from '../save/accountSaveOwnership.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import type { RequestFailureReporter } from './requestFailureReporter.ts';
import { safeDiagnosticOperation } from './serverCalls.ts';

const INITIAL_SERVER_AVAILABILITY: ServerAvailability = { status: 'unknown', checkedAt: null, lastErrorCode: null };

/** Only network errors and server errors count as offline. All refusals count as online, even those by this program itself. */
const classifyV1Outcome = (result: V1Result): 'online' | 'offline' =>
  !result.ok && (result.code === 'NETWORK_ERROR' || result.status >= 500) ? 'offline' : 'online';

const OFFLINE_BELIEVED_MS = 30_000;

export interface AvailabilityServices extends Pick<SharedServices, 'requestContext' | 'clock'> {
  readonly localDiagnostics: LocalDiagnostics;
  readonly requestFailureReporter: Pick<RequestFailureReporter, 'record'>;
  readonly loadAuthData: () => SignedInAccount | null;
  /** Called when the status has changed. */
  readonly onServerAvailability: (availability: ServerAvailability) => void;
  /** Called when the server wants a newer version of the game. */
  readonly notifyClientBelowMinimum: () => void;
  /** False when a developer runs the game. Each change of the server's status is then shown on the console. */
  readonly packaged: boolean;
}

interface AvailabilityObserver {
  serverAvailability(): ServerAvailability;
  observeV1Outcome(result: V1Result, request: ServerRequestInfo): void;
  dispose(): void;
}

export const createAvailabilityObserver = (services: AvailabilityServices): AvailabilityObserver => {
  const { localDiagnostics, requestContext, clock } = services;
  let availability = INITIAL_SERVER_AVAILABILITY;
  let stopExpiry = (): void => undefined;

  const pushServerAvailability = (next: ServerAvailability): void => {
    stopExpiry();
    if (next.status === 'offline') stopExpiry = clock.after(OFFLINE_BELIEVED_MS, forgetOffline);
    const previous = availability.status;
    availability = next;
    if (previous === next.status) return;
    localDiagnostics.record({
      event: 'SERVER_AVAILABILITY_CHANGED',
      context: { previous_status: previous, status_name: next.status, error_code: next.lastErrorCode },
    });
    services.onServerAvailability(next);
  };
  const forgetOffline = (): void => pushServerAvailability({ ...availability, status: 'unknown', lastErrorCode: null });

  return {
    serverAvailability: () => availability,
    dispose: () => stopExpiry(),
    observeV1Outcome: (result, request) => {
      recordV1Failure(localDiagnostics, result, request);
      if (!result.ok && result.status >= 500 && requestContext.isCurrent(requestContext.capture())) {
        services.requestFailureReporter.record(services.loadAuthData()?.account_id, {
          code: result.code,
          operation: safeDiagnosticOperation(request.path),
          method: request.method === 'GET' ? 'GET' : 'POST',
          status: result.status,
        });
      }
      const status = classifyV1Outcome(result);
      const checkedAt = new Date(clock.now()).toISOString();
      const { status: httpStatus, code } = result.ok ? { status: null, code: null } : result;
      if (!services.packaged && status !== availability.status) {
        console.log('[serverAvailability]', availability.status, '->', status, { ...request, httpStatus, code, checkedAt });
      }
      pushServerAvailability({ status, checkedAt, lastErrorCode: status === 'offline' ? code : null });
      if (!result.ok && result.code === 'UNSUPPORTED_CLIENT') services.notifyClientBelowMinimum();
    },
  };
};
