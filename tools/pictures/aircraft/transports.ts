/** Military transports, and aircraft that lift themselves on many small rotors. */
import { type Aircraft, drawOutline, drawRoundedPolygon, drawRoundedRectangle } from './aircraftShapeAndPaint.ts';
import { darkGrey, livery, steel, white } from './finishes.ts';
import { fanEngine, leg, propeller } from './machinery.ts';
import type { Mesh, SurfaceFinish, Vector } from './mesh.ts';
import { colouredBelly, plain, twoTone, wave } from './paintwork.ts';
import { body, rod, wing, wings } from './parts.ts';

/**
 * Holds the measures and build steps of five aircraft and lists them by identifier in one table.
 * Each entry pairs a `build` function, which adds bodies, wings, rotors and landing gear to the
 * mesh it is given, with paint and glass drawings that are made as soon as the module loads. Mesh
 * and drawings use the same x and y, with x running back from the nose and y upwards, so a part
 * moved in `build` may need its door, window or fin line moved too. The three aircraft with small
 * rotors share `lifter`; the two large transports do not use it.
 */
const pale: SurfaceFinish = { colour: '#9aa2ae', gloss: 0.25 };

// biome-ignore format: each line holds measures that belong together
const atlas: Aircraft = {
  length: 45.1,
  height: 14.7,
  build: (mesh) => {
    body(mesh, livery, [[0, 2.9, 3, 0.05], [1.8, 1.7, 4.3, 1.6], [3.4, 1.2, 5.3, 2.4], [5.2, 1, 6.2, 2.75], [7.5, 0.95, 6.6, 2.82], [27, 0.95, 6.6, 2.82], [32, 2.1, 6.6, 2.5], [38, 4.2, 6.5, 1.6], [43.6, 5.6, 6.3, 0.4]]);
    // This bulge drops to 0.6, below the belly at 0.95, and is wider than the body (3.5 against
    // 2.82). Its full-size part runs from x 18 to 26, which covers the main wheels at 20.2 to
    // 23.6.
    body(mesh, livery, [[15.5, 1.2, 1.8, 0.3], [18, 0.6, 2.9, 3.5, 2.6], [26, 0.6, 2.9, 3.5, 2.6], [29, 1.2, 2, 0.4]], { blunt: false, rings: 40 });
    body(mesh, livery, [[14.5, 6, 6.3, 0.4], [17, 5.8, 7.3, 2, 2.6], [22, 5.8, 7.3, 2, 2.6], [26, 6.2, 6.6, 0.4]], { blunt: false, rings: 40 });
    wings(mesh, pale, [[16.2, 7, 0, 6.4, 0.15], [17.5, 6.85, 7, 5.2, 0.14], [20.8, 6.2, 20.6, 2.4, 0.12]]);
    wing(mesh, livery, [[33.5, 6.2, 0, 9, 0.05], [35.4, 6.7, 0, 7, 0.1], [40.2, 14.5, 0, 4, 0.1]]);
    wings(mesh, pale, [[39.8, 14.5, 0, 4, 0.1], [42.4, 14.6, 9, 1.8, 0.1]]);
    // Each engine position is written once for positive z and mirrored by `side`, which gives four
    // propellers. The radius of 2.66 fits the spacing: the inner disc ends at z 8.86 and the outer
    // one starts at 9.54.
    for (const side of [1, -1])
      for (const [x, y, z] of [[13.6, 5.9, 6.2], [14.7, 5.5, 12.2]] as const) {
        propeller(mesh, [x, y, z * side], 2.66, { blades: 8, turn: 12, spinner: 0.52, breadth: 0.16 });
        // Every section is an offset from the propeller centre, so the engine housing follows when
        // a position changes. For the inner engine it runs from x 13.65 to 20.6 and ends at the
        // height of the wing.
        body(mesh, pale, [[x + 0.05, y - 0.06, y + 0.06, 0.1], [x + 0.9, y - 0.72, y + 0.6, 0.62], [x + 3, y - 0.8, y + 0.85, 0.7], [x + 5.6, y + 0.1, y + 1, 0.4], [x + 7, y + 0.7, y + 1, 0.08]], { z: z * side, rings: 40 });
      }
    leg(mesh, 5.2, 0, 0.52, [5.3, 1.2, 0], { wheels: 2 });
    for (const x of [20.2, 21.9, 23.6]) leg(mesh, x, 2.6, 0.58, [x, 1.3, 2.5], { wheels: 2 });
  },
  paint: plain('#8d95a2', '#7f8794')({ length: 45.1, belly: 0.95, roof: 6.6, fin: 14.7 }) + drawOutline(`${drawRoundedRectangle(6.6, 1.9, 0.95, 2, 0.15) + drawRoundedRectangle(28, 2.8, 1, 2, 0.15)}<path d="M38.6,6.8 L42.6,14.6"/>`, 0.05, '#5f6672'),
  glass: drawRoundedPolygon(0.1, [3.1, 4.3], [4.2, 5.3], [4.4, 4.5], [3.6, 4.05]) + drawRoundedPolygon(0.1, [4.34, 5.36], [5.5, 5.74], [5.7, 4.8], [4.56, 4.55]) + drawRoundedPolygon(0.1, [3.5, 3.7], [4.4, 4.05], [4.4, 3.6], [3.8, 3.4]),
};

// biome-ignore format: each line holds measures that belong together
const globemaster: Aircraft = {
  length: 53,
  height: 16.8,
  build: (mesh) => {
    body(mesh, livery, [[0, 3.3, 3.4, 0.05], [2, 1.9, 5.1, 1.9], [4, 1.3, 6.4, 2.9], [6.2, 1.1, 7.5, 3.35], [9, 1.05, 7.85, 3.43], [30, 1.05, 7.85, 3.43], [36, 2.5, 7.85, 3.1], [44, 5, 7.7, 2], [51.4, 6.8, 7.5, 0.5]]);
    body(mesh, livery, [[17, 1.2, 2, 0.3], [20, 0.7, 3.5, 4.2, 2.8], [30, 0.7, 3.5, 4.2, 2.8], [34, 1.4, 2.4, 0.4]], { blunt: false, rings: 40 });
    wings(mesh, pale, [[17.8, 8, 0, 9.6, 0.14], [20.6, 7.7, 7, 7.4, 0.13], [28.4, 6.4, 24.4, 3.4, 0.11], [30.6, 8.6, 25.3, 1.9, 0.08]]);
    wing(mesh, livery, [[38, 7.4, 0, 11.4, 0.05], [41, 8, 0, 8.4, 0.1], [45.2, 16.6, 0, 6.2, 0.1]]);
    wings(mesh, pale, [[44.8, 16.6, 0, 6, 0.1], [50, 16.2, 9.9, 2.6, 0.1]]);
    for (const side of [1, -1])
      for (const [x, y, z] of [[16.6, 5.4, 7.9], [20.4, 4.9, 14.4]] as const) {
        fanEngine(mesh, [x, y, z * side], 6, 1.22, { finish: pale, long: true });
        // Both rows keep the same z, which makes an upright plate instead of a wing. It starts 0.9
        // above the engine centre and climbs to y + 2, which is 7.4 for the inner engine, to join
        // the engine to the wing.
        wing(mesh, pale, [[x + 1.4, y + 0.9, z * side, 4.6, 0.07], [x + 3.6, y + 2, z * side, 4.4, 0.07]]);
      }
    leg(mesh, 6.3, 0, 0.52, [6.4, 1.3, 0], { wheels: 2 });
    for (const x of [24, 27.2]) leg(mesh, x, 3.4, 0.62, [x, 1.6, 3.3], { wheels: 2 });
  },
  paint: plain('#7e8694', '#727a88')({ length: 53, belly: 1.05, roof: 7.85, fin: 16.8 }) + drawOutline(`${drawRoundedRectangle(7.4, 2, 1, 2, 0.15) + drawRoundedRectangle(31, 3, 1.1, 2, 0.15)}<path d="M47,8 L49.8,16.6"/>`, 0.055, '#565d69'),
  glass: drawRoundedPolygon(0.1, [3.4, 5.2], [4.5, 6.3], [4.7, 5.5], [3.9, 5]) + drawRoundedPolygon(0.1, [4.66, 6.36], [5.8, 6.8], [6, 5.8], [4.88, 5.5]),
};

/** Adds one of the horizontal rotors that lift the aircraft, and its motor. */
const lifter = (mesh: Mesh, [x, y, z]: Vector, radius: number, blades: number, turn: number): void => {
  for (let blade = 0; blade < blades; blade++) {
    // The blades are spread evenly, starting from `turn`, which is in degrees. Five blades with a
    // turn of 10 stand at 10, 82, 154, 226 and 298 degrees.
    const angle = ((turn + (360 / blades) * blade) * Math.PI) / 180;
    const [along, side] = [Math.cos(angle), Math.sin(angle)];
    rod(mesh, darkGrey, [x, y, z], [x + along * radius, y + radius * 0.015, z + side * radius], radius * 0.06, radius * 0.03);
  }
  // The motor reaches further down than up, 0.16 against 0.06 of the radius, so that it sinks into
  // what carries the rotor. On the `joby` pods its lower end lies about 0.16 below the listed y,
  // under the top of the pod.
  rod(mesh, steel, [x, y - radius * 0.16, z], [x, y + radius * 0.06, z], radius * 0.11, radius * 0.08);
};

// biome-ignore format: each line holds measures that belong together
const joby: Aircraft = {
  length: 7.3,
  height: 2.9,
  build: (mesh) => {
    body(mesh, livery, [[0, 1, 1.04, 0.03], [0.7, 0.66, 1.5, 0.52], [1.4, 0.56, 1.84, 0.68], [2.2, 0.54, 2.06, 0.74], [3.1, 0.6, 2.1, 0.7], [4.1, 0.86, 1.96, 0.5], [5.4, 1.24, 1.74, 0.24], [7, 1.46, 1.62, 0.06]]);
    wings(mesh, white, [[2.5, 2.05, 0, 1.3, 0.15], [2.7, 2.12, 2.6, 1.1, 0.13], [3, 2.2, 5.7, 0.7, 0.11]]);
    wings(mesh, livery, [[5.9, 1.6, 0.05, 1, 0.1], [6.5, 2.75, 1.75, 0.7, 0.09]]);
    for (const side of [1, -1]) {
      // Three positions, mirrored, give six rotors. The first two sit along the wing and the third
      // at the tip of the sloping tail, at z 1.75 like the tail itself, so these numbers must
      // follow the surfaces above. The blade angle is not mirrored, so the two sides are not exact
      // mirror images.
      for (const [x, y, z, turn] of [[2.05, 2.5, 2.15, 10], [2.35, 2.56, 5.65, 40], [6.2, 3.05, 1.75, 25]] as const) {
        body(mesh, white, [[x - 0.28, y - 0.3, y - 0.28, 0.02], [x - 0.1, y - 0.42, y - 0.05, 0.16], [x + 0.5, y - 0.42, y - 0.12, 0.14], [x + 1, y - 0.34, y - 0.28, 0.03]], { z: z * side, rings: 20 });
        lifter(mesh, [x, y + 0.06, z * side], 1.36, 5, turn);
      }
    }
    leg(mesh, 1.3, 0, 0.16, [1.35, 0.7, 0], {});
    leg(mesh, 3.5, 0.85, 0.18, [3.4, 0.82, 0.5], {});
  },
  paint: wave('#3d5a86', '#8fc9b9')({ length: 7.3, belly: 0.54, roof: 2.1, fin: 2.9 }) + drawOutline(drawRoundedPolygon(0.14, [1.95, 0.74], [2.85, 0.74], [2.85, 1.94], [1.95, 1.94]), 0.016),
  glass: drawRoundedPolygon(0.2, [0.72, 1.3], [1.4, 1.76], [1.86, 1.92], [1.86, 1.16], [1.1, 1.1]) + drawRoundedPolygon(0.12, [2.04, 1.16], [2.04, 1.9], [2.76, 1.94], [2.76, 1.16]) + drawRoundedPolygon(0.16, [2.96, 1.2], [2.96, 1.94], [3.5, 1.86], [3.86, 1.4]),
};

// biome-ignore format: each line holds measures that belong together
const ehang: Aircraft = {
  length: 5.61,
  height: 1.93,
  build: (mesh) => {
    body(mesh, livery, [[1.72, 0.9, 0.96, 0.02], [2.85, 0.48, 1.92, 0.8], [3.3, 0.52, 1.86, 0.76], [3.75, 0.66, 1.5, 0.55], [4.05, 0.86, 1.16, 0.12]]);
    for (let arm = 0; arm < 8; arm++) {
      const angle = ((arm * 45 + 22.5) * Math.PI) / 180;
      const [x, z] = [2.85 + Math.cos(angle) * 2, Math.sin(angle) * 2];
      rod(mesh, white, [2.85 + Math.cos(angle) * 0.45, 0.5, Math.sin(angle) * 0.45], [x, 0.52, z], 0.085, 0.05);
      lifter(mesh, [x, 0.7, z], 0.78, 2, arm * 47);
      // The arm ends at height 0.52, with one rotor 0.18 above it and this one 0.18 below. The two
      // turn formulas differ so that the blades of a pair never line up; on arm 1 they give 47 and
      // 101 degrees.
      lifter(mesh, [x, 0.34, z], 0.78, 2, arm * 31 + 70);
    }
    for (const side of [1, -1]) {
      rod(mesh, steel, [2.3, 0.06, 0.72 * side], [3.6, 0.06, 0.72 * side], 0.035);
      for (const x of [2.5, 3.35]) rod(mesh, steel, [x, 0.06, 0.72 * side], [x, 0.6, 0.5 * side], 0.03);
    }
  },
  paint: colouredBelly('#e8785a', '#f0c060')({ length: 5.61, belly: 0.5, roof: 1.92, fin: 3 }),
  glass: drawRoundedPolygon(0.16, [1.98, 1.1], [2.3, 1.6], [2.72, 1.84], [2.72, 1.04], [2.2, 0.98]) + drawRoundedPolygon(0.14, [2.82, 1.04], [2.82, 1.85], [3.3, 1.78], [3.52, 1.4], [3.5, 1.04]),
};

// biome-ignore format: each line holds measures that belong together
const voloCity: Aircraft = {
  length: 11.3,
  height: 2.5,
  build: (mesh) => {
    body(mesh, livery, [[3.5, 0.94, 1, 0.04], [4, 0.54, 1.46, 0.52], [4.6, 0.42, 1.78, 0.72], [5.4, 0.42, 1.92, 0.76], [6.2, 0.54, 1.86, 0.62], [7, 0.86, 1.72, 0.34], [7.9, 1.2, 1.6, 0.08]]);
    const ring = (radius: number, thick: number) => {
      for (let step = 0; step < 36; step++) {
        // Step 35 ends at a full turn, where step 0 began, so the ring closes. The cast is needed
        // because `map` on an array literal is typed as returning a list of any length, not a
        // pair.
        const [from, to] = [step, step + 1].map((at) => (at / 36) * Math.PI * 2) as [number, number];
        // Straight rods of 10 degrees each stand in for the circle. At radius 4.5 the middle of a
        // rod lies only about 0.017 inside the true circle.
        rod(mesh, white, [5.65 + Math.cos(from) * radius, 2.16, Math.sin(from) * radius], [5.65 + Math.cos(to) * radius, 2.16, Math.sin(to) * radius], thick);
      }
    };
    ring(4.5, 0.07);
    ring(2.4, 0.05);
    for (let beam = 0; beam < 6; beam++) {
      const angle = ((beam * 60 + 30) * Math.PI) / 180;
      rod(mesh, white, [5.65, 2.1, 0], [5.65 + Math.cos(angle) * 4.5, 2.16, Math.sin(angle) * 4.5], 0.08, 0.06);
      const at = (degrees: number, distance: number): Vector => {
        const around = angle + (degrees * Math.PI) / 180;
        return [5.65 + Math.cos(around) * distance, 2.36, Math.sin(around) * distance];
      };
      lifter(mesh, at(0, 4.5), 1.12, 2, beam * 40);
      // This rotor stands midway between two beams, over the outer ring alone. The beams point to
      // 30, 90, 150 degrees and so on, so the outer ring carries a rotor every 30 degrees, 12 in
      // all, and the inner ring adds 6.
      lifter(mesh, at(30, 4.5), 1.12, 2, beam * 25 + 60);
      lifter(mesh, at(0, 2.4), 1.12, 2, beam * 55 + 20);
    }
    wing(mesh, livery, [[5.1, 1.8, 0, 1.3, 0.3], [5.2, 2.14, 0, 1, 0.3]]);
    wings(mesh, livery, [[7.2, 1.4, 0.05, 0.7, 0.1], [7.5, 1.9, 0.8, 0.5, 0.1]]);
    for (const side of [1, -1]) {
      rod(mesh, steel, [4.3, 0.07, 0.8 * side], [6.7, 0.07, 0.8 * side], 0.045);
      for (const x of [4.8, 6.2]) rod(mesh, steel, [x, 0.07, 0.8 * side], [x, 0.62, 0.5 * side], 0.04);
    }
  },
  paint: twoTone('#f3f3f6', '#2f7f86', '#f4a950')({ length: 11.3, belly: 0.42, roof: 1.92, fin: 2.5 }) + drawOutline(drawRoundedPolygon(0.14, [4.95, 0.56], [5.85, 0.56], [5.85, 1.78], [4.95, 1.78]), 0.018),
  glass: drawRoundedPolygon(0.2, [3.94, 1.16], [4.36, 1.56], [4.86, 1.8], [4.86, 0.9], [4.2, 0.82]) + drawRoundedPolygon(0.14, [5.04, 0.96], [5.04, 1.74], [5.76, 1.78], [5.76, 0.96]) + drawRoundedPolygon(0.14, [5.96, 1.02], [5.96, 1.76], [6.4, 1.7], [6.7, 1.24]),
};
/**
 * An identifier that is not listed gives undefined at run time, although the declared value type
 * is `Aircraft`. No mesh exists yet at this point; that work waits until a caller runs `build`.
 */
export const transports: Readonly<Record<string, Aircraft>> = {
  ML001: atlas,
  ML002: globemaster,
  DL001: joby,
  DL002: ehang,
  DL003: voloCity,
};
