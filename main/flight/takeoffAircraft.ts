/** Which aircraft has taken off in the simulator: its fuel is what the flight costs. */
import type { DepartureGroundSample } from '../diagnostics/simulatorState.ts';

export interface AircraftMatching {
  /** Without a match the id is empty. */
  readonly matchAircraftAtcType: (
    atcType: string,
    title: string,
    atcModel?: string,
    liveryName?: string,
    liveryFolder?: string,
  ) => { readonly aircraft_id: string };
}

/** The simulator sends several samples a second: an older one says nothing of this moment. */
const SAMPLE_HOLDS_MS = 5000;

export const isSampleCurrent = (sample: DepartureGroundSample, now: number): boolean =>
  sample.at <= now && now - sample.at <= SAMPLE_HOLDS_MS;

/** The id in the catalogue, or nothing. */
export const recognizeTakeoffFuelAircraft = (
  { matchAircraftAtcType }: AircraftMatching,
  sample: DepartureGroundSample | null,
  now: number,
): string | undefined => {
  const isTakeoff = sample?.title && sample.onGround === false && !sample.isSlewActive && isSampleCurrent(sample, now);
  if (!isTakeoff) return undefined;
  const { title, atcType, atcModel, liveryName, liveryFolder } = sample;
  try {
    return matchAircraftAtcType(atcType ?? '', title, atcModel, liveryName, liveryFolder).aircraft_id || undefined;
  } catch {
    // The fuel is then priced for the aircraft of the mission.
    return undefined;
  }
};
