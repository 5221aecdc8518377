/**
 * Where an aircraft moves at an airport. The data tells a runway's length and numbers but not its place: the longest one
 * lies across the reference point, the stand beside its middle.
 */
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import { forward, type Pose, poseAt, positionOf, reversed, sideways } from './globe.ts';
import { nameRunways } from './runwayNames.ts';

export interface RunwayEnd {
  /** On the threshold, with the runway ahead. */
  readonly threshold: Pose;
  readonly lengthNm: number;
  /** The taxiway runs along the runway. Its place beside the given distance from the threshold, looking along the runway. */
  taxiwayAt(nm: number): Pose;
}

export interface Airfield {
  readonly icao: string;
  readonly elevationFt: number;
  readonly stand: Pose;
  readonly ends: readonly [RunwayEnd, RunwayEnd];
}

export const FEET_PER_NM = 6076.12;
export const TAXIWAY_NM = 0.06;
const STAND_NM = 0.12;
/** A few in the data are too short for anybody. */
const SHORTEST_FT = 1000;
const USUAL_FT = 3000;

export const createAirfield = ({ icao, lat, lon, elevation_ft, runways }: AirportWithRunways): Airfield => {
  const [longest] = nameRunways(runways);
  const lengthNm = Math.max(SHORTEST_FT, longest?.runway.length_ft ?? USUAL_FT) / FEET_PER_NM;
  const heading = (longest?.primary.number ?? 9) * 10;
  const middle = poseAt({ lat, lon }, heading);

  const endOf = (threshold: Pose, taxiwaySide: 1 | -1): RunwayEnd => ({
    threshold,
    lengthNm,
    taxiwayAt: (nm) => sideways(forward(threshold, nm), taxiwaySide * TAXIWAY_NM),
  });
  return {
    icao,
    elevationFt: elevation_ft ?? 0,
    // Nose to the terminal.
    stand: poseAt(positionOf(sideways(middle, STAND_NM)), heading + 90),
    ends: [endOf(forward(middle, -lengthNm / 2), 1), endOf(forward(reversed(middle), -lengthNm / 2), -1)],
  };
};
