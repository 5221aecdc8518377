/** Tells whether a sample shows the same aircraft as the previous sample, still on the same flight. */
import type { FlightValidation, LandingDetection } from '../records/missionProgress.ts';
import type { ReceivedFlightData } from '../records/simulatorMessages.ts';
import { evaluateFlightValidationSample, positionOfSample, toPositionAndSpeed } from './resumableFlightValidation.ts';
import { isWithinAirport } from './rulesByMissionPhase.ts';
import { MISSION_TELEMETRY_FRESH_MS } from './telemetryChecks.ts';

type Named = Pick<ReceivedFlightData, 'title' | 'atcModel'>;
type Seen = Pick<LandingDetection, 'seenAircraft'>;

const unnamed: Named = { title: '', atcModel: '' };

/** Whether this is the aircraft that was seen last. A name that the simulator leaves empty makes no difference. */
export const isSameAircraft = ({ title, atcModel }: Named, { seenAircraft: seen = unnamed }: Seen): boolean => {
  const isSame = (now: string, then: string) => !now || !then || now === then;
  return isSame(title, seen.title) && isSame(atcModel, seen.atcModel);
};

/** Returns the aircraft's names. If the simulator leaves a name empty, the earlier name stays. */
export const fillMissingAircraftNames = ({ title, atcModel }: Named, { seenAircraft }: Seen): Seen['seenAircraft'] => {
  const seen = seenAircraft ?? unnamed;
  const named = { title: title || seen.title, atcModel: atcModel || seen.atcModel };
  return named.title === seen.title && named.atcModel === seen.atcModel ? seenAircraft : named;
};

/** Whether the aircraft may have moved unseen before `at`. The simulator also sends no samples while it loads a flight. */
export const isAfterGap = ({ disconnectedAt, lastValidatedAt }: FlightValidation, at: number): boolean =>
  disconnectedAt !== null || at - (lastValidatedAt ?? at) > MISSION_TELEMETRY_FRESH_MS;

/** Returns the milliseconds between two samples, if possible by the backend's clock: a page that hangs receives samples late. */
export const measureMsBetweenSamples = (previous: ReceivedFlightData, sample: ReceivedFlightData): number => {
  const [before, after] = [previous.backend_monotonic_ms, sample.backend_monotonic_ms];
  const isSameStream = previous.backend_stream_id === sample.backend_stream_id;
  return isSameStream && before !== undefined && after !== undefined
    ? after - before
    : sample.receivedMonotonicAt - previous.receivedMonotonicAt;
};

/**
 * Whether the aircraft has simply flown on between the two samples, without a gap in the telemetry, a jump or the first take-off.
 */
export const hasFlownContinuously = (
  previous: ReceivedFlightData,
  sample: ReceivedFlightData,
  validation: FlightValidation,
): boolean => {
  const { firstTakeoffAt = Number.NEGATIVE_INFINITY } = validation;
  const gapMs = measureMsBetweenSamples(previous, sample);
  const from = {
    ...validation,
    lastNormalPosition: positionOfSample(previous),
    lastValidatedAt: previous.receivedMonotonicAt,
    disconnectedAt: null,
  };
  return (
    (previous.backend_received_at ?? previous.receivedAt) >= firstTakeoffAt &&
    gapMs >= 0 &&
    gapMs <= MISSION_TELEMETRY_FRESH_MS &&
    !evaluateFlightValidationSample({ ...toPositionAndSpeed(sample), at: sample.receivedMonotonicAt, state: from }).teleport
  );
};

/** Whether the aircraft is still within 2 NM of where it was last seen. */
export const isNearLastPosition = (
  { latitude, longitude }: ReceivedFlightData,
  { lastNormalPosition: seen }: Pick<FlightValidation, 'lastNormalPosition'>,
): boolean => seen !== null && isWithinAirport(latitude, longitude, seen.lat, seen.lon);
