/** The messages from the simulator backend. */

/**
 * When a sample reached the backend and the main process, in milliseconds. Fields ending in `_at` count from the epoch. Fields
 * ending in `_monotonic_ms` come from a clock that never jumps.
 */
export type TelemetryTrace = {
  /** Changes when the backend restarts. */
  readonly backend_stream_id?: string;
  readonly backend_seq?: number;
  readonly backend_received_at?: number;
  readonly backend_monotonic_ms?: number;
  readonly main_received_at?: number;
  readonly main_monotonic_ms?: number;
};

/** One sample of the flight. It comes from another program, the backend, so check its numbers before you rely on them. */
export type FlightData = TelemetryTrace & {
  readonly latitude: number;
  readonly longitude: number;
  /** Feet above the sea. */
  readonly altitude: number;
  /** Feet above the ground. */
  readonly agl: number;
  /** Degrees, not always within 0 to 360. */
  readonly heading: number;
  /** Knots. */
  readonly groundSpeed: number;
  /** Feet per minute, negative when descending. */
  readonly verticalSpeed: number;
  readonly gForce: number;
  readonly onGround: boolean;
  /** 1 is real time. */
  readonly simRate: number;
  readonly isSlewActive: boolean;
  readonly ambientInCloud: boolean;
  readonly title: string;
  readonly atcType: string;
  readonly atcModel: string;
  readonly liveryName: string;
  readonly liveryFolder: string;
};

/** A sample as the page keeps it, with its time of arrival and what the simulator was doing then. */
export type ReceivedFlightData = FlightData & {
  /** Milliseconds since the epoch. */
  readonly receivedAt: number;
  /** The time of arrival by the page's monotonic clock, in milliseconds. */
  readonly receivedMonotonicAt: number;
  /** `simState` when the sample arrived. Null when it wasn't known. */
  readonly simStateAtReceipt: number | null;
  readonly simSessionActiveAtReceipt: boolean | null;
};

export type SimCrashSignal = {
  readonly id: string;
  readonly source: 'FLOW' | 'CRASHED';
  readonly sessionId: string;
  /** Milliseconds since the epoch. */
  readonly occurredAt: number;
};

/** What the simulator is doing. Null means that this isn't known yet. */
export type SimFlightState = {
  readonly simSessionActive: boolean | null;
  /** 1 while a flight runs. */
  readonly simState: number | null;
  readonly crash?: SimCrashSignal;
};

export type AirportFacilityResult =
  | Readonly<{ requestId: string; ok: true; facility: SimulatorAirport }>
  | Readonly<{ requestId?: string; ok: false; reason: string }>;

/** An airport as the simulator describes it. */
export type SimulatorAirport = {
  readonly icao: string;
  readonly name: string;
  readonly cityState: string;
  readonly region: string;
  readonly country: string;
  /** An airport can only be used for missions if this and the next two are true. */
  readonly hasAirport: boolean;
  readonly hasRunway: boolean;
  readonly hasLandableRunwayEnd: boolean;
  readonly transitionAltitudeMeters: number | null;
  readonly transitionLevelMeters: number | null;
  readonly runways: readonly SimulatorRunway[];
  readonly approaches: readonly SimulatorApproachProcedure[];
};

export type SimulatorRunway = {
  readonly primary: SimulatorRunwayEnd;
  readonly secondary: SimulatorRunwayEnd;
  readonly lengthMeters: number;
  readonly surface: string;
  readonly elevationMeters: number;
  /** This and `centerlineLights` are "Low", "Medium" or "High" when the lights are on. */
  readonly edgeLights: string;
  readonly centerlineLights: string;
};

export type SimulatorRunwayEnd = {
  readonly number: string;
  /** "L", "R", "C" or empty. */
  readonly designator: string;
  /** The lights that show the right glide path, such as "PAPI 4". Several are separated by "/". */
  readonly vasi?: string;
  readonly approachLights?: string;
};

export type SimulatorApproachProcedure = Readonly<{ type: string; runwayNumber: string; runwayDesignator: string }>;
