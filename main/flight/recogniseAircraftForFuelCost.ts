/** Recognises the aircraft that has taken off in the simulator, because the fuel is priced for it. */
import type { DepartureGroundSample } from '../diagnostics/simulatorState.ts';

export interface CatalogueAircraftFinder {
  /** The id is empty when no aircraft of the catalogue matches. */
  readonly matchAircraftAtcType: (
    atcType: string,
    title: string,
    atcModel?: string,
    liveryName?: string,
    liveryFolder?: string,
  ) => { readonly aircraft_id: string };
}

/** How long a telemetry sample counts as current. The simulator sends several a second, so an older one is out of date. */
const SAMPLE_HOLDS_MS = 5000;

export const isSampleCurrent = (sample: DepartureGroundSample, now: number): boolean =>
  sample.at <= now && now - sample.at <= SAMPLE_HOLDS_MS;

/** Returns the catalogue's id of the aircraft that is taking off, or undefined when it isn't recognised. */
export const recognizeTakeoffFuelAircraft = (
  { matchAircraftAtcType }: CatalogueAircraftFinder,
  sample: DepartureGroundSample | null,
  now: number,
): string | undefined => {
  const isTakeoff = sample?.title && sample.onGround === false && !sample.isSlewActive && isSampleCurrent(sample, now);
  if (!isTakeoff) return undefined;
  const { title, atcType, atcModel, liveryName, liveryFolder } = sample;
  try {
    return matchAircraftAtcType(atcType ?? '', title, atcModel, liveryName, liveryFolder).aircraft_id || undefined;
  } catch {
    // If the search for the type fails, the fuel is priced for the mission's own aircraft.
    return undefined;
  }
};
