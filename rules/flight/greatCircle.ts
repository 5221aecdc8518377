/** Distances and routes on the globe, in degrees and nautical miles. */
import type { Position } from '../records/columnTypes.ts';
import {
  canonicalLongitude,
  nearestWorldLongitude,
  type PathPoint,
  unwrapLongitudePath,
} from './longitudesOnRepeatingWorldMap.ts';

export const EARTH_RADIUS_NM = 3440.065;
const RADIANS = Math.PI / 180;

export const haversineNm = (lat1: number, lon1: number, lat2: number, lon2: number): number => {
  const sinHalfLat = Math.sin(((lat2 - lat1) * RADIANS) / 2);
  const sinHalfLon = Math.sin(((lon2 - lon1) * RADIANS) / 2);
  const a = sinHalfLat * sinHalfLat + Math.cos(lat1 * RADIANS) * Math.cos(lat2 * RADIANS) * sinHalfLon * sinHalfLon;
  // For two opposite points, rounding can lift `a` above 1, and the root would be NaN.
  return EARTH_RADIUS_NM * 2 * Math.atan2(Math.sqrt(a), Math.sqrt(Math.max(0, 1 - a)));
};

export const distanceNm = (from: Position, to: Position): number => haversineNm(from.lat, from.lon, to.lat, to.lon);

/**
 * Returns a point on the straight line between two places on the map, for labels and estimates. The point on the curved route
 * that the map draws comes from `greatCircleFlight`.
 */
export const interpolatePosition = (from: Position, to: Position, progress: number): Position => ({
  lat: from.lat + (to.lat - from.lat) * progress,
  lon: canonicalLongitude(from.lon + (nearestWorldLongitude(to.lon, from.lon) - from.lon) * progress),
});

interface Arc {
  /** Returns the point at this fraction of the way, from 0 to 1. */
  readonly pointAt: (fraction: number) => PathPoint;
  /** The number of straight lines with which the map draws the arc. */
  readonly segments: number;
}

type Vector = readonly [x: number, y: number, z: number];

const unitVector = ({ lat, lon }: Position): Vector => [
  Math.cos(lat * RADIANS) * Math.cos(lon * RADIANS),
  Math.cos(lat * RADIANS) * Math.sin(lon * RADIANS),
  Math.sin(lat * RADIANS),
];

export const createArc = (from: Position, to: Position): Arc => {
  const start = unitVector(from);
  const end = unitVector(to);
  const along = start[0] * end[0] + start[1] * end[1] + start[2] * end[2];
  const aside: Vector = [end[0] - along * start[0], end[1] - along * start[1], end[2] - along * start[2]];
  const asideLength = Math.hypot(...aside);
  const angle = Math.atan2(asideLength, along);
  // Between opposite points all ways are equally short. This takes the one over the north pole.
  const heading: Vector =
    asideLength > 1e-12
      ? [aside[0] / asideLength, aside[1] / asideLength, aside[2] / asideLength]
      : unitVector({ lat: from.lat + 90, lon: from.lon });

  return {
    segments: Math.max(1, Math.ceil(angle / RADIANS)),
    pointAt: (fraction) => {
      if (fraction === 0) return [from.lat, from.lon];
      if (fraction === 1) return [to.lat, to.lon];
      const cos = Math.cos(angle * fraction);
      const sin = Math.sin(angle * fraction);
      const x = cos * start[0] + sin * heading[0];
      const y = cos * start[1] + sin * heading[1];
      const z = cos * start[2] + sin * heading[2];
      return [Math.atan2(z, Math.hypot(x, y)) / RADIANS, Math.atan2(y, x) / RADIANS];
    },
  };
};

const drawnFractions = (segments: number): number[] => Array.from({ length: segments + 1 }, (_, i) => i / segments);

/** Returns the points of one leg. Their longitudes begin near `referenceLongitude`, and go on past 180° without a jump. */
export const greatCircleRoute = (from: Position, to: Position, referenceLongitude = from.lon): PathPoint[] => {
  const arc = createArc(from, to);
  return unwrapLongitudePath(drawnFractions(arc.segments).map(arc.pointAt), referenceLongitude);
};

/** Returns the points of a route that leads through all waypoints. */
export const greatCirclePolyline = (waypoints: readonly PathPoint[], referenceLongitude?: number): PathPoint[] => {
  const path = waypoints.flatMap((to, i) => {
    const from = waypoints[i - 1];
    return from ? greatCircleRoute({ lat: from[0], lon: from[1] }, { lat: to[0], lon: to[1] }).slice(1) : [to];
  });
  return unwrapLongitudePath(path, referenceLongitude);
};

/**
 * Returns the route of one leg, and the aircraft's position on the route at `progress`, from 0 to 1. The line between the two
 * points of `direction` shows the aircraft's heading on the map.
 */
export const greatCircleFlight = (
  from: Position,
  to: Position,
  progress: number,
  referenceLongitude?: number,
): { route: PathPoint[]; aircraft: PathPoint; direction: [before: PathPoint, after: PathPoint] } => {
  const arc = createArc(from, to);
  const reached = Number.isFinite(progress) ? Math.min(1, Math.max(0, progress)) : 0;
  const before = Math.max(0, reached - 0.00001);
  const after = Math.min(1, reached + 0.00001);
  const fractions = [...new Set([...drawnFractions(arc.segments), before, reached, after])].sort((a, b) => a - b);
  const route = unwrapLongitudePath(fractions.map(arc.pointAt), referenceLongitude);
  const drawnAt = (fraction: number): PathPoint => route[fractions.indexOf(fraction)] ?? arc.pointAt(fraction);
  return { route, aircraft: drawnAt(reached), direction: [drawnAt(before), drawnAt(after)] };
};

/** Returns the course on which a flight begins, in degrees clockwise from north. */
export const calcBearing = (from: Position, to: Position): number => {
  const turn = (to.lon - from.lon) * RADIANS;
  const [here, there] = [from.lat * RADIANS, to.lat * RADIANS];
  const east = Math.sin(turn) * Math.cos(there);
  const north = Math.cos(here) * Math.sin(there) - Math.sin(here) * Math.cos(there) * Math.cos(turn);
  return (Math.atan2(east, north) / RADIANS + 360) % 360;
};
