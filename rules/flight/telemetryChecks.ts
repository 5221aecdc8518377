/** What a single telemetry sample must fulfil before a rule judges the flight by it. */
import type { ReceivedFlightData } from '../records/telemetry.ts';

/** How long a sample counts as current, and the longest step between two samples that counts as flown without a gap. */
export const MISSION_TELEMETRY_FRESH_MS = 5000;

/** Any field may be missing: the simulator backend is a program of its own. */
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

/** During a flight a missing rate passes: it counts as 1. */
export const hasFiniteLiveValidationTelemetry = (sample: Telemetry): boolean =>
  hasValidFlightTelemetryNumbers(sample.simRate === undefined ? { ...sample, simRate: 1 } : sample);

/**
 * What the sample says about its receipt holds before the current state, an unknown state too: a sample from a
 * menu must not start a flight because one has been loaded since.
 */
export const isValidStartupFlightTelemetry = (
  sample: Telemetry,
  simState: number | null,
  simSessionActive: boolean | null = null,
): boolean => {
  const state = 'simStateAtReceipt' in sample ? sample.simStateAtReceipt : simState;
  const session = 'simSessionActiveAtReceipt' in sample ? sample.simSessionActiveAtReceipt : simSessionActive;
  return hasValidFlightTelemetryNumbers(sample) && state === 1 && session !== false;
};

/** A sample without a time of receipt is taken as new. */
export const isMissionTelemetryFresh = (sample: Pick<Telemetry, 'receivedAt'> | null, now: number): boolean => {
  if (!sample) return false;
  const { receivedAt = now } = sample;
  return receivedAt <= now && now - receivedAt <= MISSION_TELEMETRY_FRESH_MS;
};
