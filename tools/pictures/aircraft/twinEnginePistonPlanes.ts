/** Aircraft with two piston engines. */
import { type Aircraft, drawOutline, drawRoundedPolygon, drawRoundedRectangle, drawWindowRow } from './aircraftShapeAndPaint.ts';
import { darkGrey, steel } from './finishes.ts';
import { colouredBelly, ribbon, twoTone, wave } from './paintwork.ts';
import { lathedPart, roundOffTip } from './parts.ts';
import { propPlane } from './propPlane.ts';

/**
 * The shared accent of two paint schemes: `da62` passes it to `wave` and `titan` to `twoTone`. A
 * change here recolours both planes, while `dc3` and `baron` spell out their own accents.
 */
const amber = '#f4a950';

// biome-ignore format: each line holds measures that belong together
const da62 = propPlane({
  length: 9.19, height: 2.82, belly: 0.66, roof: 2.02,
  body: [[0, 1.12, 1.16, 0.02], [0.7, 0.84, 1.44, 0.38], [1.5, 0.7, 1.56, 0.56], [2.1, 0.67, 1.66, 0.63], [2.8, 0.66, 1.96, 0.66], [3.4, 0.66, 2.04, 0.66], [4.6, 0.72, 1.96, 0.6], [5.6, 0.96, 1.66, 0.36], [7.2, 1.16, 1.5, 0.15], [8.8, 1.26, 1.44, 0.05]],
  wing: [[2.75, 0.8, 0.2, 1.5, 0.15], [3, 1.08, 3.6, 1.12, 0.13], [3.3, 1.32, 7, 0.74, 0.11], [3.75, 1.66, 7.24, 0.34, 0.08]],
  tailplane: [[8.2, 2.82, 0, 0.86, 0.1], [8.32, 2.82, 1.75, 0.56, 0.1]],
  fin: [[6.9, 1.42, 0, 1.85, 0.05], [7.35, 1.56, 0, 1.4, 0.1], [8.05, 2.8, 0, 0.92, 0.1]],
  propeller: { at: [1.55, 1.18, 1.7], radius: 0.95, blades: 3, turn: 20, spinner: 0.18 },
  nacelle: [[1.6, 1.16, 1.2, 0.05], [1.95, 0.9, 1.42, 0.3], [2.7, 0.78, 1.46, 0.34], [3.7, 0.86, 1.36, 0.3], [4.8, 1.08, 1.2, 0.06]],
  wheels: [{ x: 1.2, z: 0, radius: 0.2, to: [1.25, 0.8, 0] }, { x: 3.65, z: 1.7, radius: 0.25, to: [3.6, 0.9, 1.66] }],
  scheme: wave('#4a66a4', amber),
  glass: drawRoundedPolygon(0.12, [2.04, 1.6], [2.6, 1.86], [2.98, 1.94], [2.98, 1.46], [2.3, 1.44]) + drawRoundedPolygon(0.1, [3.12, 1.46], [3.12, 1.95], [3.8, 1.96], [3.84, 1.46]) + drawRoundedPolygon(0.12, [3.98, 1.46], [3.96, 1.95], [4.5, 1.88], [4.96, 1.56]),
});

// biome-ignore format: each line holds measures that belong together
const dc3 = propPlane({
  length: 19.7, height: 6.6, pitch: 11, belly: 2.3, roof: 4.85,
  body: [[0, 3.3, 3.36, 0.02], [0.7, 2.72, 3.86, 0.66], [1.6, 2.44, 4.14, 1], [2.3, 2.34, 4.68, 1.14], [3.2, 2.3, 4.85, 1.22], [10.5, 2.3, 4.85, 1.24], [13.5, 2.64, 4.8, 1.04], [16.5, 3.24, 4.5, 0.6], [19, 3.86, 4.24, 0.16], [19.4, 3.96, 4.14, 0.04]],
  wing: roundOffTip([[5.2, 2.48, 0.4, 4.4, 0.15], [5.3, 2.52, 3.6, 4.3, 0.15], [7.5, 3.5, 10, 2.6, 0.13], [8.6, 4, 13.4, 1.65, 0.11]], [4.15, 14.5]),
  wingFinish: { colour: '#c2c6cf', gloss: 0.5, metal: 0.25 },
  tailplane: roundOffTip([[16, 4.1, 0.3, 2.6, 0.1], [16.9, 4.1, 3, 1.8, 0.1]], [4.1, 4.1]),
  fin: roundOffTip([[13.4, 4.6, 0, 5, 0.04], [15.4, 4.86, 0, 3.8, 0.08], [16.3, 6, 0, 2.95, 0.09]], [7.5, 0]),
  propeller: { at: [3.4, 2.72, 2.85], radius: 1.75, blades: 3, turn: 34, spinner: 0.2, breadth: 0.13 },
  nacelle: [[3.62, 2.12, 3.3, 0.58], [3.75, 2.02, 3.4, 0.68], [4.7, 1.98, 3.44, 0.72], [4.82, 2.08, 3.34, 0.62], [6.5, 2.05, 3.2, 0.56], [8.6, 2.4, 3, 0.36], [10, 2.7, 2.84, 0.06]],
  nacelleFinish: { colour: '#c9ccd4', gloss: 0.5, metal: 0.35 },
  wheels: [{ x: 5.4, z: 2.85, radius: 0.55, to: [5.8, 2.3, 2.85], lift: 0.26 }, { x: 18.2, z: 0, radius: 0.24, to: [18, 3.8, 0], lift: 3.02 }],
  // Adds the engine fronts, which the measures above don't cover. The outer loop takes the right
  // and the left engine as 1 and -1, and the inner loop goes round the cylinders. The engine's
  // middle is written out again here: 2.72 high and 2.85 from the plane's centre line, the same as
  // in `propeller.at`. Whoever moves the propeller or the nacelle must therefore move these
  // numbers too, or the cylinders stay behind at the old place.
  more: (mesh) => {
    for (const side of [1, -1])
      for (let cylinder = 0; cylinder < 9; cylinder++) {
        // Splits a full turn into nine equal steps of 40 degrees. Cylinder 0 is at the top,
        // because the cosine goes into the height below. Cylinder 8 is at 320 degrees, so the ring
        // closes without a second cylinder at the top. The 9 must stay equal to the loop's limit,
        // or the cylinders would leave a gap or overlap.
        const angle = (cylinder / 9) * Math.PI * 2;
        // The dark ground behind the cylinders. It sits on the engine's axis and doesn't depend on
        // `angle`. Its radius of 0.55 is just under the 0.58 with which the nacelle begins at the
        // same 3.62, so it fills the opening without sticking out. It also reaches past the
        // cylinders, whose outer edge is 0.36 + 0.095 = 0.455 from the axis.
        lathedPart(mesh, darkGrey, [3.62, 2.72, 2.85 * side], [[0.02, 0.55], [0.06, 0.001]]);
        // `side` multiplies the whole sum, not just 2.85, so the left ring is a true mirror image
        // of the right one. For cylinder 1, at 40 degrees, the height is 2.72 + 0.766 * 0.36 =
        // 2.996, and the distance from the centre line is 2.85 + 0.643 * 0.36 = 3.081, once as
        // 3.081 and once as -3.081. The cylinders start at 3.6, a little ahead of the dark ground
        // at 3.62, so they stand out against it.
        lathedPart(mesh, steel, [3.6, 2.72 + Math.cos(angle) * 0.36, (2.85 + Math.sin(angle) * 0.36) * side], [[0, 0.001], [0.01, 0.09], [0.06, 0.095]]);
      }
  },
  scheme: ribbon('#34508c', '#e8785a', '#eef0f3', '#c4c8d0'),
  lines: drawOutline(drawRoundedRectangle(13.1, 2.9, 1.2, 1.6, 0.14), 0.04),
  glass: drawRoundedPolygon(0.08, [1.72, 4.2], [2.28, 4.6], [2.4, 4.12]) + drawRoundedPolygon(0.08, [2.5, 4.12], [2.46, 4.6], [3.1, 4.6], [3.1, 4.12]) + drawWindowRow(4.1, 11.9, 3.62, 1.03, 0.52, 0.42),
});

// biome-ignore format: each line holds measures that belong together
const baron = propPlane({
  length: 9.09, height: 2.97, belly: 0.72, roof: 2.14,
  body: [[0.1, 1.16, 1.2, 0.03], [0.7, 0.9, 1.5, 0.36], [1.6, 0.78, 1.68, 0.52], [2.3, 0.74, 1.76, 0.57], [2.85, 0.72, 2.06, 0.58], [3.3, 0.72, 2.15, 0.58], [5, 0.76, 2.1, 0.54], [6, 0.96, 1.88, 0.38], [7.8, 1.26, 1.6, 0.13], [8.8, 1.42, 1.54, 0.03]],
  wing: [[2.6, 0.84, 0.2, 2.15, 0.16], [2.9, 1.12, 2.8, 1.6, 0.14], [3.15, 1.42, 5.6, 0.95, 0.12]],
  tailplane: [[7.5, 1.54, 0.04, 1.25, 0.1], [7.75, 1.54, 2.1, 0.7, 0.1]],
  fin: [[6.2, 1.68, 0, 2.5, 0.05], [6.95, 1.8, 0, 1.75, 0.09], [7.9, 2.97, 0, 0.9, 0.09]],
  propeller: { at: [1.5, 1.24, 1.7], radius: 0.98, blades: 3, turn: 20, spinner: 0.17 },
  nacelle: [[1.55, 1.22, 1.26, 0.05], [1.85, 0.98, 1.5, 0.34], [2.6, 0.9, 1.54, 0.38], [3.6, 0.94, 1.46, 0.34], [4.9, 1.14, 1.3, 0.06]],
  wheels: [{ x: 1.35, z: 0, radius: 0.22, to: [1.4, 0.86, 0] }, { x: 3.55, z: 1.6, radius: 0.26, to: [3.5, 0.96, 1.5] }],
  scheme: colouredBelly('#2f6f78', '#e8b659'),
  lines: drawOutline(drawRoundedPolygon(0.1, [5.02, 0.94], [5.78, 1.02], [5.74, 1.84], [5.02, 1.94]), 0.018),
  glass: drawRoundedPolygon(0.06, [2.34, 1.78], [2.86, 2.05], [2.92, 1.72]) + drawRoundedPolygon(0.09, [3.04, 1.66], [3.06, 1.98], [3.78, 2.03], [3.78, 1.66]) + drawRoundedPolygon(0.09, [3.94, 1.66], [3.94, 2.03], [4.62, 2.01], [4.64, 1.66]) + drawRoundedPolygon(0.09, [4.78, 1.68], [4.78, 1.98], [5.28, 1.92], [5.56, 1.7]),
});

// biome-ignore format: each line holds measures that belong together
const titan = propPlane({
  length: 12.04, height: 4.04, belly: 0.88, roof: 2.6,
  body: [[0, 1.44, 1.48, 0.03], [0.8, 1.1, 1.86, 0.42], [2, 0.94, 2, 0.62], [2.8, 0.88, 2.1, 0.7], [3.4, 0.88, 2.52, 0.72], [3.9, 0.88, 2.62, 0.72], [7.4, 0.92, 2.6, 0.7], [8.8, 1.2, 2.4, 0.5], [10.8, 1.66, 2.12, 0.2], [11.9, 1.9, 2.04, 0.04]],
  wing: [[3.9, 1, 0.3, 2.2, 0.16], [4.1, 1.3, 3, 1.75, 0.14], [4.5, 1.74, 7, 1.05, 0.12]],
  tailplane: [[10, 2, 0.06, 1.6, 0.1], [10.35, 2.3, 2.6, 0.9, 0.1]],
  fin: [[8.3, 2.26, 0, 3.4, 0.05], [9.3, 2.44, 0, 2.4, 0.09], [10.7, 4.04, 0, 1.15, 0.09]],
  propeller: { at: [2.55, 1.62, 2.1], radius: 1.14, blades: 3, turn: 22, spinner: 0.2 },
  nacelle: [[2.6, 1.6, 1.64, 0.06], [3, 1.3, 1.94, 0.42], [4, 1.2, 2, 0.46], [5.4, 1.24, 1.86, 0.4], [7, 1.5, 1.66, 0.06]],
  wheels: [{ x: 1.5, z: 0, radius: 0.25, to: [1.55, 1.05, 0] }, { x: 5.1, z: 2.1, radius: 0.31, to: [5, 1.2, 2.05] }],
  scheme: twoTone('#f3f3f6', '#6a4a3f', amber),
  lines: drawOutline(drawRoundedRectangle(7.1, 1.08, 0.9, 1.3, 0.12), 0.024),
  glass: drawRoundedPolygon(0.07, [2.84, 2.12], [3.36, 2.48], [3.44, 2.06]) + drawRoundedPolygon(0.08, [3.54, 2.02], [3.52, 2.46], [4.08, 2.48], [4.08, 2.02]) + drawWindowRow(4.4, 7.3, 2, 0.7, 0.44, 0.4),
});

/**
 * The planes are found by these keys, not by the names of the constants, so a plane can be renamed
 * above without any effect elsewhere, but a changed key breaks every lookup that uses it. The type
 * allows any string as a key, so the compiler doesn't report a misspelled one. All four
 * `propPlane` calls run as soon as this module is imported.
 */
export const twinEnginePistonPlanes: Readonly<Record<string, Aircraft>> = { MP001: da62, MP002: dc3, MP003: baron, MP004: titan };
