/** The messages between the game and a simulator backend. Each is sent as a string of JSON. */
import type { AirportFacilityResult, FlightData, SimCrashSignal, TelemetryTrace } from '../rules/records/simulatorMessages.ts';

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

/** Returns the game's message, or null when the string isn't a message from the game. */
export const readGameMessage = (text: string): GameMessage | null => {
  let message: Readonly<Record<string, unknown>>;
  try {
    message = Object(JSON.parse(text));
  } catch {
    // A string that isn't JSON can't come from the game.
    return null;
  }
  const { type, value, requestId, icao } = message;
  if (type === 'setPollRate' && typeof value === 'number' && value > 0) return { type, value };
  if (type !== 'airportFacilityRequest' || typeof requestId !== 'string' || typeof icao !== 'string') return null;
  return { type, requestId, icao };
};
