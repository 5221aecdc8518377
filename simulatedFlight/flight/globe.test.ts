import { expect, test } from 'vitest';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import { createFlightPath, createPose, dotProduct, type Pose, toLatitudeAndLongitude } from './globe.ts';

const distance = (a: Pose, b: Pose): number => {
  const [from, to] = [toLatitudeAndLongitude(a), toLatitudeAndLongitude(b)];
  return haversineNm(from.lat, from.lon, to.lat, to.lon);
};

test.each([
  ['across an ocean', createPose({ lat: 37.5, lon: 126.5 }, 150), createPose({ lat: 33.9, lon: -118.4 }, 250), 2],
  ['over the pole', createPose({ lat: 80, lon: 10 }, 200), createPose({ lat: 78, lon: -170 }, 20), 1],
  ['from the very pole', createPose({ lat: -90, lon: 0 }, 20), createPose({ lat: -77, lon: 166 }, 330), 1],
  ['round the circuit to where it began', createPose({ lat: 50, lon: 8 }, 70), createPose({ lat: 50, lon: 8 }, 70.001), 1],
  ['to a place just beside', createPose({ lat: 50, lon: 8 }, 0), createPose({ lat: 50.001, lon: 8.001 }, 180), 1],
  ['back to the very same pose', createPose({ lat: 50, lon: 8 }, 0), createPose({ lat: 50, lon: 8 }, 0), 1],
  // Start and end are two turning radii apart, so a right turn at the start has the same centre as a left turn at the end.
  ['to the next taxiway', createPose({ lat: 0, lon: 8 }, 0), createPose({ lat: 0, lon: 8 + 0.06 / 60.04 }, 0), 0.03],
  ['from the runway to the apron', createPose({ lat: 50, lon: 8 }, 90), createPose({ lat: 50.002, lon: 8.01 }, 270), 0.03],
])("a simulated aircraft's path %s has neither jumps nor sharp corners", (_, from, to, radiusNm) => {
  const path = createFlightPath(from, [{ pose: to, radiusNm }]);
  const steps = Math.max(100, Math.ceil((10 * path.lengthNm) / radiusNm));
  const poses = Array.from({ length: steps + 1 }, (_, i) => path.at((path.lengthNm * i) / steps));
  const changes = poses.slice(1).map((pose, i) => {
    const before = poses[i] ?? from;
    return { moved: distance(before, pose), turned: Math.acos(Math.min(1, dotProduct(before.ahead, pose.ahead))) };
  });
  expect(Math.max(...changes.map(({ moved }) => moved))).toBeLessThan((path.lengthNm / steps) * 1.001 + 1e-6);
  // A step is a tenth of the radius, so it turns by a tenth of a radian at most.
  expect(Math.max(...changes.map(({ turned }) => turned))).toBeLessThan(0.101);

  const end = path.at(path.lengthNm);
  expect([distance(path.at(0), from), distance(end, to)].map((nm) => nm < 0.0005)).toEqual([true, true]);
  expect(dotProduct(end.ahead, to.ahead)).toBeGreaterThan(0.999_99);
  expect(path.lengthNm - distance(from, to)).toBeGreaterThan(-1e-6);
  expect(path.lengthNm - distance(from, to)).toBeLessThan(14 * radiusNm);
});
