/**
 * Computes paths over the globe, made of great circles and turns. Places and directions are vectors, so that the poles and the
 * 180° meridian need no special treatment. Distances are in nautical miles.
 */
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import type { Position } from '../../rules/records/columnTypes.ts';

export type Vector = readonly [x: number, y: number, z: number];

/** A place on the globe and a direction there: two unit vectors at right angles. */
export interface Pose {
  readonly at: Vector;
  readonly ahead: Vector;
}

const EARTH_RADIUS_NM = haversineNm(0, 0, 0, 180) / Math.PI;
const RADIANS = Math.PI / 180;
const FULL_TURN = 2 * Math.PI;

export const dotProduct = (a: Vector, b: Vector): number => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
const cross = (a: Vector, b: Vector): Vector => [a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]];
const mix = (a: Vector, aShare: number, b: Vector, bShare: number): Vector => [
  a[0] * aShare + b[0] * bShare,
  a[1] * aShare + b[1] * bShare,
  a[2] * aShare + b[2] * bShare,
];
const unit = (a: Vector): Vector => mix(a, 1 / Math.hypot(...a), a, 0);

const compass = ({ lat, lon }: Position): { at: Vector; north: Vector; east: Vector } => {
  const [sinLat, cosLat] = [Math.sin(lat * RADIANS), Math.cos(lat * RADIANS)];
  const [sinLon, cosLon] = [Math.sin(lon * RADIANS), Math.cos(lon * RADIANS)];
  return {
    at: [cosLat * cosLon, cosLat * sinLon, sinLat],
    north: [-sinLat * cosLon, -sinLat * sinLon, cosLat],
    east: [-sinLon, cosLon, 0],
  };
};

export const createPose = (position: Position, heading: number): Pose => {
  const { at, north, east } = compass(position);
  return { at, ahead: mix(north, Math.cos(heading * RADIANS), east, Math.sin(heading * RADIANS)) };
};

export const toLatitudeAndLongitude = ({ at: [x, y, z] }: Pose): Position => ({
  lat: Math.atan2(z, Math.hypot(x, y)) / RADIANS,
  lon: Math.atan2(y, x) / RADIANS,
});

/** Degrees from 0 to 360. */
export const headingOfPose = (pose: Pose): number => {
  const { north, east } = compass(toLatitudeAndLongitude(pose));
  return (Math.atan2(dotProduct(pose.ahead, east), dotProduct(pose.ahead, north)) / RADIANS + 360) % 360;
};

/** Moves the pose ahead, or backwards when `nm` is negative. */
export const movePoseForward = ({ at, ahead }: Pose, nm: number): Pose => {
  const [sin, cos] = [Math.sin(nm / EARTH_RADIUS_NM), Math.cos(nm / EARTH_RADIUS_NM)];
  return { at: mix(at, cos, ahead, sin), ahead: mix(ahead, cos, at, -sin) };
};

/** Returns a vector that points to another place. Its length grows with the distance, so use it only to compare directions. */
export const directionBetween = (from: Pose, to: Pose): Vector => mix(to.at, 1, from.at, -1);

const leftOf = ({ at, ahead }: Pose): Vector => cross(at, ahead);

/** Moves the pose to the right without turning it, or to the left when `nm` is negative. */
export const movePoseSideways = (pose: Pose, nm: number): Pose => ({
  at: movePoseForward({ at: pose.at, ahead: leftOf(pose) }, -nm).at,
  ahead: pose.ahead,
});

export const turnPoseBy180Degrees = ({ at, ahead }: Pose): Pose => ({ at, ahead: mix(ahead, -1, at, 0) });

/** 1 to the left, -1 to the right. */
type Turn = 1 | -1;

interface Leg {
  readonly start: Pose;
  readonly lengthNm: number;
  readonly turn: Turn | 0;
  readonly radiusNm: number;
}

const turnCentre = (pose: Pose, turn: Turn, radiusNm: number): Vector => {
  const angle = radiusNm / EARTH_RADIUS_NM;
  return mix(pose.at, Math.cos(angle), leftOf(pose), turn * Math.sin(angle));
};

/**
 * Returns how many nautical miles a turn covers in each radian. On a globe, this is slightly less than the radius of the turn.
 */
const turnRadius = (radiusNm: number): number => EARTH_RADIUS_NM * Math.sin(radiusNm / EARTH_RADIUS_NM);

const rotate = (vector: Vector, axis: Vector, angle: number): Vector => {
  const cos = Math.cos(angle);
  return mix(mix(vector, cos, cross(axis, vector), Math.sin(angle)), 1, axis, dotProduct(axis, vector) * (1 - cos));
};

const alongLeg = ({ start, turn, radiusNm }: Leg, nm: number): Pose => {
  if (turn === 0) return movePoseForward(start, nm);
  const centre = turnCentre(start, turn, radiusNm);
  const angle = (turn * nm) / turnRadius(radiusNm);
  return { at: rotate(start.at, centre, angle), ahead: rotate(start.ahead, centre, angle) };
};

/**
 * Returns the angle around the axis from one place to the other, in the direction of the turn. A full circle is a rounding error,
 * and becomes 0.
 */
const angleAround = (axis: Vector, from: Vector, to: Vector, turn: Turn): number => {
  const [a, b] = [from, to].map((place) => mix(place, 1, axis, -dotProduct(place, axis))) as [Vector, Vector];
  const angle = (turn * Math.atan2(dotProduct(axis, cross(a, b)), dotProduct(a, b)) + FULL_TURN) % FULL_TURN;
  return angle > FULL_TURN - 1e-6 ? 0 : angle;
};

/**
 * Returns three legs: a turn, a part of a great circle, and another turn. The great circle touches both turning circles. Returns
 * null when none does.
 */
const joinWithTurns = (from: Pose, to: Pose, radiusNm: number, first: Turn, last: Turn): Leg[] | null => {
  const [firstCentre, lastCentre] = [turnCentre(from, first, radiusNm), turnCentre(to, last, radiusNm)];
  const across = cross(firstCentre, lastCentre);
  const apart = dotProduct(across, across);
  // If both turning circles have the same centre, either no great circle joins them, or infinitely many do.
  if (apart < 1e-18) return null;
  // `pole` is the unit vector at right angles to the great circle, on the left of the path. The angle between `pole` and each
  // turning centre follows from the turning radius.
  const beside = Math.sin(radiusNm / EARTH_RADIUS_NM);
  const gap = mix(firstCentre, 1, lastCentre, -1);
  const nearness = dotProduct(gap, gap) / 2;
  const share = (own: Turn, other: Turn): number => (beside * (own - other + nearness * other)) / apart;
  const between = mix(firstCentre, share(first, last), lastCentre, share(last, first));
  const rest = 1 - dotProduct(between, between);
  // Turning circles that just touch also have a great circle in common, but rounding can make `rest` slightly negative.
  if (rest < -1e-9) return null;

  const pole = unit(mix(between, 1, across, Math.sqrt(Math.max(0, rest) / apart)));
  const leaves = unit(mix(firstCentre, 1, pole, -first * beside));
  const joins = unit(mix(lastCentre, 1, pole, -last * beside));
  const straight: Pose = { at: leaves, ahead: cross(pole, leaves) };
  const arc = (start: Pose, centre: Vector, end: Vector, turn: Turn): Leg => ({
    start,
    turn,
    radiusNm,
    lengthNm: angleAround(centre, start.at, end, turn) * turnRadius(radiusNm),
  });
  return [
    arc(from, firstCentre, leaves, first),
    { start: straight, turn: 0, radiusNm: 0, lengthNm: angleAround(pole, leaves, joins, 1) * EARTH_RADIUS_NM },
    arc({ at: joins, ahead: cross(pole, joins) }, lastCentre, to.at, last),
  ];
};

const lengthOf = (legs: readonly Leg[]): number => legs.reduce((sum, { lengthNm }) => sum + lengthNm, 0);

const turns = [1, -1] as const;

/** Returns the shortest way that an aircraft can fly from one place and direction to another. */
const join = (from: Pose, to: Pose, radiusNm: number): Leg[] => {
  const ways = turns.flatMap((first) => turns.map((last) => joinWithTurns(from, to, radiusNm, first, last) ?? []));
  return ways.filter(({ length }) => length > 0).reduce((shortest, way) => (lengthOf(way) < lengthOf(shortest) ? way : shortest));
};

export interface FlightPath {
  readonly lengthNm: number;
  at(nm: number): Pose;
  /** Returns the radius of the turn at this distance, or infinity where the path is straight. */
  radiusAt(nm: number): number;
}

export interface Waypoint {
  readonly pose: Pose;
  /** The radius of the turns on the way to this point. */
  readonly radiusNm: number;
}

/**
 * Returns the path through all waypoints. `marks` holds the distance of each waypoint from the start, measured along the path.
 */
export const createFlightPath = (
  start: Pose,
  waypoints: readonly Waypoint[],
): FlightPath & { readonly marks: readonly number[] } => {
  const legs: (Leg & { readonly fromNm: number })[] = [];
  let [pose, lengthNm] = [start, 0];
  const marks = waypoints.map((waypoint) => {
    for (const leg of join(pose, waypoint.pose, waypoint.radiusNm)) {
      if (leg.lengthNm > 0) legs.push({ ...leg, fromNm: lengthNm });
      lengthNm += leg.lengthNm;
    }
    pose = waypoint.pose;
    return lengthNm;
  });
  const legAt = (nm: number) => legs.findLast(({ fromNm }) => fromNm <= nm) ?? legs[0];
  return {
    lengthNm,
    marks,
    at: (nm) => {
      const leg = legAt(nm);
      return leg ? alongLeg(leg, nm - leg.fromNm) : start;
    },
    radiusAt: (nm) => legAt(nm)?.radiusNm || Number.POSITIVE_INFINITY,
  };
};
