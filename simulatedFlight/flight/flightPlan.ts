/** Plans a whole flight before it begins: its path from stand to stand, its heights and its landing. */
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import type { LandingGrade } from '../../rules/records/mission.ts';
import { type AircraftPerformance, aircraftPerformanceOf } from './aircraftPerformance.ts';
import { type Airfield, createAirfield, RUNWAY_TO_TAXIWAY_NM, type RunwayEnd } from './airfield.ts';
import {
  createFlightPath,
  directionBetween,
  dotProduct,
  type FlightPath,
  movePoseForward,
  type Pose,
  turnPoseBy180Degrees,
  type Vector,
  type Waypoint,
} from './globe.ts';
import { planTouchdown, type Touchdown } from './landing.ts';

interface FlightWish {
  readonly from: AirportWithRunways;
  readonly to: AirportWithRunways;
  readonly aircraft: CatalogueAircraft;
  readonly landing?: LandingGrade | Partial<Touchdown>;
  /** How long the aircraft stays parked before it moves. */
  readonly parkedSec?: number;
  /** Decides the gusts. The same seed gives the same flight. */
  readonly seed?: number;
}

/** Distances are measured along the path, from the stand at the departure. */
export interface FlightPlan {
  readonly path: FlightPath;
  readonly performance: AircraftPerformance;
  readonly touchdown: Touchdown;
  readonly parkedSec: number;
  readonly seed: number;
  /** Where the take-off run begins. */
  readonly lineUpNm: number;
  readonly takeoffRunNm: number;
  /** Where the aircraft reaches the extended centre line of the runway. */
  readonly finalNm: number;
  /** Where the straight descent meets the ground. */
  readonly aimNm: number;
  /** Where the aircraft leaves the runway. */
  readonly exitNm: number;
  readonly fromFt: number;
  readonly toFt: number;
  readonly cruiseFt: number;
  readonly descentFtPerNm: number;
  /** The lowest climb rate that brings the aircraft up in time, if the destination lies higher. */
  readonly leastClimbFtPerNm: number;
}

/** A slope of three degrees. */
const USUAL_DESCENT_FT_PER_NM = 318;
const TAXI_RADIUS_NM = RUNWAY_TO_TAXIWAY_NM / 2;
/** Knots per second. */
const ACCELERATION = 3.5;
const SECONDS_PER_HOUR = 3600;

const runNm = (kts: number): number => (kts * kts) / (2 * ACCELERATION * SECONDS_PER_HOUR);

/** Returns the runway end whose direction for take-offs and landings is the closest to `direction`. */
const endTowards = ({ ends }: Airfield, direction: Vector): RunwayEnd => {
  const [first, second] = ends;
  return dotProduct(second.threshold.ahead, direction) > dotProduct(first.threshold.ahead, direction) ? second : first;
};

/** Returns the radius of a turn with a bank of 25 degrees. */
const turnRadiusNm = (kts: number): number => (kts * kts) / (SECONDS_PER_HOUR * SECONDS_PER_HOUR) / 0.002_47;

const taxiTo = (pose: Pose): Waypoint => ({ pose, radiusNm: TAXI_RADIUS_NM });

export const planFlight = (wish: FlightWish): FlightPlan => {
  const { landing = 'Good', parkedSec = 10, seed = 1 } = wish;
  const performance = aircraftPerformanceOf(wish.aircraft);
  const { approachKts, cruiseKts } = performance;
  const [from, to] = [createAirfield(wish.from), createAirfield(wish.to)];
  const wayThere = directionBetween(from.stand, to.stand);
  const [takeoff, landed] = [endTowards(from, wayThere), endTowards(to, wayThere)];

  const lineUp = movePoseForward(takeoff.threshold, TAXI_RADIUS_NM);
  const takeoffRunNm = Math.min(runNm(approachKts), 0.8 * takeoff.lengthNm);
  const climbOutNm = takeoff.lengthNm + approachKts / 100;
  const aim = Math.min(0.16, 0.15 * landed.lengthNm);
  // Aircraft that land gently touch down late, so the exit is two braking distances beyond `aim`, not one.
  const exit = aim + 2 * runNm(approachKts);
  const finalNm = Math.max(2, approachKts / 20);
  const standNm = landed.lengthNm / 2;
  // From here, the aircraft needs only one more turn to its stand.
  const besideStand = landed.taxiwayAt(standNm);
  const homeward = movePoseForward(exit < standNm ? besideStand : turnPoseBy180Degrees(besideStand), -TAXI_RADIUS_NM);

  const path = createFlightPath(from.stand, [
    taxiTo(turnPoseBy180Degrees(takeoff.taxiwayAt(TAXI_RADIUS_NM))),
    taxiTo(lineUp),
    taxiTo(movePoseForward(lineUp, climbOutNm)),
    { pose: movePoseForward(landed.threshold, -finalNm), radiusNm: turnRadiusNm(Math.min(250, cruiseKts)) },
    taxiTo(movePoseForward(landed.threshold, exit)),
    taxiTo(homeward),
    taxiTo(to.stand),
  ]);
  const [, lineUpNm = 0, , onFinalNm = 0, exitNm = 0] = path.marks;
  const aimNm = exitNm - exit + aim;
  const airborneNm = aimNm - lineUpNm - takeoffRunNm;
  return {
    path,
    performance,
    touchdown: planTouchdown(landing, wish.aircraft),
    parkedSec,
    seed,
    lineUpNm,
    takeoffRunNm,
    finalNm: onFinalNm,
    aimNm,
    exitNm,
    ...planHeights(performance, from.elevationFt, to.elevationFt, airborneNm),
  };
};

/**
 * Chooses the heights and slopes. Short flights stay low. The descent begins in time for the landing, even if the aircraft hasn't
 * reached its cruise height by then.
 */
const planHeights = ({ highestCruiseFt }: AircraftPerformance, fromFt: number, toFt: number, airborneNm: number) => {
  const higherFt = Math.max(fromFt, toFt);
  const inReachFt = higherFt + airborneNm * 100;
  return {
    fromFt,
    toFt,
    cruiseFt: Math.max(Math.floor(Math.min(highestCruiseFt, inReachFt) / 1000) * 1000, higherFt + 1500),
    descentFtPerNm: Math.max(USUAL_DESCENT_FT_PER_NM, (fromFt + 1000 - toFt) / (0.6 * airborneNm)),
    leastClimbFtPerNm: (toFt + 1500 - fromFt) / (0.5 * airborneNm),
  };
};
