/** Reads the JSON messages from the simulator backend. Each one is checked, because the backend is a separate program. */
import type {
  AirportFacilityResult,
  FlightData,
  SimCrashSignal,
  SimulatorAirport,
  SimulatorApproachProcedure,
  SimulatorRunway,
  SimulatorRunwayEnd,
} from '../../rules/records/simulatorMessages.ts';
import {
  absentIfUnfit,
  absentOr,
  anyObject,
  anything,
  either,
  fits,
  listOf,
  nullOr,
  number,
  oneOf,
  type Shape,
  type ShapeValue,
  shapeWithFields,
  text,
  trueOrFalse,
  unfitValueMarker,
  withDefault,
} from '../../rules/valueShapes.ts';

const known = withDefault(text, '');
const off = withDefault(trueOrFalse, false);
/** Reads a runway number, such as "18", which some backends send as a string and others as a number. */
const runwayNumber: Shape<string> = (value) => (fits(number, value) ? String(value) : known(value));

// Strings such as `title` are kept as the backend has sent them. The code that uses them has to trim and check them.
const sample: Shape<FlightData> = shapeWithFields<FlightData>({
  latitude: number,
  longitude: number,
  altitude: number,
  agl: number,
  heading: number,
  groundSpeed: number,
  verticalSpeed: number,
  gForce: number,
  simRate: number,
  onGround: trueOrFalse,
  isSlewActive: off,
  ambientInCloud: off,
  title: known,
  atcType: known,
  atcModel: known,
  liveryName: known,
  liveryFolder: known,
  backend_stream_id: absentIfUnfit(text),
  backend_seq: absentIfUnfit(number),
  backend_received_at: absentIfUnfit(number),
  backend_monotonic_ms: absentIfUnfit(number),
  main_received_at: absentIfUnfit(number),
  main_monotonic_ms: absentIfUnfit(number),
});

const crash = shapeWithFields<SimCrashSignal>({
  id: text,
  source: oneOf('FLOW', 'CRASHED'),
  sessionId: text,
  occurredAt: number,
});

const runwayEnd = shapeWithFields<SimulatorRunwayEnd>({
  number: runwayNumber,
  designator: known,
  vasi: absentIfUnfit(text),
  approachLights: absentIfUnfit(text),
});
const runway = shapeWithFields<SimulatorRunway>({
  primary: runwayEnd,
  secondary: runwayEnd,
  lengthMeters: number,
  surface: known,
  elevationMeters: withDefault(number, 0),
  edgeLights: known,
  centerlineLights: known,
});
const facility = shapeWithFields<SimulatorAirport>({
  icao: known,
  name: known,
  cityState: known,
  region: known,
  country: known,
  hasAirport: off,
  hasRunway: off,
  hasLandableRunwayEnd: off,
  transitionAltitudeMeters: withDefault(number, null),
  transitionLevelMeters: withDefault(number, null),
  runways: listOf(runway),
  approaches: listOf(shapeWithFields<SimulatorApproachProcedure>({ type: known, runwayNumber, runwayDesignator: known })),
});
const facilityResult: Shape<AirportFacilityResult & { readonly requestId: string }> = either(
  shapeWithFields({ requestId: text, ok: oneOf(true), facility }),
  shapeWithFields({ requestId: text, ok: oneOf(false), reason: known }),
);

const sessionNews = shapeWithFields({ data: absentOr(nullOr(shapeWithFields({ sessionId: anything }))) });
const value = shapeWithFields({ value: number });

const contents = {
  airportFacilityResult: shapeWithFields({ data: facilityResult }),
  /**
   * A health report from the backend. The report is `data.detail`, or all of `data` if `detail` is missing. `trace` holds the
   * number of a telemetry sample, and when the backend received that sample.
   */
  connectionDiagnostic: shapeWithFields({ data: shapeWithFields({ detail: absentIfUnfit(anyObject), trace: anything }) }),
  simConnected: sessionNews,
  simDisconnected: anyObject,
  simSessionStarted: sessionNews,
  simSessionEnded: anyObject,
  simState: value,
  simPauseEx1: value,
  simCrash: shapeWithFields({ data: crash }),
  flightData: shapeWithFields({ data: sample }),
} satisfies Readonly<Record<string, Shape<unknown>>>;
type Contents = typeof contents;

export type SimulatorFlightSessionReport = ShapeValue<typeof sessionNews>;

export type BackendMessage = {
  [Type in keyof Contents]: { readonly type: Type; readonly trace?: unknown } & ShapeValue<Contents[Type]>;
}[keyof Contents];

/** Throws an error with a code, such as "UNKNOWN_TYPE", when `json` is no valid message. */
export const readBackendMessage = (json: string): BackendMessage => {
  const message = parse(json);
  if (!fits(anyObject, message)) throw new Error('NO_MESSAGE');
  const { type } = message;
  if (typeof type !== 'string' || !Object.hasOwn(contents, type)) throw new Error('UNKNOWN_TYPE');
  const read = contents[type as keyof Contents](message);
  if (read === unfitValueMarker) throw new Error(`WRONG_FIELDS:${type}`);
  // The cast is safe, because the message was checked against the shape that belongs to its `type`.
  return read as BackendMessage;
};

const parse = (json: string): unknown => {
  try {
    return JSON.parse(json);
  } catch {
    // The parser's own error is dropped, because it quotes a piece of the message, which would get into the log.
    return undefined;
  }
};
