/** Draws an aircraft like a photograph: from the left, in the light of dusk, with a transparent background. */
import type { Pixels } from '../drawing.ts';
import { rasterize } from '../files/rasterize.ts';
import type { Aircraft } from './aircraftShapeAndPaint.ts';
import { computeLightFromDirection, createSurfaceLightMeter, sunDirection } from './eveningSkyLight.ts';
import { crossProduct, Mesh, toUnitLength, type Vector } from './mesh.ts';
import { rasterizeTriangles } from './rasterizeTriangles.ts';

/**
 * Builds the aircraft's mesh, projects its corners in perspective and finds which triangle covers
 * each sample of the picture. For each covered sample it interpolates position and surface
 * direction, takes the colour from the finish or from the flat side drawing, and adds up diffuse
 * light, reflected sky and sun. The samples of a pixel are then averaged and converted to bytes.
 * Colours are linear light from `toLight` until `lightToPixels`, and `project` and `drawAircraft`
 * must use the same `size` and `fine`.
 */
const size = [1280, 720] as const;
/**
 * In pixels of the full-size picture. It shrinks with `share`: at 0.5 it is 18 pixels.
 */
const margin = 36;
/** Each pixel has this many samples across, and as many down. */
const fine = 2;

/** The margin around the drawing of an aircraft's side, in metres. */
const rim = 0.5;

/** Returns the drawing of an aircraft's left side, with holes where there is glass. */
const sideView = ({ length, height: top, paint, glass }: Aircraft): string => {
  const [across, down] = [length + rim * 2, top + rim * 2];
  // The matrix turns y around, because heights grow upwards but SVG coordinates downwards: the
  // ground is drawn at `down - rim` and the highest point at `rim`. Black parts of the mask cut
  // the panes out of the paint, and `drawAircraft` recognises glass by that transparency.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${across}" height="${down}" viewBox="0 0 ${across} ${down}">
    <mask id="panes"><rect width="100%" height="100%" fill="#fff"/><g transform="matrix(1 0 0 -1 ${rim} ${down - rim})" fill="#000">${glass}</g></mask>
    <g mask="url(#panes)"><g transform="matrix(1 0 0 -1 ${rim} ${down - rim})">${paint}</g></g></svg>`;
};

const toLight = Float32Array.from({ length: 256 }, (_, value) => (value / 255) ** 2.2);
const lightOf = (colour: string): Vector =>
  [1, 3, 5].map((at) => toLight[Number.parseInt(colour.slice(at, at + 2), 16)] as number) as unknown as Vector;
const glassTint: Vector = [0.012, 0.018, 0.032];

/** The direction to the viewer, who is a little ahead of the wing and above it. */
const toward = toUnitLength([-0.2, 0.13, 1]);
/**
 * Points from nose to tail, so the nose is on the left of the picture. Swapping the two factors
 * would mirror the aircraft.
 */
const right = toUnitLength(crossProduct([0, 1, 0], toward));
const up = crossProduct(toward, right);
const dot = (x: number, y: number, z: number, axis: Vector): number => x * axis[0] + y * axis[1] + z * axis[2];

/** Returns where each corner of the mesh is in the picture. The aircraft is scaled to fill the picture, except for a margin. */
const project = ({ corners }: Mesh, { length, pitch = 0 }: Aircraft, share: number): Float32Array => {
  const [width, height] = size;
  // Measured from the nose at ground level. As it grows with the length, short and long aircraft
  // get the same perspective. For a length of 37.57 m it is 150 m, and a wing tip 17 m on the near
  // side is drawn about a quarter larger than the far one.
  const distance = length * 4;
  const [level, steep] = [Math.cos((pitch * Math.PI) / 180), Math.sin((pitch * Math.PI) / 180)];
  const points = new Float32Array(corners.length / 2);
  const edges = [Infinity, Infinity, -Infinity, -Infinity] as [number, number, number, number];
  for (let at = 0, to = 0; at < corners.length; at += 6, to += 3) {
    const [behind, above] = [corners[at] as number, corners[at + 1] as number];
    // Tilts the aircraft about the nose at ground level: with a pitch of 10 degrees, a point 8 m
    // behind it sinks by 1.4 m. The mesh itself stays level, so that its x and y still match the
    // side drawing.
    const position = [behind * level + above * steep, above * level - behind * steep, corners[at + 2] as number] as const;
    const near = 1 / (distance - dot(...position, toward));
    const x = dot(...position, right) * near;
    const y = -dot(...position, up) * near;
    points.set([x, y, near], to);
    edges[0] = Math.min(edges[0], x);
    edges[1] = Math.min(edges[1], y);
    edges[2] = Math.max(edges[2], x);
    edges[3] = Math.max(edges[3], y);
  }
  // The smaller ratio is used for both axes, which keeps the proportions and makes the tighter
  // direction fill the picture.
  const scale =
    fine * share * Math.min((width - margin * 2) / (edges[2] - edges[0]), (height - margin * 2) / (edges[3] - edges[1]));
  const [x, y] = [(edges[0] + edges[2]) / 2, (edges[1] + edges[3]) / 2];
  for (let at = 0; at < points.length; at += 3) {
    points[at] = ((points[at] as number) - x) * scale + (width * share * fine) / 2;
    points[at + 1] = ((points[at + 1] as number) - y) * scale + (height * share * fine) / 2;
  }
  return points;
};

/** Draws the aircraft at full size, or at a share of the full width and height. */
export const drawAircraft = (aircraft: Aircraft, share = 1): Pixels => {
  const [width, height] = [Math.round(size[0] * share), Math.round(size[1] * share)];
  const mesh = new Mesh();
  aircraft.build(mesh);
  const corners = Float32Array.from(mesh.corners);
  const points = project(mesh, aircraft, share);
  const { triangles } = rasterizeTriangles(points, width * fine, height * fine);
  const paint = rasterize(sideView(aircraft), Math.round(2400 * share));
  const perMetre = paint.width / (aircraft.length + rim * 2);
  const top = aircraft.height + rim;
  const finishes = mesh.finishes.map(({ colour, gloss = 0.3, metal = 0 }) => ({
    painted: colour === 'livery',
    tint: colour === 'livery' ? ([1, 1, 1] as const) : lightOf(colour),
    gloss,
    metal,
  }));
  const meter = createSurfaceLightMeter(mesh, Math.round(96 + 288 * share));
  // These small arrays are overwritten for each of up to 2560 × 1440 samples, which spares an
  // allocation per sample.
  const light = new Float32Array(3);
  const mirrored = new Float32Array(3);
  const tint = new Float32Array(3);
  const spot = new Float32Array(6);
  const sums = new Float32Array(width * height * 4);
  const [towardX, towardY, towardZ] = toward;

  for (let sample = 0; sample < triangles.length; sample++) {
    const triangle = triangles[sample] as number;
    if (triangle < 0) continue;
    const column = sample % (width * fine);
    const row = (sample - column) / (width * fine);
    const finish = finishes[mesh.finishOf[triangle] as number];
    if (!finish) continue;
    interpolate(points, corners, triangle, column + 0.5, row + 0.5, spot);
    const [x = 0, y = 0, z = 0] = spot;
    const length = Math.hypot(spot[3] as number, spot[4] as number, spot[5] as number) || 1;
    let nx = (spot[3] as number) / length;
    let ny = (spot[4] as number) / length;
    let nz = (spot[5] as number) / length;
    let facing = nx * towardX + ny * towardY + nz * towardZ;
    // Surfaces that face away are turned around, so thin parts are lit from either side.
    if (facing < 0) {
      nx = -nx;
      ny = -ny;
      nz = -nz;
      facing = -facing;
    }

    let glass = 0;
    tint.set(finish.tint);
    if (finish.painted) {
      const across = Math.min(paint.width - 1, Math.max(0, Math.floor((x + rim) * perMetre)));
      const down = Math.min(paint.height - 1, Math.max(0, Math.floor((top - y) * perMetre)));
      const at = (down * paint.width + across) * 4;
      // Wherever the side drawing is transparent, the surface counts as glass. A paint scheme must
      // therefore cover the whole outline, or bare places turn into windows.
      glass = 1 - (paint.rgba[at + 3] as number) / 255;
      for (let channel = 0; channel < 3; channel++)
        tint[channel] =
          (toLight[paint.rgba[at + channel] as number] as number) * (1 - glass) + (glassTint[channel] as number) * glass;
    }

    meter(x, y, z, nx, ny, nz, light);
    const open = Math.min(1, (light[1] as number) * 1.3);
    const rx = 2 * facing * nx - towardX;
    const ry = 2 * facing * ny - towardY;
    const rz = 2 * facing * nz - towardZ;
    computeLightFromDirection(rx, ry, rz, mirrored);
    // Glass raises the gloss towards 1: a finish of 0.3 under half-transparent paint gets 0.65.
    const gloss = finish.gloss + (1 - finish.gloss) * glass;
    // Surfaces seen at a shallow angle reflect more. For paint the factor grows from 0.05 seen
    // head-on to 0.75 edge-on, and `open` weakens it where little light arrives.
    const shine = (0.05 + 0.1 * glass + 0.7 * (1 - facing) ** 5) * gloss * open;
    const spark = Math.max(0, rx * sunDirection[0] + ry * sunDirection[1] + rz * sunDirection[2]) ** 90 * gloss * 1.6 * open;
    const { metal } = finish;
    const to = (Math.floor(row / fine) * width + Math.floor(column / fine)) * 4;
    for (let channel = 0; channel < 3; channel++) {
      const own = tint[channel] as number;
      const diffuse = own * (light[channel] as number) * (1 - metal * 0.8);
      const reflected = (mirrored[channel] as number) * (shine + metal * own * open);
      sums[to + channel] = (sums[to + channel] as number) + diffuse + reflected + spark * (channel === 2 ? 0.7 : 1);
    }
    sums[to + 3] = (sums[to + 3] as number) + 1;
  }
  return { width, height, rgba: lightToPixels(sums) };
};

/** Interpolates the position and the direction of the surface between the triangle's corners, and writes them to `out`. */
const interpolate = (
  points: Float32Array,
  corners: Float32Array,
  triangle: number,
  x: number,
  y: number,
  out: Float32Array,
): void => {
  // Triangles share no corners: each has 3 × 3 numbers in `points` and 3 × 6 in `corners`.
  const at = triangle * 9;
  const ax = points[at] as number;
  const ay = points[at + 1] as number;
  const bx = (points[at + 3] as number) - ax;
  const by = (points[at + 4] as number) - ay;
  const cx = (points[at + 6] as number) - ax;
  const cy = (points[at + 7] as number) - ay;
  const area = bx * cy - by * cx;
  let b = ((x - ax) * cy - (y - ay) * cx) / area;
  let c = ((y - ay) * bx - (x - ax) * by) / area;
  // Because of the perspective, the values at corners that are farther away get less weight.
  let a = (1 - b - c) * (points[at + 2] as number);
  b *= points[at + 5] as number;
  c *= points[at + 8] as number;
  const whole = a + b + c;
  a /= whole;
  b /= whole;
  c /= whole;
  const first = triangle * 18;
  for (let axis = 0; axis < 6; axis++)
    out[axis] =
      (corners[first + axis] as number) * a +
      (corners[first + 6 + axis] as number) * b +
      (corners[first + 12 + axis] as number) * c;
};

const lightToPixels = (sums: Float32Array): Uint8Array => {
  const rgba = new Uint8Array(sums.length);
  for (let at = 0; at < sums.length; at += 4) {
    const count = sums[at + 3] as number;
    // A pixel without samples stays transparent, and a division by zero is avoided.
    if (count === 0) continue;
    for (let channel = 0; channel < 3; channel++) {
      // Dividing by the covered samples alone keeps the outline from darkening. Coverage goes into
      // the opacity instead: one sample of four gives 64.
      const value = (sums[at + channel] as number) / count;
      // Very bright places are darkened, so that their details stay visible.
      const held = value / (1 + Math.max(0, value - 0.55) * 0.6);
      // The reverse of `toLight`. A value of 1 is first held to 0.79 and then becomes 229.
      rgba[at + channel] = Math.min(255, Math.round(held ** (1 / 2.2) * 255));
    }
    rgba[at + 3] = Math.round((count / (fine * fine)) * 255);
  }
  return rgba;
};
