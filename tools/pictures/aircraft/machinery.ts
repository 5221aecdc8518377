/** Engines, propellers and wheels. */
import { darkGrey, rubber, steel, wheelHubFinish, white } from './finishes.ts';
import type { Mesh, SurfaceFinish, Vector } from './mesh.ts';
import { lathedPart, rod, wing } from './parts.ts';

/**
 * Adds a jet engine. `at` is the middle of its air intake. With `long`, the casing covers the whole engine, not only its front
 * part.
 */
export const fanEngine = (
  mesh: Mesh,
  at: Vector,
  length: number,
  radius: number,
  { finish = white, long = false }: { finish?: SurfaceFinish; long?: boolean } = {},
): void => {
  const scaled = (outline: readonly (readonly [number, number])[]) => outline.map(([x, r]) => [x * length, r * radius] as const);
  lathedPart(
    mesh,
    steel,
    at,
    scaled([
      [0.035, 0.8],
      [0.01, 0.86],
      [0, 0.9],
      [0.01, 0.94],
      [0.05, 0.985],
    ]),
  );
  lathedPart(
    mesh,
    finish,
    at,
    scaled(
      long
        ? [
            [0.05, 0.985],
            [0.2, 1],
            [0.5, 0.99],
            [0.8, 0.86],
            [1, 0.7],
          ]
        : [
            [0.05, 0.985],
            [0.2, 1.02],
            [0.45, 1.01],
            [0.66, 0.9],
            [0.74, 0.82],
          ],
    ),
  );
  lathedPart(
    mesh,
    darkGrey,
    at,
    scaled([
      [0.035, 0.8],
      [0.2, 0.8],
      [0.2, 0.3],
    ]),
  );
  lathedPart(
    mesh,
    steel,
    at,
    scaled([
      [0.1, 0.001],
      [0.13, 0.12],
      [0.2, 0.26],
    ]),
  );
  if (long)
    lathedPart(
      mesh,
      darkGrey,
      at,
      scaled([
        [0.99, 0.68],
        [0.9, 0.5],
        [0.95, 0.001],
      ]),
    );
  else {
    lathedPart(
      mesh,
      darkGrey,
      at,
      scaled([
        [0.735, 0.81],
        [0.7, 0.62],
      ]),
    );
    lathedPart(
      mesh,
      steel,
      at,
      scaled([
        [0.68, 0.64],
        [0.84, 0.55],
        [0.95, 0.42],
      ]),
    );
    lathedPart(
      mesh,
      darkGrey,
      at,
      scaled([
        [0.945, 0.41],
        [0.9, 0.28],
        [1.06, 0.001],
      ]),
    );
  }
};

interface Propeller {
  readonly blades: number;
  /** Degrees by which the first blade is turned from the upright. */
  readonly turn?: number;
  readonly spinner?: number;
  readonly finish?: SurfaceFinish;
  readonly spinnerFinish?: SurfaceFinish;
  /** The width of a blade as a share of its length. */
  readonly breadth?: number;
}

/** Adds a propeller. `at` is the middle of its hub. */
export const propeller = (mesh: Mesh, at: Vector, radius: number, given: Propeller): void => {
  const { blades, turn = 20, spinner = radius * 0.15, finish = darkGrey, spinnerFinish = steel, breadth = 0.16 } = given;
  for (let blade = 0; blade < blades; blade++) {
    const angle = ((turn + (360 / blades) * blade) * Math.PI) / 180;
    const [up, side] = [Math.cos(angle), Math.sin(angle)];
    const section = (share: number, depth: number) =>
      [at[0] - depth * 0.3, at[1] + up * radius * share, at[2] + side * radius * share, depth, 0.18] as const;
    const depth = radius * breadth;
    wing(mesh, finish, [
      section(0.1, depth * 0.5),
      section(0.3, depth * 0.8),
      section(0.65, depth * 0.8),
      section(1, depth * 0.45),
    ]);
  }
  lathedPart(mesh, spinnerFinish, at, [
    [-spinner * 1.7, 0.001],
    [-spinner * 1.5, spinner * 0.36],
    [-spinner, spinner * 0.68],
    [-spinner * 0.2, spinner * 0.96],
    [spinner * 0.5, spinner],
  ]);
};

const wheel = (mesh: Mesh, [x, y, z]: Vector, radius: number, breadth = radius * 0.6): void => {
  const half = breadth / 2;
  const disc = (finish: SurfaceFinish, outline: readonly (readonly [z: number, radius: number])[]) => {
    const rows = outline.map(([across, size]) =>
      Array.from({ length: 25 }, (_, step) => {
        const angle = (step / 24) * Math.PI * 2;
        const [c, s] = [Math.cos(angle), Math.sin(angle)];
        const edge = Math.min(1, (size / radius) ** 6);
        const normal = [c * edge, s * edge, Math.sign(across) * (1 - edge) + 0.001] as const;
        return [[x + c * size, y + s * size, z + across] as const, normal] as const;
      }),
    );
    mesh.sheet(finish, rows);
  };
  disc(rubber, [
    [-half, radius * 0.5],
    [-half, radius * 0.88],
    [-half * 0.6, radius],
    [half * 0.6, radius],
    [half, radius * 0.88],
    [half, radius * 0.5],
  ]);
  disc(wheelHubFinish, [
    [half * 0.9, radius * 0.52],
    [half * 0.6, radius * 0.44],
    [half * 0.7, radius * 0.18],
    [half, 0.001],
  ]);
};

interface LegOptions {
  readonly wheels?: 1 | 2 | 4 | 6;
  readonly thick?: number;
  readonly finish?: SurfaceFinish;
  /**
   * How high above the ground the wheels are built. Only aircraft with a tail wheel need this: their models are built level, and
   * the wheels reach the ground when the model is tilted.
   */
  readonly lift?: number;
}

/** Adds two landing gear legs with wheels, one on each side of the aircraft. If `z` is 0, adds only one leg, in the middle. */
export const leg = (
  mesh: Mesh,
  x: number,
  z: number,
  radius: number,
  to: Vector,
  { wheels = 1, thick = radius * 0.26, finish = white, lift = 0 }: LegOptions = {},
): void => {
  for (const side of z === 0 ? [1] : [1, -1]) {
    const y = radius + lift;
    const middle: Vector = [x, y, z * side];
    const end: Vector = [to[0], to[1], to[2] * side];
    rod(mesh, finish, middle, end, thick);
    const rows = wheels === 6 ? [-2.5, 0, 2.5] : wheels === 4 ? [-1.25, 1.25] : [0];
    if (wheels > 2)
      rod(mesh, steel, [x + (rows[0] ?? 0) * radius, y, z * side], [x + (rows.at(-1) ?? 0) * radius, y, z * side], thick * 0.7);
    for (const row of rows)
      for (const apart of wheels === 1 ? [0] : [-0.62, 0.62])
        wheel(mesh, [x + row * radius, y, z * side + apart * radius], radius);
  }
};

/** Adds streamlined covers for two wheels, as on light aircraft with a fixed gear. If `z` is 0, adds only one, in the middle. */
export const wheelCover = (mesh: Mesh, finish: SurfaceFinish, x: number, z: number, radius: number): void => {
  for (const side of z === 0 ? [1] : [1, -1])
    mesh.sheet(
      finish,
      Array.from({ length: 13 }, (_, ring) => {
        const share = ring / 12;
        const size =
          Math.sqrt(Math.max(0, 1 - (1 - Math.min(1, share * 2.6)) ** 2)) * (1 - Math.max(0, share - 0.4) ** 1.4 * 1.9);
        return Array.from({ length: 17 }, (_, step) => {
          const angle = (step / 16) * Math.PI * 2;
          const [up, out] = [Math.cos(angle), Math.sin(angle)];
          return [
            [x + radius * (share * 4.2 - 1.7), radius * 1.25 + up * radius * 0.92 * size, z * side + out * radius * 0.62 * size],
            [share < 0.3 ? -0.8 + share * 2.6 : 0.25, up, out],
          ] as const;
        });
      }),
    );
};
