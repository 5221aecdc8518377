import { expect, test } from 'vitest';
import { haversineNm } from '../../rules/flight/greatCircle.ts';
import { createPath, headingOf, type Pose, poseAt, positionOf } from './globe.ts';

const distance = (a: Pose, b: Pose): number => {
  const [from, to] = [positionOf(a), positionOf(b)];
  return haversineNm(from.lat, from.lon, to.lat, to.lon);
};

const angleBetween = (a: number, b: number): number => Math.abs(((a - b + 540) % 360) - 180);

test.each([
  ['across an ocean', poseAt({ lat: 37.5, lon: 126.5 }, 150), poseAt({ lat: 33.9, lon: -118.4 }, 250), 2],
  ['over the pole', poseAt({ lat: 80, lon: 10 }, 200), poseAt({ lat: 78, lon: -170 }, 20), 1],
  ['from the very pole', poseAt({ lat: -90, lon: 0 }, 20), poseAt({ lat: -77, lon: 166 }, 330), 1],
  ['round the circuit to where it began', poseAt({ lat: 50, lon: 8 }, 70), poseAt({ lat: 50, lon: 8 }, 70.001), 1],
  ['to a place just beside', poseAt({ lat: 50, lon: 8 }, 0), poseAt({ lat: 50.001, lon: 8.001 }, 180), 1],
  ['from the runway to the apron', poseAt({ lat: 50, lon: 8 }, 90), poseAt({ lat: 50.002, lon: 8.01 }, 270), 0.03],
])('a way %s has neither jumps nor corners, and ends as asked', (_, from, to, radiusNm) => {
  const path = createPath(from, [{ pose: to, radiusNm }]);
  const stepNm = Math.min(radiusNm / 10, path.lengthNm / 100);
  const steps = Math.ceil(path.lengthNm / stepNm);
  let before = path.at(0);
  expect(distance(before, from)).toBeLessThan(1e-6);
  for (let i = 1; i <= steps; i += 1) {
    const pose = path.at(Math.min(i * stepNm, path.lengthNm));
    expect(distance(pose, before)).toBeLessThan(stepNm * 1.001 + 1e-6);
    // A tenth of the radius is a tenth of a radian; at a pole the compass itself turns.
    if (Math.abs(positionOf(pose).lat) < 75) expect(angleBetween(headingOf(pose), headingOf(before))).toBeLessThan(6.5);
    before = pose;
  }
  expect(distance(before, to)).toBeLessThan(0.0005);
  expect(before.ahead.map((value, axis) => Math.abs(value - (to.ahead[axis] ?? 0)) < 0.001)).toEqual([true, true, true]);
  const direct = distance(from, to);
  expect(path.lengthNm).toBeGreaterThanOrEqual(direct - 1e-6);
  expect(path.lengthNm).toBeLessThan(direct + 14 * radiusNm);
});
