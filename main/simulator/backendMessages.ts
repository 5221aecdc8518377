/** What the simulator backend says, one JSON text each. It is a program of its own: every text is checked here. */
import { flag, list, number, oneOf, record, text } from '../../bridge/checks.ts';
import type { AirportFacilityResult, FlightData, SimCrashSignal } from '../../rules/records/telemetry.ts';

type Fields = Readonly<Record<string, unknown>>;

interface Contents {
  readonly airportFacilityResult: { readonly data: AirportFacilityResult & { readonly requestId: string } };
  /** The detail, or else the data itself, says what happened; the trace says where the samples were. */
  readonly connectionDiagnostic: { readonly data: Fields & { readonly detail?: Fields; readonly trace?: unknown } };
  readonly simConnected: SessionNews;
  readonly simDisconnected: unknown;
  readonly simSessionStarted: SessionNews;
  readonly simSessionEnded: unknown;
  readonly simState: { readonly value: number };
  readonly simPauseEx1: { readonly value: number };
  readonly simCrash: { readonly data: SimCrashSignal };
  readonly flightData: { readonly data: FlightData };
}

export interface SessionNews {
  readonly data?: { readonly sessionId?: unknown } | null;
}

export type BackendMessage = {
  [Type in keyof Contents]: { readonly type: Type; readonly trace?: unknown } & Contents[Type];
}[keyof Contents];

const holds =
  (checks: Readonly<Record<string, (value: unknown) => boolean>>) =>
  (value: unknown): boolean =>
    record(value) && Object.entries(checks).every(([name, check]) => check((value as Fields)[name]));

const isCrashSignal = holds({ id: text, source: oneOf('FLOW', 'CRASHED'), sessionId: text, occurredAt: number });

// The texts are left to those who compare them.
const isSample = holds({
  ...{ latitude: number, longitude: number, altitude: number, agl: number, heading: number },
  ...{ groundSpeed: number, verticalSpeed: number, gForce: number, simRate: number, onGround: flag },
});

const isFacility = holds({ runways: list, approaches: list });
const isFacilityResult = (data: unknown): boolean =>
  holds({ requestId: text, ok: flag })(data) && ((data as Fields).ok === false || isFacility((data as Fields).facility));

const hasSessionData = ({ data }: Fields): boolean => data === undefined || data === null || record(data);

const checks: { readonly [Type in keyof Contents]: (message: Fields) => boolean } = {
  airportFacilityResult: ({ data }) => isFacilityResult(data),
  connectionDiagnostic: ({ data }) => record(data) && ((data as Fields).detail === undefined || record((data as Fields).detail)),
  simConnected: hasSessionData,
  simDisconnected: () => true,
  simSessionStarted: hasSessionData,
  simSessionEnded: () => true,
  simState: ({ value }) => number(value),
  simPauseEx1: ({ value }) => number(value),
  simCrash: ({ data }) => isCrashSignal(data),
  flightData: ({ data }) => isSample(data),
};

/** Fails with a code on everything else. */
export const readBackendMessage = (json: string): BackendMessage => {
  const message = parse(json);
  if (!record(message)) throw new Error('NO_MESSAGE');
  const { type } = message as Fields;
  if (typeof type !== 'string' || !Object.hasOwn(checks, type)) throw new Error('UNKNOWN_TYPE');
  if (!checks[type as keyof Contents](message as Fields)) throw new Error(`WRONG_FIELDS:${type}`);
  return message as BackendMessage;
};

const parse = (json: string): unknown => {
  try {
    return JSON.parse(json);
  } catch {
    // The error's text would hold a piece of whatever was sent.
    return undefined;
  }
};
