/**
 * Whether a flight was continuous and possible, sample by sample. Telemetry comes with gaps, pauses and restarts,
 * so every step gets an allowance; a step beyond it counts as a teleport and costs the player the flight.
 */
import type { Position } from '../records/columns.ts';
import type { FlightValidation } from '../records/missionProgress.ts';
import type { ReceivedFlightData } from '../records/telemetry.ts';
import { haversineNm } from './greatCircle.ts';
import { APPROACH_RADIUS_NM } from './missionPhase.ts';

/** Smallest movement that is allowed after a gap. */
const FLIGHT_POSITION_TOLERANCE_NM = 0.001;
/** How long after the last trace of it a flight may be resumed. */
export const MAX_FLIGHT_RECONNECT_MS = 600_000;
/** In flight the record is saved at least this often: after a crash of the program up to as much may be missing. */
export const FLIGHT_VALIDATION_DURABILITY_INTERVAL_MS = 5000;
/** The same for records that were saved before `restartWindowAnchorAt` existed. */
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

export interface ValidationSample {
  readonly position: Position;
  /** Milliseconds since the epoch. */
  readonly at: number;
  readonly groundSpeed?: number | undefined;
  readonly simRate?: number | undefined;
}

export const positionOf = ({ latitude, longitude }: ReceivedFlightData): Position => ({ lat: latitude, lon: longitude });

export const validationSampleOf = (sample: ReceivedFlightData): ValidationSample => ({
  position: positionOf(sample),
  at: sample.receivedAt,
  groundSpeed: sample.groundSpeed,
  simRate: sample.simRate,
});

/** What the next sample is measured against. Slow motion counts as real time. */
export const anchorAt = ({ position, at, groundSpeed = 0, simRate = 1 }: ValidationSample) => ({
  lastNormalPosition: position,
  lastValidatedAt: at,
  disconnectedAt: null,
  lastGroundSpeedKts: Math.max(0, groundSpeed),
  lastSimRate: Math.max(1, simRate),
  restartWindowAnchorAt: at,
});

export const startFlightValidationCheckpoint = (sample: ValidationSample): FlightValidation => ({
  ...DEFAULT_FLIGHT_VALIDATION,
  ...anchorAt(sample),
  takeoffPosition: { ...sample.position },
  checkpointAt: sample.at,
});

export interface EvaluatedSample {
  /** Unchanged after a teleport. */
  readonly state: FlightValidation;
  readonly teleport: boolean;
  readonly addedNm: number;
  /** The allowance that was applied. */
  readonly thresholdNm: number;
}

export const evaluateFlightValidationSample = (
  sample: ValidationSample & {
    readonly state: FlightValidation;
    /** The samples before this one are missing. */
    readonly discontinuity?: boolean;
    /** The program itself has seen this flight, so the present speed can be trusted too. */
    readonly liveRecovery?: boolean;
  },
): EvaluatedSample => {
  const { state, position, at, discontinuity = false, liveRecovery = false } = sample;
  const anchor = anchorAt(sample);
  if (!state.lastNormalPosition || state.lastValidatedAt === null) {
    return { state: { ...state, ...anchor }, teleport: false, addedNm: 0, thresholdNm: SMALLEST_ALLOWANCE_NM };
  }

  const elapsedMs = at - state.lastValidatedAt;
  let thresholdNm: number;
  if (discontinuity || state.disconnectedAt !== null) {
    if (at - (state.restartWindowAnchorAt ?? state.lastValidatedAt) >= MAX_FLIGHT_RECONNECT_MS) {
      return { state, teleport: true, addedNm: 0, thresholdNm: 0 };
    }
    const speed = liveRecovery ? Math.max(state.lastGroundSpeedKts, anchor.lastGroundSpeedKts) : state.lastGroundSpeedKts;
    const rate = liveRecovery ? Math.max(state.lastSimRate, anchor.lastSimRate) : state.lastSimRate;
    const reachableNm = ((speed * rate * Math.max(0, elapsedMs)) / MS_PER_HOUR) * GAP_MARGIN;
    thresholdNm = Math.max(FLIGHT_POSITION_TOLERANCE_NM, reachableNm);
  } else {
    const elapsedSec = Math.max(0.5, elapsedMs / 1000);
    thresholdNm = Math.max((FASTEST_KTS / 3600) * elapsedSec * anchor.lastSimRate * 2, SMALLEST_ALLOWANCE_NM);
  }

  const { lat, lon } = state.lastNormalPosition;
  const movedNm = haversineNm(lat, lon, position.lat, position.lon);
  if (movedNm > thresholdNm) return { state, teleport: true, addedNm: 0, thresholdNm };
  return {
    state: { ...state, ...anchor, totalFlownNm: state.totalFlownNm + movedNm },
    teleport: false,
    addedNm: movedNm,
    thresholdNm,
  };
};

/** The record as it is saved. After a crash of the program nobody knows how long it went on: that is the uncertainty. */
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

/** The first loss counts: later ones must not lengthen the time to resume. */
export const markFlightValidationDisconnected = (state: FlightValidation, at: number): FlightValidation =>
  state.disconnectedAt === null ? { ...state, disconnectedAt: at, restartWindowAnchorAt: at } : state;

interface AirportArea extends Position {
  readonly radiusNm?: number;
}

/** How much must have been flown for the arrival to count: four fifths of the direct way between the two areas. */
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
  const directNm = haversineNm(departure.lat, departure.lon, arrival.lat, arrival.lon);
  const startNm = takeoffPosition
    ? haversineNm(departure.lat, departure.lon, takeoffPosition.lat, takeoffPosition.lon)
    : departureRadius;
  const endNm = haversineNm(arrival.lat, arrival.lon, currentPosition.lat, currentPosition.lon);
  return Math.max(0, 0.8 * directNm - (startNm <= departureRadius ? startNm : 0) - (endNm <= arrivalRadius ? endNm : 0));
};

/** By how much a flight will have been too short when it goes straight on to its arrival. */
export const missingFlightDistanceNm = (departure: AirportArea, arrival: AirportArea, flown: FlightValidation): number => {
  const { takeoffPosition, lastNormalPosition: at, totalFlownNm } = flown;
  if (!takeoffPosition || !at) return 0;
  const requiredNm = requiredFlightDistanceNm({ departure, arrival, currentPosition: arrival, takeoffPosition });
  return Math.max(0, requiredNm - totalFlownNm - haversineNm(at.lat, at.lon, arrival.lat, arrival.lon));
};

/** How far from the stop of a round trip the way back begins. Half way at most: short legs never get farther away. */
export const returnLegStartNm = (legNm: number): number => Math.min(APPROACH_RADIUS_NM, legNm / 2);
