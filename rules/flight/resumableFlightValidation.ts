/**
 * Checks with each sample from the simulator whether the aircraft can have flown to its new position since the previous sample.
 * The limits leave room for gaps in the telemetry, pauses and restarts. A movement beyond the limits counts as a teleport, and
 * costs the player the flight.
 */
import type { Position } from '../records/columnTypes.ts';
import type { FlightValidation } from '../records/missionProgress.ts';
import type { ReceivedFlightData } from '../records/simulatorMessages.ts';
import { distanceNm, haversineNm } from './greatCircle.ts';
import { APPROACH_RADIUS_NM } from './rulesByMissionPhase.ts';

/** After a gap in the telemetry, a movement of up to this distance is always accepted, even if the aircraft was parked. */
const FLIGHT_POSITION_TOLERANCE_NM = 0.001;
/** A flight can be resumed for this long after the program last saw the aircraft. */
export const MAX_FLIGHT_RECONNECT_MS = 600_000;
/**
 * The record of a flight is saved at least this often. After a crash of the program, up to this much of the flight is missing.
 */
export const FLIGHT_VALIDATION_DURABILITY_INTERVAL_MS = 5000;
/**
 * How often older versions of the game saved the record of a flight. Their records don't say until when the flight can be
 * resumed, so the game computes that time from this interval.
 */
export const LEGACY_FLIGHT_VALIDATION_DURABILITY_INTERVAL_MS = 60_000;

const FASTEST_KTS = 1000;
const SMALLEST_ALLOWANCE_NM = 20;
const GAP_MARGIN = 1.3;
const MS_PER_HOUR = 3_600_000;

export const DEFAULT_FLIGHT_VALIDATION: FlightValidation = {
  totalFlownNm: 0,
  takeoffPosition: null,
  lastNormalPosition: null,
  lastValidatedAt: null,
  disconnectedAt: null,
  lastGroundSpeedKts: 0,
  lastSimRate: 1,
  checkpointAt: null,
  restartWindowAnchorAt: null,
};

export interface PositionAndSpeed {
  readonly position: Position;
  /** Milliseconds since the epoch. */
  readonly at: number;
  readonly groundSpeed?: number | undefined;
  readonly simRate?: number | undefined;
}

export const positionOfSample = ({ latitude, longitude }: ReceivedFlightData): Position => ({ lat: latitude, lon: longitude });

export const toPositionAndSpeed = (sample: ReceivedFlightData): PositionAndSpeed => ({
  position: positionOfSample(sample),
  at: sample.receivedAt,
  groundSpeed: sample.groundSpeed,
  simRate: sample.simRate,
});

/** Returns the values with which the next sample is compared. A simulation rate below 1 counts as 1. */
export const toBaselineForNextSample = ({ position, at, groundSpeed = 0, simRate = 1 }: PositionAndSpeed) => ({
  lastNormalPosition: position,
  lastValidatedAt: at,
  disconnectedAt: null,
  lastGroundSpeedKts: Math.max(0, groundSpeed),
  lastSimRate: Math.max(1, simRate),
  restartWindowAnchorAt: at,
});

export const startFlightValidationCheckpoint = (sample: PositionAndSpeed): FlightValidation => ({
  ...DEFAULT_FLIGHT_VALIDATION,
  ...toBaselineForNextSample(sample),
  takeoffPosition: { ...sample.position },
  checkpointAt: sample.at,
});

interface SampleValidationResult {
  /** The record of the flight, which includes this sample. After a teleport, the record is unchanged. */
  readonly state: FlightValidation;
  readonly teleport: boolean;
  readonly addedNm: number;
  /** A movement beyond this distance counts as a teleport. 0 after a gap of `MAX_FLIGHT_RECONNECT_MS` or more. */
  readonly thresholdNm: number;
}

export const evaluateFlightValidationSample = (
  sample: PositionAndSpeed & {
    readonly state: FlightValidation;
    /** Whether there is a gap in the telemetry before this sample. */
    readonly discontinuity?: boolean;
    /**
     * Whether the limit after a gap is based on the higher of the speeds before and after the gap. If not, only the speed before
     * the gap counts.
     */
    readonly liveRecovery?: boolean;
  },
): SampleValidationResult => {
  const { state, position, at, discontinuity = false, liveRecovery = false } = sample;
  const baseline = toBaselineForNextSample(sample);
  if (!state.lastNormalPosition || state.lastValidatedAt === null) {
    return { state: { ...state, ...baseline }, teleport: false, addedNm: 0, thresholdNm: SMALLEST_ALLOWANCE_NM };
  }

  const elapsedMs = at - state.lastValidatedAt;
  let thresholdNm: number;
  if (discontinuity || state.disconnectedAt !== null) {
    if (at - (state.restartWindowAnchorAt ?? state.lastValidatedAt) >= MAX_FLIGHT_RECONNECT_MS) {
      return { state, teleport: true, addedNm: 0, thresholdNm: 0 };
    }
    const speed = liveRecovery ? Math.max(state.lastGroundSpeedKts, baseline.lastGroundSpeedKts) : state.lastGroundSpeedKts;
    const rate = liveRecovery ? Math.max(state.lastSimRate, baseline.lastSimRate) : state.lastSimRate;
    const reachableNm = ((speed * rate * Math.max(0, elapsedMs)) / MS_PER_HOUR) * GAP_MARGIN;
    thresholdNm = Math.max(FLIGHT_POSITION_TOLERANCE_NM, reachableNm);
  } else {
    const elapsedSec = Math.max(0.5, elapsedMs / 1000);
    thresholdNm = Math.max((FASTEST_KTS / 3600) * elapsedSec * baseline.lastSimRate * 2, SMALLEST_ALLOWANCE_NM);
  }

  const { lat, lon } = state.lastNormalPosition;
  const movedNm = haversineNm(lat, lon, position.lat, position.lon);
  if (movedNm > thresholdNm) return { state, teleport: true, addedNm: 0, thresholdNm };
  return {
    state: { ...state, ...baseline, totalFlownNm: state.totalFlownNm + movedNm },
    teleport: false,
    addedNm: movedNm,
    thresholdNm,
  };
};

/**
 * Returns the flight's record for the save. `crashUncertaintyMs` extends the time in which the flight can be resumed: when the
 * program crashes, its last save can be that old.
 */
export const checkpointFlightValidation = (
  state: FlightValidation,
  at: number,
  crashUncertaintyMs: number = FLIGHT_VALIDATION_DURABILITY_INTERVAL_MS,
): FlightValidation => ({
  ...state,
  checkpointAt: state.lastValidatedAt ?? at,
  restartWindowAnchorAt: at + Math.max(0, crashUncertaintyMs),
});

export const checkpointFlightValidationForShutdown = (state: FlightValidation, at: number): FlightValidation =>
  checkpointFlightValidation(state, at, 0);

/**
 * Notes when the connection to the simulator was lost. Further calls change nothing. Otherwise they would extend the time in
 * which the flight can be resumed.
 */
export const markFlightValidationDisconnected = (state: FlightValidation, at: number): FlightValidation =>
  state.disconnectedAt === null ? { ...state, disconnectedAt: at, restartWindowAnchorAt: at } : state;

interface AirportArea extends Position {
  readonly radiusNm?: number;
}

/**
 * Returns how many nautical miles the aircraft must have flown before a landing at the arrival airport counts: 80 % of the direct
 * way, minus the parts of the way within the two airports' areas.
 */
export const requiredFlightDistanceNm = ({
  departure,
  arrival,
  currentPosition,
  takeoffPosition = null,
}: {
  readonly departure: AirportArea;
  readonly arrival: AirportArea;
  readonly currentPosition: Position;
  readonly takeoffPosition?: Position | null;
}): number => {
  const { radiusNm: departureRadius = 0 } = departure;
  const { radiusNm: arrivalRadius = 0 } = arrival;
  const directNm = distanceNm(departure, arrival);
  const startNm = takeoffPosition ? distanceNm(departure, takeoffPosition) : departureRadius;
  const endNm = distanceNm(arrival, currentPosition);
  return Math.max(0, 0.8 * directNm - (startNm <= departureRadius ? startNm : 0) - (endNm <= arrivalRadius ? endNm : 0));
};

/**
 * Returns the detour in nautical miles that the aircraft must still make so that its landing at the arrival airport counts.
 * Returns 0 if the direct way there is long enough.
 */
export const getMissingDetourNm = (departure: AirportArea, arrival: AirportArea, flown: FlightValidation): number => {
  const { takeoffPosition, lastNormalPosition: at, totalFlownNm } = flown;
  if (!takeoffPosition || !at) return 0;
  const requiredNm = requiredFlightDistanceNm({ departure, arrival, currentPosition: arrival, takeoffPosition });
  return Math.max(0, requiredNm - totalFlownNm - distanceNm(at, arrival));
};

/**
 * Returns how far the aircraft must be from the stopover until the second leg of a round trip counts as begun. On a short leg,
 * this is half of the way, because the aircraft never gets `APPROACH_RADIUS_NM` away from the stopover.
 */
export const getStopoverRadiusNm = (legNm: number): number => Math.min(APPROACH_RADIUS_NM, legNm / 2);
