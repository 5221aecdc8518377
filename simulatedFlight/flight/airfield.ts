/**
 * Lays out an airport with one runway, a taxiway and a stand. The data has the length and direction of each runway, but not its
 * position. So the airport's longest runway is placed across its reference point, and the stand beside the middle of that runway.
 */
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import {
  createPose,
  movePoseForward,
  movePoseSideways,
  type Pose,
  toLatitudeAndLongitude,
  turnPoseBy180Degrees,
} from './globe.ts';
import { nameRunways } from './runwayNames.ts';

export interface RunwayEnd {
  /** On the threshold, looking along the runway. */
  readonly threshold: Pose;
  readonly lengthNm: number;
  /** Returns the pose on the taxiway beside the runway, at this distance from the threshold, looking along the runway. */
  taxiwayAt(nm: number): Pose;
}

export interface Airfield {
  readonly icao: string;
  readonly elevationFt: number;
  readonly stand: Pose;
  readonly ends: readonly [RunwayEnd, RunwayEnd];
}

export const FEET_PER_NM = 6076.12;
export const RUNWAY_TO_TAXIWAY_NM = 0.06;
const STAND_NM = 0.12;
/** A few runways in the data are too short for any aircraft. They get this length. */
const SHORTEST_FT = 1000;
const USUAL_FT = 3000;

export const createAirfield = ({ icao, lat, lon, elevation_ft, runways }: AirportWithRunways): Airfield => {
  const [longest] = nameRunways(runways);
  const lengthNm = Math.max(SHORTEST_FT, longest?.runway.length_ft ?? USUAL_FT) / FEET_PER_NM;
  const heading = (longest?.primary.number ?? 9) * 10;
  const middle = createPose({ lat, lon }, heading);

  const endOf = (threshold: Pose, taxiwaySide: 1 | -1): RunwayEnd => ({
    threshold,
    lengthNm,
    taxiwayAt: (nm) => movePoseSideways(movePoseForward(threshold, nm), taxiwaySide * RUNWAY_TO_TAXIWAY_NM),
  });
  return {
    icao,
    elevationFt: elevation_ft ?? 0,
    // The aircraft is parked with its nose to the terminal.
    stand: createPose(toLatitudeAndLongitude(movePoseSideways(middle, STAND_NM)), heading + 90),
    ends: [
      endOf(movePoseForward(middle, -lengthNm / 2), 1),
      endOf(movePoseForward(turnPoseBy180Degrees(middle), -lengthNm / 2), -1),
    ],
  };
};
