import { expect, test } from 'vitest';
import { createSeededRandom } from './noise.ts';
import { RayTracer } from './rayTracer.ts';

const random = createSeededRandom(5);
const count = 600;

/** The corners of small triangles, which are spread over a room at random. */
const triangles = new Float32Array(count * 9);
for (let triangle = 0; triangle < count; triangle++) {
  const middle = [random() * 10, random() * 10, random() * 10];
  for (let at = 0; at < 9; at++) triangles[triangle * 9 + at] = (middle[at % 3] ?? 0) + random() - 0.5;
}
const single = Array.from({ length: count }, (_, triangle) => new RayTracer(triangles.slice(triangle * 9, triangle * 9 + 9)));

test('a ray finds the nearest triangle, although the search skips most triangles', () => {
  const rays = new RayTracer(triangles);
  let met = 0;
  for (let ray = 0; ray < 300; ray++) {
    const from = [random() * 10, random() * 10, random() * 10] as const;
    const direction = [random() - 0.5, random() - 0.5, random() - 0.5] as const;
    let nearest = -1;
    let distance = 1e6;
    for (const [triangle, alone] of single.entries()) {
      if (alone.trace(...from, ...direction, distance, false) < 0) continue;
      nearest = triangle;
      distance = alone.hit[0] ?? 0;
    }
    expect(rays.trace(...from, ...direction, 1e6, false)).toBe(nearest);
    // With `true`, the search returns any triangle in the ray's way, which is enough for a shadow.
    expect(rays.trace(...from, ...direction, 1e6, true) >= 0).toBe(nearest >= 0);
    if (nearest >= 0) met++;
  }
  expect(met).toBeGreaterThan(20);
});
