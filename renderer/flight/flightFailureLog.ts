/** Writes into the logs why a flight has failed. */
import type { FlightFailure, TrackedFlight } from '../../rules/flight/flightJudge.ts';
import { distanceNm } from '../../rules/flight/greatCircle.ts';
import { positionOfSample } from '../../rules/flight/resumableFlightValidation.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { directFlightIdentity, recordDirectFlightDiagnostic } from '../state/playerFlightDiagnostics.ts';

const nm = (distance: unknown): string => `${Number(distance).toFixed(1)} NM`;

/** Returns the text for the console, or undefined for a reason that only the diagnostic log gets. */
const explainFailure = ({ reason, limitNm, extra }: FlightFailure, flownNm: number): string | undefined => {
  const texts: Partial<Record<FlightFailure['reason'], string>> = {
    DISTANCE_INSUFFICIENT: `Insufficient flight distance — flown ${nm(flownNm)}, required ${nm(extra?.required_flown_nm)}`,
    TELEPORT: `Teleport detected — movement exceeded ${nm(limitNm)}`,
    RESUME_ANCHOR_MISSING: 'Invalid resume — persisted movement anchor is missing',
    OFFLINE_ARRIVAL_LANDING: 'Invalid resume — arrival landing completed while app was offline',
  };
  return texts[reason];
};

/** `before` is the flight as it was before the sample that shows the failure. */
export const logFlightFailure = (
  mission: ActiveMission,
  before: TrackedFlight,
  failure: FlightFailure,
  flownNm: number,
): void => {
  const { reason, sample, extra } = failure;
  const { lastNormalPosition, lastValidatedAt: since } = before.record;
  const at = positionOfSample(sample);
  const from = reason === 'TELEPORT' || reason === 'OFFLINE_ARRIVAL_LANDING' ? lastNormalPosition : null;
  const movement = from && {
    previous_lat: from.lat,
    previous_lon: from.lon,
    movement_nm: distanceNm(from, at),
    ...(since !== null && { elapsed_sample_ms: Math.max(0, sample.receivedAt - since) }),
  };
  recordDirectFlightDiagnostic({
    event: 'DIRECT_FLIGHT_FAILED',
    reason,
    context: {
      ...directFlightIdentity(mission, before.phase),
      current_lat: at.lat,
      current_lon: at.lon,
      ...movement,
      accumulated_flown_nm: flownNm,
      ...extra,
    },
  });
  const explanation = explainFailure(failure, flownNm);
  if (explanation) console.warn(`[MissionTracker] ${explanation}`);
};
