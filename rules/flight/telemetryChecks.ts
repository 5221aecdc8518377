/** Checks whether a telemetry sample is complete and fresh enough to judge the flight by it. */
import type { ReceivedFlightData } from '../records/simulatorMessages.ts';

/** For how long a sample counts as current. Between two samples that are further apart than this, there is a gap. */
export const MISSION_TELEMETRY_FRESH_MS = 5000;

/** A sample in which any field can be missing, because samples come from another program. */
export type Telemetry = Partial<ReceivedFlightData>;

const isNumber = (value: number | null | undefined): value is number => Number.isFinite(value);

const hasPlaceAndSpeed = ({ latitude, longitude, groundSpeed }: Telemetry): boolean =>
  isNumber(latitude) &&
  Math.abs(latitude) <= 90 &&
  isNumber(longitude) &&
  Math.abs(longitude) <= 180 &&
  isNumber(groundSpeed) &&
  groundSpeed >= 0;

export const hasValidFlightTelemetryNumbers = (sample: Telemetry): boolean =>
  hasPlaceAndSpeed(sample) && isNumber(sample.simRate) && sample.simRate > 0 && typeof sample.onGround === 'boolean';

/** Whether the sample can be used during a flight. A missing simulation rate counts as 1. */
export const hasFiniteLiveValidationTelemetry = (sample: Telemetry): boolean =>
  hasValidFlightTelemetryNumbers(sample.simRate === undefined ? { ...sample, simRate: 1 } : sample);

/**
 * Whether the sample can begin a flight. The simulator must have been running a flight when the sample was received: a sample
 * from a menu must not begin a flight that is loaded later.
 */
export const isValidStartupFlightTelemetry = (sample: Telemetry): boolean =>
  hasValidFlightTelemetryNumbers(sample) && sample.simStateAtReceipt === 1 && sample.simSessionActiveAtReceipt !== false;

/** Whether the sample is new enough to be used. A sample without `receivedAt` counts as new. */
export const isMissionTelemetryFresh = (sample: Pick<Telemetry, 'receivedAt'> | null, now: number): boolean => {
  if (!sample) return false;
  const { receivedAt = now } = sample;
  return receivedAt <= now && now - receivedAt <= MISSION_TELEMETRY_FRESH_MS;
};
