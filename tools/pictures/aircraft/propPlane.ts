/** Builds aircraft with propellers from their parts. */
import type { Aircraft } from './aircraftShapeAndPaint.ts';
import { darkGrey, livery, steel, white } from './finishes.ts';
import { leg, propeller, wheelCover } from './machinery.ts';
import type { Mesh, SurfaceFinish, Vector } from './mesh.ts';
import type { PaintScheme } from './paintwork.ts';
import { type BodyCrossSection, body, rod, type WingCrossSection, wing, wings } from './parts.ts';

interface Wheel {
  readonly x: number;
  /** The distance from the aircraft's middle. Unless it is 0, the other side gets the same wheel. */
  readonly z: number;
  readonly radius: number;
  /** Where the upper end of the wheel's leg is. */
  readonly to: Vector;
  readonly spat?: boolean;
  readonly wheels?: 1 | 2;
  readonly lift?: number;
}

export interface PropPlaneParts {
  readonly length: number;
  readonly height: number;
  readonly pitch?: number;
  readonly body: readonly BodyCrossSection[];
  readonly belly: number;
  readonly roof: number;
  /** The left wing. The right one is its mirror image. */
  readonly wing: readonly WingCrossSection[];
  readonly wingFinish?: SurfaceFinish;
  readonly tailplane: readonly WingCrossSection[];
  readonly fin: readonly WingCrossSection[];
  /** `at` is the hub. Unless the hub is in the aircraft's middle, the other side gets the same propeller. */
  readonly propeller: {
    readonly at: Vector;
    readonly radius: number;
    readonly blades: number;
    readonly turn?: number;
    readonly spinner?: number;
    readonly breadth?: number;
  };
  /** The casing around each engine of an aircraft that has two. */
  readonly nacelle?: readonly BodyCrossSection[];
  readonly nacelleFinish?: SurfaceFinish;
  readonly struts?: readonly (readonly [from: Vector, to: Vector, depth: number])[];
  readonly wheels: readonly Wheel[];
  readonly exhausts?: readonly (readonly [from: Vector, to: Vector, radius: number])[];
  readonly more?: (mesh: Mesh) => void;
  readonly scheme: PaintScheme;
  readonly lines?: string;
  readonly glass: string;
}

const bothSides = (z: number): readonly number[] => (z === 0 ? [1] : [1, -1]);
const onSide = ([x, y, z]: Vector, side: number): Vector => [x, y, z * side];

export const propPlane = (parts: PropPlaneParts): Aircraft => {
  const { length, height, propeller: given, nacelle } = parts;
  const build = (mesh: Mesh): void => {
    body(mesh, livery, parts.body);
    wings(mesh, parts.wingFinish ?? white, parts.wing);
    wings(mesh, white, parts.tailplane);
    wing(mesh, livery, parts.fin);
    for (const side of bothSides(given.at[2])) {
      propeller(mesh, onSide(given.at, side), given.radius, given);
      if (nacelle) body(mesh, parts.nacelleFinish ?? white, nacelle, { z: given.at[2] * side, rings: 50 });
    }
    for (const [from, to, depth] of parts.struts ?? [])
      wings(mesh, white, [
        [from[0], from[1], from[2], depth, 0.3],
        [to[0], to[1], to[2], depth, 0.3],
      ]);
    for (const { x, z, radius, to, spat: shoe, wheels = 1, lift = 0 } of parts.wheels) {
      leg(mesh, x, z, radius, to, { wheels, lift, finish: shoe ? white : steel });
      if (shoe) wheelCover(mesh, white, x, z, radius);
    }
    for (const [from, to, radius] of parts.exhausts ?? [])
      for (const side of bothSides(from[2])) {
        rod(mesh, steel, onSide(from, side), onSide(to, side), radius);
        rod(mesh, darkGrey, onSide(to, side), onSide([to[0] + 0.01, to[1], to[2]], side), radius * 0.8, 0.001);
      }
    parts.more?.(mesh);
  };
  return {
    length,
    height,
    build,
    ...(parts.pitch && { pitch: parts.pitch }),
    paint: parts.scheme({ length, belly: parts.belly, roof: parts.roof, fin: height }) + (parts.lines ?? ''),
    glass: parts.glass,
  };
};
