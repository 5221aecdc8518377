/** What a simulator backend says and hears, one JSON text for each message. */
import type { AirportFacilityResult, FlightData, SimCrashSignal, TelemetryTrace } from '../rules/records/telemetry.ts';

export type BackendMessage = { readonly trace?: TelemetryTrace } & (
  | { readonly type: 'simConnected'; readonly data: { readonly sessionId?: string } }
  | { readonly type: 'simSessionStarted'; readonly data: { readonly sessionId: string } }
  | { readonly type: 'simDisconnected' | 'simSessionEnded' }
  | { readonly type: 'simState' | 'simPauseEx1'; readonly value: number }
  | { readonly type: 'simCrash'; readonly data: SimCrashSignal }
  | { readonly type: 'flightData'; readonly data: FlightData }
  | { readonly type: 'connectionDiagnostic'; readonly data: { readonly detail: object; readonly trace: TelemetryTrace } }
  | { readonly type: 'airportFacilityResult'; readonly data: AirportFacilityResult }
);

type GameMessage =
  | { readonly type: 'setPollRate'; readonly value: number }
  | { readonly type: 'airportFacilityRequest'; readonly requestId: string; readonly icao: string };

/** Null for anything else. */
export const readGameMessage = (text: string): GameMessage | null => {
  let message: Readonly<Record<string, unknown>>;
  try {
    message = Object(JSON.parse(text));
  } catch {
    // Whoever sends this is not the game.
    return null;
  }
  const { type, value, requestId, icao } = message;
  if (type === 'setPollRate' && typeof value === 'number' && value > 0) return { type, value };
  if (type !== 'airportFacilityRequest' || typeof requestId !== 'string' || typeof icao !== 'string') return null;
  return { type, requestId, icao };
};
