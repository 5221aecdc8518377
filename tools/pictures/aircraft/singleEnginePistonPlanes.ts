/** Light aircraft with one piston engine. */
import { type Aircraft, drawOutline, drawRoundedPolygon, drawRoundedRectangle } from './aircraftShapeAndPaint.ts';
import { darkGrey, steel } from './finishes.ts';
import { arrow, colouredBelly, ribbon, twoTone, wave } from './paintwork.ts';
import { lathedPart, roundOffTip, wings } from './parts.ts';
import { type PropPlaneParts, propPlane } from './propPlane.ts';

/**
 * The colours have to stand above the aircraft, because the calls of `propPlane` and of the paint
 * schemes run while the module loads, and a `const` can't be read before its line has run. This
 * one is used by `skyhawk` alone.
 */
const navy = '#405a9c';
/**
 * Three aircraft share this colour as the second one of their schemes: `ctls`, `stationair` and
 * `mooney`. A change here repaints all three.
 */
const amber = '#f4a950';
/**
 * Only `stationair` uses this, as the first colour of its ribbon.
 */
const teal = '#2f7f86';
/**
 * Only `skyhawk` uses this. `stationair` and `c170` begin as copies of `skyhawk`, but both replace
 * `scheme`, so neither `navy` nor `coral` reaches them. What `stationair` does keep from the copy
 * is `belly` and `roof`, so a change of those two in `skyhawk` also moves the paint of
 * `stationair`.
 */
const coral = '#e8785a';
/**
 * Its role depends on the scheme: it is the third colour of `stationair` and `bonanza`, but the
 * first of `c170`.
 */
const cream = '#fbf1e0';

// biome-ignore format: each line holds measures that belong together
const skyhawk: PropPlaneParts = {
  length: 8.28, height: 2.72, belly: 0.68, roof: 2.3,
  body: [[0.3, 1.16, 1.2, 0.05, 2.4], [0.62, 0.84, 1.52, 0.44, 2.7], [1.1, 0.74, 1.58, 0.51, 2.9], [1.72, 0.68, 1.66, 0.55, 3], [2.02, 0.67, 1.98, 0.56, 3], [2.35, 0.67, 2.28, 0.56, 3.2], [3.6, 0.69, 2.3, 0.55, 3.2], [4.4, 0.82, 2.06, 0.45, 3], [5.5, 1.02, 1.78, 0.28, 2.8], [7.3, 1.3, 1.62, 0.1], [8.05, 1.4, 1.54, 0.03]],
  wing: [[2.22, 2.27, 0, 1.63, 0.13], [2.22, 2.33, 2.6, 1.63, 0.13], [2.42, 2.42, 5.4, 1.12, 0.12]],
  tailplane: [[6.85, 1.54, 0.05, 1.12, 0.1], [7.05, 1.54, 1.72, 0.72, 0.1]],
  fin: [[5.2, 1.7, 0, 2.6, 0.04], [6.15, 1.86, 0, 1.62, 0.08], [7.18, 2.72, 0, 0.82, 0.09]],
  propeller: { at: [0.3, 1.18, 0], radius: 0.96, blades: 2, turn: 16, spinner: 0.15 },
  struts: [[[2.78, 0.86, 0.52], [2.92, 2.3, 2.75], 0.15]],
  wheels: [
    { x: 0.98, z: 0, radius: 0.19, to: [1.02, 0.85, 0], spat: true },
    { x: 3.02, z: 1.26, radius: 0.22, to: [2.86, 0.78, 0.5], spat: true },
  ],
  scheme: arrow(navy, coral),
  lines: drawOutline(drawRoundedPolygon(0.08, [2.36, 0.8], [3.3, 0.8], [3.24, 2.16], [2.46, 2.16]), 0.02),
  glass: drawRoundedPolygon(0.06, [1.8, 1.7], [2.28, 2.18], [2.33, 1.68]) + drawRoundedPolygon(0.07, [2.44, 1.66], [2.52, 2.12], [3.18, 2.12], [3.21, 1.66]) + drawRoundedPolygon(0.07, [3.34, 1.66], [3.32, 2.12], [3.92, 2.1], [4.1, 1.74]) + drawRoundedPolygon(0.05, [4.2, 1.76], [4.06, 2.08], [4.24, 2.04], [4.5, 1.8]),
};

// biome-ignore format: each line holds measures that belong together
const ctls = propPlane({
  length: 6.6, height: 2.34, belly: 0.5, roof: 2.05,
  body: [[0.2, 0.98, 1.02, 0.04], [0.5, 0.74, 1.3, 0.38], [1.1, 0.58, 1.42, 0.52], [1.6, 0.52, 1.7, 0.6], [2.1, 0.5, 2.0, 0.63], [2.9, 0.54, 2.06, 0.62], [3.6, 0.74, 1.9, 0.46], [4.3, 0.98, 1.6, 0.24], [5.6, 1.16, 1.46, 0.11], [6.5, 1.24, 1.4, 0.04]],
  wing: [[1.9, 2.02, 0, 1.3, 0.14], [1.92, 2.08, 2, 1.25, 0.14], [2.1, 2.2, 4.1, 0.86, 0.12], [2.4, 2.34, 4.26, 0.44, 0.08]],
  tailplane: [[5.75, 1.4, 0.02, 0.76, 0.1], [5.8, 1.4, 1.15, 0.62, 0.1]],
  fin: [[4.7, 1.5, 0, 1.5, 0.05], [5.25, 1.62, 0, 1.05, 0.09], [5.85, 2.34, 0, 0.62, 0.09]],
  propeller: { at: [0.2, 1, 0], radius: 0.84, blades: 3, turn: 24, spinner: 0.14 },
  wheels: [{ x: 0.85, z: 0, radius: 0.17, to: [0.9, 0.66, 0], spat: true }, { x: 2.7, z: 0.86, radius: 0.18, to: [2.55, 0.6, 0.5], spat: true }],
  scheme: wave('#c2483f', amber),
  lines: drawOutline(drawRoundedPolygon(0.14, [1.55, 0.66], [2.6, 0.66], [2.62, 1.9], [2.08, 1.92], [1.52, 1.36]), 0.016),
  glass: drawRoundedPolygon(0.08, [1.28, 1.42], [1.9, 1.92], [1.98, 1.9], [1.5, 1.36]) + drawRoundedPolygon(0.14, [1.6, 1.3], [2.1, 1.84], [2.54, 1.84], [2.54, 1.26]) + drawRoundedPolygon(0.12, [2.7, 1.3], [2.7, 1.82], [3.02, 1.78], [3.3, 1.42]),
});

// biome-ignore format: each line holds measures that belong together
const stationair = propPlane({
  ...skyhawk,
  length: 8.61, height: 2.83,
  body: [[0.28, 1.16, 1.2, 0.05, 2.4], [0.62, 0.84, 1.54, 0.47, 2.8], [1.2, 0.72, 1.62, 0.56, 3], [1.95, 0.68, 1.72, 0.6, 3.2], [2.25, 0.67, 2.02, 0.61, 3.2], [2.6, 0.67, 2.34, 0.61, 3.4], [4.2, 0.69, 2.34, 0.6, 3.4], [5, 0.84, 2.08, 0.48, 3], [6, 1.04, 1.8, 0.3, 2.8], [7.7, 1.34, 1.66, 0.1], [8.4, 1.44, 1.58, 0.03]],
  wing: [[2.46, 2.33, 0, 1.63, 0.13], [2.46, 2.4, 2.6, 1.63, 0.13], [2.66, 2.5, 5.4, 1.12, 0.12]],
  tailplane: [[7.15, 1.58, 0.05, 1.18, 0.1], [7.35, 1.58, 1.95, 0.76, 0.1]],
  fin: [[5.5, 1.74, 0, 2.7, 0.04], [6.45, 1.9, 0, 1.66, 0.08], [7.5, 2.83, 0, 0.86, 0.09]],
  propeller: { at: [0.28, 1.18, 0], radius: 1, blades: 3, turn: 20, spinner: 0.17 },
  struts: [[[3.05, 0.88, 0.56], [3.15, 2.36, 2.8], 0.16]],
  wheels: [{ x: 1.05, z: 0, radius: 0.22, to: [1.1, 0.85, 0] }, { x: 3.35, z: 1.24, radius: 0.24, to: [3.2, 0.78, 0.54] }],
  scheme: ribbon(teal, amber, cream, '#d9c8a8'),
  lines: drawOutline(drawRoundedPolygon(0.08, [2.62, 0.8], [3.56, 0.8], [3.52, 2.2], [2.72, 2.2]), 0.02),
  glass: drawRoundedPolygon(0.06, [2.02, 1.76], [2.52, 2.24], [2.58, 1.74]) + drawRoundedPolygon(0.07, [2.7, 1.72], [2.78, 2.17], [3.46, 2.17], [3.48, 1.72]) + drawRoundedPolygon(0.07, [3.62, 1.72], [3.62, 2.17], [4.26, 2.16], [4.28, 1.72]) + drawRoundedPolygon(0.07, [4.4, 1.72], [4.38, 2.14], [4.62, 2.1], [4.9, 1.78]),
});

// biome-ignore format: each line holds measures that belong together
const mooney = propPlane({
  length: 8.2, height: 2.54, belly: 0.6, roof: 1.94,
  body: [[0.3, 1.16, 1.2, 0.04], [0.62, 0.9, 1.46, 0.38], [1.3, 0.72, 1.54, 0.5], [2.15, 0.62, 1.6, 0.55], [2.7, 0.6, 1.88, 0.56], [3.2, 0.6, 1.95, 0.56], [4.2, 0.68, 1.84, 0.5], [5.4, 0.86, 1.62, 0.32], [7, 1.12, 1.46, 0.12], [7.9, 1.22, 1.4, 0.04]],
  wing: [[2.45, 0.74, 0.2, 1.85, 0.15], [2.78, 1.06, 3, 1.3, 0.13], [3, 1.32, 5.4, 0.86, 0.11]],
  tailplane: [[6.9, 1.42, 0.04, 1, 0.1], [7.05, 1.42, 1.85, 0.62, 0.1]],
  // The front edge of this type's fin is upright, and the rear edge leans forward.
  fin: [[6.2, 1.42, 0, 1.85, 0.05], [6.62, 1.52, 0, 1.42, 0.09], [6.72, 2.54, 0, 0.72, 0.09]],
  propeller: { at: [0.3, 1.18, 0], radius: 0.97, blades: 3, turn: 18, spinner: 0.16 },
  wheels: [{ x: 1.15, z: 0, radius: 0.19, to: [1.2, 0.76, 0] }, { x: 3.15, z: 1.4, radius: 0.2, to: [3.1, 0.82, 1.3] }],
  scheme: colouredBelly('#34508c', amber),
  lines: drawOutline(drawRoundedPolygon(0.12, [2.62, 0.78], [3.5, 0.78], [3.5, 1.84], [2.72, 1.8]), 0.018),
  glass: drawRoundedPolygon(0.05, [2.18, 1.6], [2.66, 1.85], [2.7, 1.56]) + drawRoundedPolygon(0.09, [2.78, 1.5], [2.82, 1.78], [3.44, 1.83], [3.44, 1.5]) + drawRoundedPolygon(0.1, [3.56, 1.5], [3.56, 1.82], [4.1, 1.74], [4.28, 1.52]) + drawRoundedRectangle(4.5, 1.5, 0.34, 0.16, 0.08),
});

// biome-ignore format: each line holds measures that belong together
const c170 = propPlane({
  ...skyhawk,
  length: 7.61, height: 2.55, pitch: 10,
  body: [[0.3, 1.5, 1.54, 0.05, 2.4], [0.6, 1.18, 1.84, 0.42, 2.6], [1.1, 1.06, 1.92, 0.5, 2.8], [1.65, 1, 1.98, 0.53, 2.9], [1.95, 0.99, 2.3, 0.54, 3], [2.25, 0.99, 2.6, 0.54, 3.2], [3.3, 1.02, 2.62, 0.53, 3.2], [4.1, 1.16, 2.46, 0.43, 2.8], [5.1, 1.38, 2.24, 0.29, 2.4], [6.7, 1.7, 2.04, 0.12], [7.5, 1.84, 1.96, 0.03]],
  belly: 1, roof: 2.62,
  wing: roundOffTip([[2.1, 2.58, 0, 1.63, 0.13], [2.1, 2.64, 2.6, 1.63, 0.13], [2.28, 2.73, 5, 1.16, 0.12]], [2.75, 5.48]),
  tailplane: roundOffTip([[6.3, 1.96, 0.05, 1.05, 0.1], [6.4, 1.96, 1.1, 0.9, 0.1]], [1.96, 1.65]),
  fin: roundOffTip([[5.3, 2.1, 0, 1.95, 0.05], [6.02, 2.36, 0, 1.44, 0.08], [6.28, 2.62, 0, 1.24, 0.09]], [3.08, 0]),
  propeller: { at: [0.3, 1.52, 0], radius: 0.96, blades: 2, turn: 16, spinner: 0.13 },
  struts: [[[2.62, 1.18, 0.5], [2.78, 2.62, 2.75], 0.15]],
  wheels: [{ x: 1.72, z: 1.12, radius: 0.23, to: [1.95, 1.1, 0.46], lift: 0.28 }, { x: 7.1, z: 0, radius: 0.1, to: [6.9, 1.72, 0], lift: 1.34 }],
  scheme: twoTone(cream, '#7a9a7f', '#b8443f'),
  lines: drawOutline(drawRoundedPolygon(0.08, [2.24, 1.12], [3.1, 1.12], [3.06, 2.48], [2.34, 2.48]), 0.018),
  glass: drawRoundedPolygon(0.06, [1.72, 2.04], [2.18, 2.5], [2.24, 2]) + drawRoundedPolygon(0.07, [2.34, 1.98], [2.42, 2.44], [3.02, 2.44], [3.04, 1.98]) + drawRoundedPolygon(0.07, [3.16, 1.98], [3.16, 2.44], [3.5, 2.42], [3.84, 2.08]),
});

// biome-ignore format: each line holds measures that belong together
const bonanza = propPlane({
  length: 8.38, height: 2.62, belly: 0.66, roof: 2.08,
  body: [[0.3, 1.2, 1.24, 0.04], [0.62, 0.94, 1.54, 0.42], [1.3, 0.78, 1.64, 0.53], [2, 0.7, 1.7, 0.57], [2.55, 0.66, 2.0, 0.58], [3, 0.66, 2.09, 0.58], [4.6, 0.7, 2.04, 0.54], [5.5, 0.88, 1.82, 0.38], [7.2, 1.18, 1.52, 0.13], [8.2, 1.34, 1.46, 0.03]],
  wing: [[2.3, 0.78, 0.2, 2.13, 0.16], [2.6, 1.08, 2.7, 1.55, 0.14], [2.82, 1.34, 4.95, 1.07, 0.12]],
  tailplane: [[7, 1.46, 0.04, 1.1, 0.1], [7.25, 1.46, 1.85, 0.66, 0.1]],
  fin: [[5.9, 1.6, 0, 2.2, 0.05], [6.55, 1.72, 0, 1.52, 0.09], [7.3, 2.62, 0, 0.82, 0.09]],
  propeller: { at: [0.3, 1.22, 0], radius: 1.02, blades: 3, turn: 22, spinner: 0.17 },
  wheels: [{ x: 1.2, z: 0, radius: 0.2, to: [1.25, 0.82, 0] }, { x: 3.3, z: 1.46, radius: 0.23, to: [3.25, 0.9, 1.36] }],
  scheme: wave('#6a3f52', '#d9bd94', cream),
  lines: drawOutline(drawRoundedPolygon(0.1, [2.62, 0.86], [3.56, 0.86], [3.56, 1.98], [2.72, 1.94]), 0.018),
  glass: drawRoundedPolygon(0.06, [2.06, 1.7], [2.54, 1.97], [2.6, 1.66]) + drawRoundedPolygon(0.09, [2.72, 1.58], [2.74, 1.9], [3.48, 1.96], [3.48, 1.58]) + drawRoundedPolygon(0.09, [3.64, 1.58], [3.64, 1.96], [4.36, 1.94], [4.4, 1.58]) + drawRoundedPolygon(0.09, [4.54, 1.6], [4.52, 1.9], [4.86, 1.84], [5.12, 1.62]),
});

// biome-ignore format: each line holds measures that belong together
const da40 = propPlane({
  length: 8.06, height: 1.97, belly: 0.42, roof: 1.62,
  body: [[0.26, 0.92, 0.96, 0.04], [0.6, 0.66, 1.18, 0.4], [1.2, 0.5, 1.24, 0.52], [1.75, 0.44, 1.32, 0.57], [2.4, 0.42, 1.6, 0.59], [2.9, 0.42, 1.65, 0.59], [3.7, 0.5, 1.52, 0.52], [4.6, 0.72, 1.24, 0.28], [6.2, 0.86, 1.14, 0.13], [7.7, 0.94, 1.08, 0.05]],
  wing: [[2.2, 0.56, 0.2, 1.35, 0.15], [2.4, 0.84, 3.4, 1.02, 0.13], [2.6, 1.04, 5.6, 0.72, 0.11], [2.95, 1.3, 5.8, 0.36, 0.08]],
  tailplane: [[7.15, 1.97, 0, 0.78, 0.1], [7.25, 1.97, 1.6, 0.5, 0.1]],
  fin: [[6.1, 1.08, 0, 1.5, 0.05], [6.45, 1.2, 0, 1.15, 0.1], [7.05, 1.95, 0, 0.82, 0.1]],
  propeller: { at: [0.26, 0.94, 0], radius: 0.92, blades: 3, turn: 24, spinner: 0.16 },
  wheels: [{ x: 0.95, z: 0, radius: 0.17, to: [1, 0.56, 0], spat: true }, { x: 3, z: 1.4, radius: 0.19, to: [2.85, 0.66, 1.2], spat: true }],
  scheme: colouredBelly('#3a8f9a', '#f0c060'),
  glass: drawRoundedPolygon(0.12, [1.74, 1.3], [2.2, 1.5], [2.62, 1.58], [2.66, 1.14], [1.96, 1.14]) + drawRoundedPolygon(0.12, [2.78, 1.14], [2.76, 1.58], [3.2, 1.56], [3.66, 1.42], [3.8, 1.2]),
});

// biome-ignore format: each line holds measures that belong together
const staggerwing = propPlane({
  length: 8.15, height: 2.9, pitch: 10.5, belly: 1, roof: 2.3,
  body: [[0.42, 1.06, 2.04, 0.5], [0.5, 0.98, 2.12, 0.56], [1.3, 0.94, 2.16, 0.6], [1.9, 0.94, 2.2, 0.6], [2.5, 0.96, 2.52, 0.58], [3.1, 1, 2.6, 0.56], [4.2, 1.14, 2.42, 0.46], [5.4, 1.4, 2.14, 0.3], [7, 1.74, 2.0, 0.12], [8, 1.88, 1.96, 0.03]],
  // This is the lower wing. The upper one is further back, and added by `more`.
  wing: roundOffTip([[1.7, 1.04, 0.2, 1.5, 0.12], [1.8, 1.2, 3.9, 1.45, 0.12]], [1.24, 4.85]),
  wingFinish: { colour: '#a8343a', gloss: 0.7 },
  tailplane: roundOffTip([[6.7, 1.92, 0.05, 1.1, 0.1], [6.8, 1.92, 1.2, 0.95, 0.1]], [1.92, 2]),
  fin: roundOffTip([[5.8, 2.04, 0, 2.1, 0.05], [6.5, 2.3, 0, 1.4, 0.09], [6.74, 2.64, 0, 1.18, 0.09]], [3.1, 0]),
  propeller: { at: [0.3, 1.55, 0], radius: 1.25, blades: 2, turn: 22, spinner: 0.12 },
  wheels: [{ x: 1.75, z: 1, radius: 0.32, to: [1.9, 1.1, 0.8], lift: 0.2 }, { x: 7.2, z: 0, radius: 0.12, to: [7.1, 1.84, 0], lift: 1.36 }],
  // `propPlane` calls this at the end of its `build`, with the same mesh that already holds the
  // body and the lower wing. It adds what `PropPlaneParts` has no field for: a second pair of
  // wings, the struts between the pairs, and the open front of the engine. The positions are
  // absolute, so they have to be changed by hand when `body`, `wing` or the hub moves.
  more: (mesh) => {
    // These values equal `wingFinish`, so that both pairs of wings match. A new colour has to be
    // set in both places, and in `scheme` for the body.
    const red = { colour: '#a8343a', gloss: 0.7 };
    // The front edge is 0.72 behind that of the lower wing at the root. This root is at z 0, so
    // the left and right halves meet in the middle. `roundOffTip` continues from z 3.9 towards
    // 4.87: its first added section is at about 4.24 with a chord of 1.36, and its last at about
    // 4.87 with a chord of 0.14.
    wings(mesh, red, roundOffTip([[2.42, 2.52, 0, 1.5, 0.12], [2.46, 2.6, 3.9, 1.45, 0.12]], [2.64, 4.87]));
    // Both ends are at z 3.1, so the strut stands upright seen from the front and leans back by
    // 0.75 seen from the side. Its ends have to lie just inside the wings, or gaps would show. At
    // z 3.1 the lower side of the upper wing is at about 2.52, and the strut ends at 2.56.
    wings(mesh, steel, [[2, 1.24, 3.1, 0.5, 0.16], [2.75, 2.56, 3.1, 0.5, 0.16]]);
    // `body` doesn't close its front end, so this dark part fills the opening. Its radius of 0.48
    // fits into the first cross-section, which is 0.98 high around the same centre, 1.55. The last
    // two entries share the distance 0.1 and so form a flat disc at x 0.52. The radius ends at
    // 0.001 instead of 0, because a ring shrunk to one point would give `withNormals` no direction
    // to work with.
    lathedPart(mesh, darkGrey, [0.42, 1.55, 0], [[0.03, 0.48], [0.1, 0.4], [0.1, 0.001]]);
    // Nine cylinders stand in a circle around the hub, 40 degrees apart. The last is at 320
    // degrees, so it doesn't fall on the first.
    for (let cylinder = 0; cylinder < 9; cylinder++) {
      // Angle 0 points upwards, because the cosine goes to the height. Cylinder 0 is therefore at
      // y 1.85, and cylinder 1 at about y 1.78 and z 0.19.
      const angle = (cylinder / 9) * Math.PI * 2;
      // Each cylinder is 0.08 long and starts at x 0.44, so its open back meets the dark disc at
      // 0.52. Its outer edge is at most 0.38 from the hub's axis, which keeps it within the disc's
      // radius of 0.4. Neighbouring centres are about 0.205 apart and the radius is 0.08, so a
      // dark gap of about 0.045 stays between them. A larger radius or more cylinders would soon
      // close it.
      lathedPart(mesh, steel, [0.44, 1.55 + Math.cos(angle) * 0.3, Math.sin(angle) * 0.3], [[0, 0.001], [0.01, 0.075], [0.08, 0.08]]);
    }
  },
  scheme: twoTone('#a8343a', '#a8343a', '#f0dcb4'),
  lines: drawOutline(drawRoundedPolygon(0.12, [3.3, 1.2], [4, 1.26], [3.98, 2.3], [3.3, 2.34]), 0.018, '#5e2026'),
  glass: drawRoundedPolygon(0.06, [1.96, 2.22], [2.42, 2.48], [2.5, 2.14]) + drawRoundedPolygon(0.08, [2.6, 2.06], [2.62, 2.44], [3.2, 2.46], [3.22, 2.06]) + drawRoundedPolygon(0.08, [3.38, 2.04], [3.38, 2.42], [3.88, 2.34], [3.92, 2.02]),
});

// biome-ignore format: each line holds measures that belong together
export const singleEnginePistonPlanes: Readonly<Record<string, Aircraft>> = {
  SP001: ctls,
  SP002: propPlane(skyhawk),
  SP003: stationair,
  SP004: mooney,
  SP005: c170,
  SP006: bonanza,
  SP007: da40,
  SP011: staggerwing,
};
