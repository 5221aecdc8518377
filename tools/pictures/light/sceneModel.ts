/** Collects the things in a scene, built from shapes. Lengths are metres: x goes to the right, y up, and z toward the viewer. */
import type { LightSourceName } from './lightByHourAndWeather.ts';

export type Point = readonly [x: number, y: number, z: number];

export interface Material {
  readonly colour: string;
  /** How the colour varies from place to place. */
  readonly pattern?: SurfacePattern;
  /** SVG that covers the whole shape. The shapes `box` and `slabFromOutline` can't show it. */
  readonly picture?: string;
  /** The share of light that the material mirrors when it is seen from the front. At a flat angle, it mirrors more. */
  readonly gloss?: number;
  /** How blurred reflections are: 0 is like a mirror, and at 1 hardly anything can be recognised. */
  readonly blur?: number;
  /**
   * For a material that glows: the kind of light, such as `lamps`, and its strength as a multiple of the material's own colour.
   */
  readonly glow?: readonly [LightSourceName, number];
  /** Whether rain and snow reach the material. `paved` ground has puddles, and snow is cleared from it. */
  readonly outdoors?: true | 'paved';
  /** True for things that are too small to throw a shadow. */
  readonly isFine?: boolean;
}

export interface SurfacePattern {
  readonly kind:
    | 'planks'
    | 'grain'
    | 'mottled'
    | 'carpet'
    | 'grass'
    | 'bricks'
    | 'tiles'
    | 'asphalt'
    | 'leaves'
    | 'ribs'
    | 'boards';
  /** The length of a plank, tile or patch. */
  readonly size?: number;
  /** How clearly the pattern shows, from 0 to 1. */
  readonly strength?: number;
}

/** A lamp that lights its surroundings, unlike a material that only glows. */
interface Lamp {
  readonly of: LightSourceName;
  readonly at: Point;
  readonly radius: number;
  /** The brightness at a distance of one metre. */
  readonly strength: number;
  readonly colour: string;
  /** The direction in which the lamp shines most brightly. Without it, the lamp shines equally in all directions. */
  readonly toward?: Point;
}

/** An opening through which the sky lights a room: one corner and two sides. */
interface Opening {
  readonly corner: Point;
  readonly across: Point;
  readonly up: Point;
}

interface Place {
  readonly x?: number;
  readonly y?: number;
  readonly z?: number;
  /** Degrees anticlockwise, as seen from above. */
  readonly turn?: number;
  /** Degrees by which the top leans toward the viewer. */
  readonly lean?: number;
  /** Degrees anticlockwise, as the viewer sees it. */
  readonly roll?: number;
  readonly scale?: number;
  /** Whether rain and snow reach everything in this place. */
  readonly isOutdoors?: boolean;
}

type Frame = readonly [right: Point, up: Point, back: Point, origin: Point];

const degrees = Math.PI / 180;

export class Model {
  readonly corners: number[] = [];
  readonly normals: number[] = [];
  /** The texture coordinates of each corner: its place in the picture that covers the shape, from 0 to 1. */
  readonly spots: number[] = [];
  /** For each triangle, the index of its material in `materials`. */
  readonly surfaces: number[] = [];
  readonly materials: Material[] = [];
  readonly lamps: Lamp[] = [];
  readonly openings: Opening[] = [];
  private readonly materialPlaces = [new Map<Material, number>(), new Map<Material, number>()] as const;
  private isOutdoors = false;
  private frame: Frame = [
    [1, 0, 0],
    [0, 1, 0],
    [0, 0, 1],
    [0, 0, 0],
  ];

  /** Moves, turns and scales everything that `build` adds. */
  put(place: Place, build: (model: this) => void): void {
    const outer = this.frame;
    const wasOutdoors = this.isOutdoors;
    this.isOutdoors = place.isOutdoors ?? wasOutdoors;
    const { x = 0, y = 0, z = 0, turn = 0, lean = 0, roll = 0, scale = 1 } = place;
    const rotate = ([px, py, pz]: Point): Point => {
      const rx = px * Math.cos(roll * degrees) - py * Math.sin(roll * degrees);
      const ry = px * Math.sin(roll * degrees) + py * Math.cos(roll * degrees);
      const ly = ry * Math.cos(lean * degrees) - pz * Math.sin(lean * degrees);
      const lz = ry * Math.sin(lean * degrees) + pz * Math.cos(lean * degrees);
      const tx = rx * Math.cos(turn * degrees) + lz * Math.sin(turn * degrees);
      const tz = -rx * Math.sin(turn * degrees) + lz * Math.cos(turn * degrees);
      return this.direction([tx * scale, ly * scale, tz * scale]);
    };
    this.frame = [rotate([1, 0, 0]), rotate([0, 1, 0]), rotate([0, 0, 1]), this.point([x, y, z])];
    build(this);
    this.frame = outer;
    this.isOutdoors = wasOutdoors;
  }

  /** Adds a triangle. With `normals`, it is lit like a part of a bent surface. */
  triangle(
    material: Material,
    corners: readonly Point[],
    normals?: readonly Point[],
    spots?: readonly (readonly number[])[],
  ): void {
    const a = this.point(corners[0] as Point);
    const b = this.point(corners[1] as Point);
    const c = this.point(corners[2] as Point);
    const flat = toUnitLength(crossProduct(subtractVectors(b, a), subtractVectors(c, a)));
    this.corners.push(a[0], a[1], a[2], b[0], b[1], b[2], c[0], c[1], c[2]);
    for (let index = 0; index < 3; index++) {
      const given = normals?.[index];
      const normal = given ? toUnitLength(this.direction(given)) : flat;
      // `flat` is the triangle's own normal. A given normal that points to the other side of the triangle is reversed.
      const side = dotProduct(normal, flat) < 0 ? -1 : 1;
      this.normals.push(normal[0] * side, normal[1] * side, normal[2] * side);
      const spot = spots?.[index];
      this.spots.push(spot?.[0] ?? 0, spot?.[1] ?? 0);
    }
    this.surfaces.push(this.materialPlace(material));
  }

  /** Adds a lamp. Where `put` scales things down, the lamp gets weaker, so that its surroundings look as bright as before. */
  lamp(lamp: Lamp): void {
    const toward = lamp.toward && toUnitLength(this.direction(lamp.toward));
    const scale = Math.hypot(...this.frame[0]);
    this.lamps.push({
      ...lamp,
      at: this.point(lamp.at),
      radius: lamp.radius * scale,
      strength: lamp.strength * scale * scale,
      ...(toward && { toward }),
    });
  }

  opening({ corner, across, up }: Opening): void {
    this.openings.push({ corner: this.point(corner), across: this.direction(across), up: this.direction(up) });
  }

  private materialPlace(material: Material): number {
    const places = this.materialPlaces[this.isOutdoors ? 1 : 0];
    const known = places.get(material);
    if (known !== undefined) return known;
    places.set(material, this.materials.length);
    return this.materials.push(this.isOutdoors ? { outdoors: true, ...material } : material) - 1;
  }

  private direction([x, y, z]: Point): Point {
    const [right, up, back] = this.frame;
    return [
      x * right[0] + y * up[0] + z * back[0],
      x * right[1] + y * up[1] + z * back[1],
      x * right[2] + y * up[2] + z * back[2],
    ];
  }

  private point(point: Point): Point {
    return addVectors(this.direction(point), this.frame[3]);
  }
}

export const addVectors = (a: Point, b: Point): Point => [a[0] + b[0], a[1] + b[1], a[2] + b[2]];
export const subtractVectors = (a: Point, b: Point): Point => [a[0] - b[0], a[1] - b[1], a[2] - b[2]];
export const scaleVector = (a: Point, factor: number): Point => [a[0] * factor, a[1] * factor, a[2] * factor];
export const dotProduct = (a: Point, b: Point): number => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
export const crossProduct = (a: Point, b: Point): Point => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
];
export const toUnitLength = (a: Point): Point => scaleVector(a, 1 / (Math.sqrt(dotProduct(a, a)) || 1));
