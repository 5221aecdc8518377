/** Asks the simulator for its data on an airport. Each request gets exactly one answer, even if the backend is gone. */
import { randomUUID } from 'node:crypto';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AirportFacilityResult } from '../../rules/records/simulatorMessages.ts';
import type { Clock } from '../clock.ts';

const answerWithinMs = 50_000;

interface AirportFacilities {
  requestAirportFacility(icao: string): Promise<AirportFacilityResult>;
  settle(result: AirportFacilityResult & { readonly requestId: string }): void;
  /** Answers all open requests with the reason "unavailable". To be called when the simulator can't answer any more. */
  giveUp(): void;
}

interface AirportFacilitySurroundings {
  /** Whether the simulator itself is connected. A connection to its backend alone isn't enough. */
  readonly isConnected: () => boolean;
  readonly sendToBackend: (message: object) => void;
  readonly clock: Clock;
}

export const createAirportFacilityReader = ({
  isConnected,
  sendToBackend,
  clock,
}: AirportFacilitySurroundings): AirportFacilities => {
  const airportFacilityRequests = new Map<string, (result: AirportFacilityResult) => void>();

  return {
    requestAirportFacility: async (icao) => {
      if (!isConnected()) {
        console.log('[SimBridge] airport facility rejected: backend or SimConnect is not connected');
        return { ok: false, reason: 'not-connected' };
      }
      const requestId = randomUUID();
      console.log('[SimBridge] airport facility request', requestId, icao);
      return new Promise((resolve) => {
        const settle = (result: AirportFacilityResult) => {
          cancelTimeout();
          airportFacilityRequests.delete(requestId);
          resolve(result);
        };
        const cancelTimeout = clock.giveUpAfter(answerWithinMs, () => {
          console.warn('[SimBridge] airport facility timeout', requestId, icao);
          settle({ ok: false, reason: 'timeout' });
        });
        airportFacilityRequests.set(requestId, settle);
        sendToBackend({ type: 'airportFacilityRequest', requestId, icao: msfsAirportCode(icao) });
      });
    },
    settle: (result) => {
      const settle = airportFacilityRequests.get(result.requestId);
      if (settle) console.log('[SimBridge] airport facility response', result.requestId, result.ok);
      else console.warn('[SimBridge] airport facility response has no pending request', result);
      settle?.(result);
    },
    giveUp: () => {
      for (const settle of airportFacilityRequests.values()) settle({ ok: false, reason: 'unavailable' });
    },
  };
};
