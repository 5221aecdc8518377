/** Aircraft with turboprop engines. */
import { type Aircraft, drawOutline, drawRoundedPolygon, drawRoundedRectangle, drawWindowRow } from './aircraftShapeAndPaint.ts';
import { livery } from './finishes.ts';
import { arrow, colouredBelly, colouredTail, plain, ribbon, twoTone, wave } from './paintwork.ts';
import { body } from './parts.ts';
import { type PropPlaneParts, propPlane } from './propPlane.ts';

/**
 * Describes fourteen turboprop aircraft by their measures and has `propPlane` turn each set into
 * an `Aircraft`. Nine sets go straight into that call. `kodiak` stays a plain set of parts because
 * two entries use it: TP013 as it is, and TP014 with its own scheme and with glass that leaves out
 * the row of cabin windows. `atr` works out its positions from a stretch, so one list of measures
 * serves three entries. All of this runs when the module loads, so the colours and `kodiak` must
 * be declared before the calls that read them.
 */
const navy = '#405a9c';
/**
 * Five aircraft share this colour: `caravan`, `skyCourier`, `saab`, TP010 and TP012. Its place
 * among the scheme arguments differs: it comes second for `caravan`, `saab` and TP010, but last
 * for `skyCourier` and TP012. A new value therefore changes different areas on different aircraft.
 */
const amber = '#f4a950';
/**
 * Only `brasilia` uses this, as the first colour of its wave. The `voloCity` scheme in
 * transports.ts writes the same value out for itself, so a change here does not reach it.
 */
const teal = '#2f7f86';
/**
 * Second colour of the `brasilia` wave, and used nowhere else in this module. The `joby` wave in
 * transports.ts has the same value in the same place, but as its own literal, so the two can drift
 * apart.
 */
const mint = '#8fc9b9';
/**
 * Shared by `skyCourier`, `saab` and TP011. The first two both call `colouredTail` but pass this
 * in different places, second for `skyCourier` and last for `saab`, where `amber` takes the other
 * place. Swapping the arguments still compiles, because both are plain strings.
 */
const coral = '#e8785a';
/**
 * Used for TP010 alone, as the first colour of its belly scheme. The three `atr` entries take
 * their scheme as an argument, so this can change without touching TP011 or TP012, which are built
 * from the same measures.
 */
const rose = '#b9567a';
/**
 * Used for `skyCourier` alone, as the first of the four colours given to `colouredTail`.
 */
const plum = '#7c4f8e';
/**
 * Used for `conquest` alone, as the third colour of its ribbon. The other three colours of that
 * scheme are written in place, so they have to be adjusted there if this one changes.
 */
const cream = '#fbf1e0';

// biome-ignore format: each line holds measures that belong together
const caravan = propPlane({
  length: 12.68, height: 4.55, belly: 1.28, roof: 3.1,
  body: [[0.45, 1.9, 1.96, 0.06], [0.8, 1.5, 2.3, 0.42, 2.4], [1.7, 1.34, 2.4, 0.6, 2.8], [2.6, 1.28, 2.44, 0.74, 3], [3.1, 1.28, 2.84, 0.8, 3.4], [3.6, 1.28, 3.1, 0.82, 3.6], [8.2, 1.3, 3.1, 0.82, 3.6], [9.4, 1.56, 2.98, 0.66, 3], [11.4, 2.06, 2.72, 0.3], [12.5, 2.36, 2.56, 0.06]],
  wing: [[3.75, 3.06, 0, 1.98, 0.14], [3.75, 3.12, 3, 1.98, 0.14], [4.1, 3.36, 7.9, 1.2, 0.12]],
  tailplane: [[10.9, 2.62, 0.1, 1.5, 0.1], [11.2, 2.62, 3.1, 0.9, 0.1]],
  fin: [[9.1, 2.86, 0, 3.2, 0.05], [10, 3.02, 0, 2.35, 0.09], [11.4, 4.55, 0, 1.2, 0.09]],
  propeller: { at: [0.45, 1.94, 0], radius: 1.34, blades: 4, turn: 22, spinner: 0.24 },
  struts: [[[4.5, 1.42, 0.78], [4.55, 3.12, 3.5], 0.22]],
  wheels: [{ x: 2.05, z: 0, radius: 0.3, to: [2.05, 1.4, 0] }, { x: 5.55, z: 1.75, radius: 0.32, to: [5.3, 1.34, 0.7] }],
  exhausts: [[[1.35, 1.62, 0.42], [1.95, 1.36, 0.72], 0.12]],
  // Adds the freight pod under the body.
  more: (mesh) => body(mesh, livery, [[2.5, 1.2, 1.3, 0.2], [3.1, 0.86, 1.4, 0.62, 3], [7.8, 0.88, 1.4, 0.62, 3], [8.9, 1.2, 1.4, 0.3]], { rings: 36 }),
  scheme: wave('#34508c', amber),
  lines: drawOutline(drawRoundedRectangle(3.24, 1.44, 0.85, 1.5, 0.12) + drawRoundedRectangle(6.65, 1.44, 1.28, 1.34, 0.08) + drawRoundedRectangle(5.0, 0.94, 0.9, 0.34, 0.05), 0.026),
  glass: drawRoundedPolygon(0.07, [2.7, 2.5], [3.16, 2.92], [3.22, 2.44]) + drawRoundedPolygon(0.09, [3.36, 2.36], [3.4, 2.88], [3.98, 2.9], [3.98, 2.36]) + drawWindowRow(4.4, 8.3, 2.36, 0.78, 0.44, 0.42),
});

// biome-ignore format: each line holds measures that belong together
const twinOtter = propPlane({
  length: 15.77, height: 5.94, belly: 1.1, roof: 2.94,
  body: [[0, 1.62, 1.66, 0.05], [0.9, 1.3, 2.02, 0.46, 2.4], [2, 1.14, 2.22, 0.72, 2.8], [2.7, 1.1, 2.34, 0.82, 3.2], [3.25, 1.1, 2.8, 0.86, 3.6], [3.8, 1.1, 2.94, 0.87, 3.8], [9.2, 1.1, 2.94, 0.87, 3.8], [11, 1.52, 2.92, 0.7, 3.2], [13.6, 2.16, 2.78, 0.36, 2.6], [15.4, 2.56, 2.7, 0.08]],
  wing: [[5.3, 2.96, 0, 1.98, 0.16], [5.3, 3.04, 5, 1.98, 0.15], [5.34, 3.2, 9.75, 1.94, 0.13]],
  tailplane: [[13.4, 3.36, 0.1, 1.6, 0.1], [13.5, 3.36, 3.15, 1.35, 0.1]],
  fin: [[12, 2.74, 0, 3.5, 0.05], [12.9, 2.92, 0, 2.6, 0.1], [14.1, 5.94, 0, 1.45, 0.1]],
  propeller: { at: [3.95, 3.1, 2.8], radius: 1.3, blades: 3, turn: 20, spinner: 0.22, breadth: 0.18 },
  nacelle: [[4, 3.08, 3.12, 0.06], [4.35, 2.78, 3.4, 0.3], [5.2, 2.66, 3.46, 0.36], [6.3, 2.72, 3.38, 0.34], [7.6, 2.94, 3.2, 0.1]],
  struts: [[[5.8, 1.26, 0.82], [5.9, 2.98, 3.2], 0.26]],
  wheels: [{ x: 2.55, z: 0, radius: 0.32, to: [2.55, 1.3, 0] }, { x: 7.05, z: 1.85, radius: 0.42, to: [6.85, 1.3, 0.78] }],
  exhausts: [[[4.7, 2.86, 3.08], [5.3, 2.72, 3.24], 0.09]],
  scheme: colouredBelly('#e08a3c', navy, '#f6f2ea'),
  lines: drawOutline(drawRoundedRectangle(9.05, 1.3, 1.4, 1.36, 0.08) + drawRoundedRectangle(2.92, 1.3, 0.72, 1.3, 0.1), 0.03),
  glass: drawRoundedPolygon(0.08, [2.34, 2.34], [2.86, 2.76], [2.92, 2.24]) + drawRoundedPolygon(0.09, [3.02, 2.2], [3.06, 2.74], [3.6, 2.76], [3.6, 2.2]) + drawWindowRow(4.15, 8.9, 2.12, 0.79, 0.48, 0.5),
});

// biome-ignore format: each line holds measures that belong together
const skyCourier = propPlane({
  length: 16.8, height: 6.3, belly: 1.02, roof: 3.34,
  body: [[0, 1.7, 1.74, 0.05], [0.9, 1.34, 2.16, 0.56, 2.6], [2, 1.1, 2.4, 0.9, 3.2], [2.7, 1.04, 2.6, 1.02, 3.8], [3.4, 1.02, 3.2, 1.06, 4.4], [3.9, 1.02, 3.34, 1.07, 4.6], [10.6, 1.02, 3.34, 1.07, 4.6], [12.4, 1.62, 3.32, 0.84, 3.4], [15, 2.46, 3.2, 0.4], [16.5, 2.86, 3.08, 0.08]],
  wing: [[6, 3.36, 0, 2.4, 0.16], [6.05, 3.5, 5.5, 2.3, 0.15], [6.5, 3.8, 10.9, 1.35, 0.12]],
  tailplane: [[15.1, 6.3, 0, 1.6, 0.1], [15.4, 6.3, 3.7, 1.1, 0.1]],
  fin: [[12.9, 3.2, 0, 3.6, 0.05], [13.7, 3.4, 0, 2.7, 0.1], [14.9, 6.28, 0, 1.75, 0.1]],
  propeller: { at: [4.25, 3.46, 3.1], radius: 1.4, blades: 4, turn: 24, spinner: 0.25 },
  nacelle: [[4.3, 3.44, 3.48, 0.06], [4.7, 3.08, 3.78, 0.36], [5.8, 2.94, 3.86, 0.42], [7.2, 3, 3.76, 0.4], [8.8, 3.3, 3.56, 0.1]],
  struts: [[[6.6, 1.2, 1], [6.8, 3.36, 4], 0.3]],
  wheels: [{ x: 2.3, z: 0, radius: 0.34, to: [2.3, 1.2, 0], wheels: 2 }, { x: 7.75, z: 2.1, radius: 0.44, to: [7.5, 1.3, 0.96] }],
  exhausts: [[[5.1, 3.2, 3.44], [5.8, 3.02, 3.62], 0.11]],
  scheme: colouredTail(plum, coral, '#f3f3f6', amber),
  lines: drawOutline(drawRoundedRectangle(10.0, 1.16, 2.05, 1.78, 0.08) + drawRoundedRectangle(3.2, 1.22, 0.75, 1.5, 0.1), 0.034),
  glass: drawRoundedPolygon(0.09, [2.32, 2.54], [2.94, 3.08], [3.0, 2.46]) + drawRoundedPolygon(0.09, [3.1, 2.42], [3.14, 3.02], [3.82, 3.04], [3.82, 2.42]) + drawWindowRow(4.6, 9.6, 2.3, 0.84, 0.42, 0.5),
});

// biome-ignore format: each line holds measures that belong together
const kodiak: PropPlaneParts = {
  length: 10.4, height: 4.7, belly: 1.32, roof: 2.86,
  body: [[0.4, 1.88, 1.94, 0.06], [0.75, 1.52, 2.18, 0.38, 2.4], [1.6, 1.36, 2.26, 0.54, 2.8], [2.3, 1.32, 2.32, 0.66, 3], [2.75, 1.32, 2.66, 0.7, 3.4], [3.2, 1.32, 2.86, 0.72, 3.6], [6.5, 1.34, 2.86, 0.72, 3.6], [7.6, 1.66, 2.72, 0.54, 3], [9.3, 2.14, 2.56, 0.22], [10.2, 2.36, 2.5, 0.05]],
  wing: [[3.1, 2.84, 0, 1.75, 0.14], [3.1, 2.92, 3.4, 1.75, 0.14], [3.35, 3.1, 6.8, 1.2, 0.12]],
  tailplane: [[9, 2.46, 0.08, 1.2, 0.1], [9.15, 2.46, 2.35, 0.8, 0.1]],
  fin: [[7.2, 2.64, 0, 2.8, 0.05], [7.95, 2.8, 0, 2.1, 0.09], [9.2, 4.7, 0, 1.05, 0.09]],
  propeller: { at: [0.4, 1.92, 0], radius: 1.22, blades: 4, turn: 22, spinner: 0.22 },
  struts: [[[3.8, 1.46, 0.68], [3.85, 2.92, 3.2], 0.2]],
  wheels: [{ x: 1.7, z: 0, radius: 0.33, to: [1.7, 1.42, 0] }, { x: 4.6, z: 1.6, radius: 0.37, to: [4.35, 1.38, 0.6] }],
  exhausts: [[[1.15, 1.66, 0.36], [1.7, 1.44, 0.62], 0.1]],
  scheme: arrow('#a8443c', '#3a3f52'),
  lines: drawOutline(drawRoundedRectangle(2.86, 1.46, 0.78, 1.26, 0.12) + drawRoundedRectangle(5.3, 1.46, 1.1, 1.2, 0.08), 0.024),
  glass: drawRoundedPolygon(0.07, [2.36, 2.38], [2.78, 2.74], [2.84, 2.3]) + drawRoundedPolygon(0.08, [2.96, 2.2], [3, 2.66], [3.54, 2.68], [3.54, 2.2]) + drawWindowRow(3.92, 6.5, 2.18, 0.72, 0.42, 0.42),
};

// biome-ignore format: each line holds measures that belong together
const pc12 = propPlane({
  length: 14.4, height: 4.26, belly: 0.92, roof: 2.68,
  body: [[0.4, 1.66, 1.7, 0.05], [0.8, 1.28, 2.02, 0.36], [2, 1.04, 2.14, 0.6], [3, 0.94, 2.2, 0.76], [3.6, 0.92, 2.54, 0.81], [4.1, 0.92, 2.68, 0.82], [9, 0.94, 2.68, 0.82], [10.6, 1.28, 2.62, 0.62], [12.8, 1.88, 2.44, 0.28], [14.2, 2.16, 2.32, 0.05]],
  wing: [[5.4, 1.02, 0.3, 2.2, 0.16], [5.65, 1.4, 4, 1.7, 0.14], [6, 1.8, 7.8, 0.98, 0.12], [6.45, 2.2, 8.1, 0.45, 0.08]],
  tailplane: [[12.7, 4.26, 0, 1.25, 0.1], [13.05, 4.26, 2.6, 0.75, 0.1]],
  fin: [[10.3, 2.5, 0, 3.6, 0.05], [11.3, 2.66, 0, 2.6, 0.09], [12.55, 4.24, 0, 1.4, 0.1]],
  propeller: { at: [0.4, 1.68, 0], radius: 1.33, blades: 5, turn: 18, spinner: 0.25 },
  wheels: [{ x: 2.2, z: 0, radius: 0.26, to: [2.2, 1.1, 0] }, { x: 6.4, z: 2.25, radius: 0.33, to: [6.3, 1.16, 2.2] }],
  exhausts: [[[1.3, 1.46, 0.38], [1.95, 1.28, 0.64], 0.11]],
  scheme: twoTone('#f3f3f6', '#a8343a', '#31343f'),
  lines: drawOutline(drawRoundedRectangle(4.05, 1.1, 0.72, 1.4, 0.14) + drawRoundedRectangle(7.9, 1.1, 1.36, 1.34, 0.1), 0.026),
  glass: drawRoundedPolygon(0.07, [3.08, 2.24], [3.56, 2.5], [3.66, 2.12]) + drawRoundedPolygon(0.08, [3.74, 2.1], [3.7, 2.5], [4.1, 2.54], [4.12, 2.12]) + drawWindowRow(4.9, 8.4, 1.94, 0.82, 0.36, 0.48),
});

// biome-ignore format: each line holds measures that belong together
const tbm = propPlane({
  length: 10.74, height: 4.36, belly: 0.86, roof: 2.3,
  body: [[0.4, 1.5, 1.54, 0.05], [0.75, 1.16, 1.82, 0.32], [1.8, 0.98, 1.94, 0.5], [2.7, 0.88, 2, 0.62], [3.3, 0.86, 2.26, 0.65], [3.8, 0.86, 2.32, 0.65], [6, 0.92, 2.26, 0.6], [7.4, 1.22, 2.1, 0.42], [9.4, 1.68, 2.0, 0.16], [10.5, 1.84, 1.96, 0.04]],
  wing: [[4, 0.98, 0.25, 1.75, 0.16], [4.2, 1.34, 3, 1.4, 0.14], [4.45, 1.72, 6, 0.98, 0.12], [4.85, 2.12, 6.28, 0.42, 0.08]],
  tailplane: [[9.3, 1.98, 0.05, 1.2, 0.1], [9.6, 1.98, 2.4, 0.72, 0.1]],
  fin: [[7.3, 2.1, 0, 3, 0.05], [8.3, 2.24, 0, 2.1, 0.09], [9.55, 4.36, 0, 1.05, 0.09]],
  propeller: { at: [0.4, 1.52, 0], radius: 1.15, blades: 5, turn: 18, spinner: 0.23 },
  wheels: [{ x: 1.9, z: 0, radius: 0.22, to: [1.9, 1.02, 0] }, { x: 4.95, z: 1.75, radius: 0.27, to: [4.85, 1.12, 1.7] }],
  exhausts: [[[1.15, 1.34, 0.32], [1.75, 1.18, 0.54], 0.1]],
  scheme: arrow('#3a3f52', '#b8443f'),
  lines: drawOutline(drawRoundedRectangle(5.32, 1.02, 0.98, 1.16, 0.12), 0.022),
  glass: drawRoundedPolygon(0.06, [2.78, 2.0], [3.22, 2.2], [3.3, 1.9]) + drawRoundedPolygon(0.07, [3.38, 1.88], [3.36, 2.18], [3.78, 2.2], [3.8, 1.88]) + drawWindowRow(4.06, 6.2, 1.72, 0.68, 0.42, 0.36),
});

// biome-ignore format: each line holds measures that belong together
const conquest = propPlane({
  length: 11.89, height: 4.01, belly: 0.86, roof: 2.4,
  body: [[0, 1.34, 1.38, 0.03], [0.8, 1.04, 1.72, 0.38], [2, 0.9, 1.86, 0.56], [2.9, 0.86, 1.96, 0.66], [3.5, 0.86, 2.32, 0.68], [4, 0.86, 2.42, 0.68], [7.2, 0.9, 2.38, 0.66], [8.6, 1.16, 2.2, 0.48], [10.6, 1.58, 1.98, 0.2], [11.7, 1.8, 1.94, 0.04]],
  wing: [[4.2, 0.96, 0.3, 2, 0.16], [4.4, 1.4, 3.4, 1.6, 0.14], [4.75, 1.98, 7.4, 0.95, 0.12]],
  tailplane: [[9.9, 1.86, 0.05, 1.5, 0.1], [10.3, 2.3, 2.9, 0.85, 0.1]],
  fin: [[8.2, 2.08, 0, 3.3, 0.05], [9.2, 2.24, 0, 2.3, 0.09], [10.55, 4.01, 0, 1.1, 0.09]],
  propeller: { at: [2.75, 1.66, 2.15], radius: 1.14, blades: 4, turn: 22, spinner: 0.2 },
  nacelle: [[2.8, 1.64, 1.68, 0.06], [3.2, 1.38, 1.92, 0.32], [4.4, 1.26, 1.98, 0.38], [5.8, 1.3, 1.86, 0.34], [7.2, 1.54, 1.7, 0.06]],
  wheels: [{ x: 1.6, z: 0, radius: 0.24, to: [1.65, 1, 0] }, { x: 5.3, z: 2.15, radius: 0.3, to: [5.2, 1.26, 2.1] }],
  exhausts: [[[4.9, 1.42, 2.46], [5.5, 1.3, 2.62], 0.1]],
  scheme: ribbon('#3f6f5c', '#e8b659', cream, '#d9ceb4'),
  lines: drawOutline(drawRoundedRectangle(6.9, 1.04, 0.78, 1.16, 0.12), 0.022),
  glass: drawRoundedPolygon(0.07, [2.96, 1.98], [3.46, 2.28], [3.54, 1.9]) + drawRoundedPolygon(0.08, [3.64, 1.88], [3.62, 2.26], [4.14, 2.28], [4.14, 1.88]) + drawWindowRow(4.45, 7, 1.78, 0.66, 0.4, 0.4),
});

// biome-ignore format: each line holds measures that belong together
const kingAir = propPlane({
  length: 14.22, height: 4.37, belly: 0.92, roof: 2.46,
  body: [[0, 1.4, 1.44, 0.03], [0.9, 1.1, 1.8, 0.42], [2.2, 0.98, 1.92, 0.62], [3, 0.92, 2.04, 0.7], [3.6, 0.92, 2.38, 0.73, 2.4], [4.1, 0.92, 2.48, 0.73, 2.4], [8.8, 0.94, 2.48, 0.73, 2.4], [10.4, 1.26, 2.4, 0.54], [12.6, 1.8, 2.24, 0.24], [14, 2.04, 2.18, 0.05]],
  wing: [[5, 1.02, 0.3, 2.3, 0.16], [5.1, 1.24, 2.6, 2.15, 0.15], [5.7, 1.94, 8.5, 0.98, 0.12], [6.15, 2.5, 8.8, 0.45, 0.08]],
  tailplane: [[12.5, 4.37, 0, 1.4, 0.1], [12.9, 4.37, 2.8, 0.85, 0.1]],
  fin: [[10.1, 2.3, 0, 3.7, 0.05], [11.1, 2.46, 0, 2.6, 0.09], [12.4, 4.35, 0, 1.55, 0.1]],
  propeller: { at: [3.1, 1.72, 2.6], radius: 1.33, blades: 4, turn: 22, spinner: 0.22 },
  nacelle: [[3.15, 1.7, 1.74, 0.06], [3.55, 1.4, 2.02, 0.34], [4.8, 1.26, 2.1, 0.42], [6.4, 1.3, 1.96, 0.38], [8.2, 1.58, 1.76, 0.06]],
  wheels: [{ x: 2.1, z: 0, radius: 0.26, to: [2.15, 1.06, 0] }, { x: 6.35, z: 2.6, radius: 0.3, to: [6.2, 1.3, 2.6], wheels: 2 }],
  exhausts: [[[3.95, 1.6, 2.9], [4.5, 1.44, 3.1], 0.1]],
  scheme: wave('#3f5690', '#b8443f'),
  lines: drawOutline(drawRoundedRectangle(8.5, 1.1, 0.72, 1.22, 0.14), 0.024),
  glass: drawRoundedPolygon(0.07, [3.08, 2.06], [3.56, 2.34], [3.64, 1.96]) + drawRoundedPolygon(0.08, [3.74, 1.94], [3.72, 2.32], [4.22, 2.36], [4.24, 1.94]) + drawWindowRow(4.55, 8.4, 1.8, 0.69, 0.38, 0.38),
});

// biome-ignore format: each line holds measures that belong together
const saab = propPlane({
  length: 19.73, height: 6.97, belly: 1.16, roof: 3.47,
  body: [[0, 1.96, 2, 0.04], [1, 1.5, 2.44, 0.62], [2.2, 1.24, 2.76, 0.96], [2.9, 1.18, 3.16, 1.08], [3.6, 1.16, 3.42, 1.14], [4.2, 1.16, 3.47, 1.155], [12.8, 1.16, 3.47, 1.155], [15, 1.66, 3.45, 0.92], [17.8, 2.56, 3.3, 0.46], [19.5, 3, 3.2, 0.08]],
  wing: [[7.4, 1.4, 0.5, 2.9, 0.16], [7.7, 1.86, 4, 2.3, 0.15], [8.4, 2.6, 10.6, 1.1, 0.12]],
  tailplane: [[17.2, 3.1, 0.2, 2.2, 0.1], [17.8, 3.75, 4.6, 1.15, 0.1]],
  fin: [[14.2, 3.26, 0, 5.2, 0.05], [15.6, 3.5, 0, 3.7, 0.09], [17.6, 6.97, 0, 1.7, 0.09]],
  propeller: { at: [4.9, 2.42, 3.35], radius: 1.68, blades: 4, turn: 22, spinner: 0.28, breadth: 0.18 },
  nacelle: [[4.95, 2.38, 2.44, 0.08], [5.5, 1.96, 2.82, 0.46], [7.2, 1.74, 2.92, 0.54], [9.4, 1.8, 2.7, 0.46], [11.4, 2.16, 2.4, 0.06]],
  wheels: [{ x: 2.7, z: 0, radius: 0.27, to: [2.75, 1.3, 0], wheels: 2 }, { x: 9.3, z: 3.35, radius: 0.36, to: [9.1, 1.9, 3.35], wheels: 2 }],
  scheme: colouredTail('#34508c', amber, '#f3f3f6', coral),
  lines: drawOutline(drawRoundedRectangle(3.85, 1.5, 0.72, 1.6, 0.14) + drawRoundedRectangle(14.3, 1.96, 1.3, 1.2, 0.1), 0.034),
  glass: drawRoundedPolygon(0.09, [2.2, 2.74], [2.78, 3.1], [2.86, 2.62]) + drawRoundedPolygon(0.09, [2.96, 2.62], [2.94, 3.12], [3.56, 3.16], [3.56, 2.62]) + drawWindowRow(5, 13.9, 2.34, 0.77, 0.26, 0.38),
});

// biome-ignore format: each line holds measures that belong together
const brasilia = propPlane({
  length: 20, height: 6.35, belly: 1.1, roof: 3.38,
  body: [[0, 1.76, 1.8, 0.04], [1.2, 1.38, 2.2, 0.58], [2.6, 1.16, 2.5, 0.94], [3.4, 1.12, 2.98, 1.08], [4.2, 1.1, 3.32, 1.13], [4.9, 1.1, 3.38, 1.14], [13, 1.1, 3.38, 1.14], [15.2, 1.56, 3.34, 0.9], [18, 2.4, 3.1, 0.42], [19.7, 2.76, 2.96, 0.07]],
  wing: [[7.6, 1.3, 0.5, 2.9, 0.16], [7.9, 1.8, 4, 2.2, 0.15], [8.5, 2.48, 9.8, 1.05, 0.12]],
  tailplane: [[17.9, 6.35, 0, 1.8, 0.1], [18.5, 6.35, 3.5, 1.05, 0.1]],
  fin: [[14.3, 3.18, 0, 5.2, 0.05], [15.6, 3.4, 0, 3.8, 0.09], [17.75, 6.33, 0, 2, 0.1]],
  propeller: { at: [4.8, 2.34, 3.3], radius: 1.6, blades: 4, turn: 22, spinner: 0.27, breadth: 0.18 },
  nacelle: [[4.85, 2.3, 2.36, 0.08], [5.4, 1.92, 2.72, 0.42], [7, 1.72, 2.82, 0.5], [9.2, 1.78, 2.6, 0.42], [11.4, 2.1, 2.32, 0.06]],
  wheels: [{ x: 2.8, z: 0, radius: 0.27, to: [2.85, 1.26, 0], wheels: 2 }, { x: 9.2, z: 3.3, radius: 0.36, to: [9, 1.86, 3.3], wheels: 2 }],
  scheme: wave(teal, mint),
  lines: drawOutline(drawRoundedRectangle(4.55, 1.42, 0.74, 1.58, 0.14) + drawRoundedRectangle(14.1, 1.86, 1.3, 1.2, 0.1), 0.034),
  glass: drawRoundedPolygon(0.09, [2.74, 2.56], [3.34, 2.92], [3.42, 2.44]) + drawRoundedPolygon(0.09, [3.52, 2.44], [3.48, 2.98], [4.14, 3.06], [4.16, 2.48]) + drawWindowRow(5.7, 13.8, 2.24, 0.79, 0.28, 0.38),
});

/**
 * Builds a regional airliner in its short version, or in a version that is `stretch` metres longer. Half of the extra length is
 * ahead of the wing.
 */
// biome-ignore format: each line holds measures that belong together
const atr = (stretch: number, scheme: PropPlaneParts['scheme'], cargo = false) => {
  // Everything tied to the wing moves by `half`: the wing, the propellers and their nacelles, the
  // main wheels and the two bulges. The nose sections up to x 4.2, the front door and the nose
  // wheel stay put, while the rear body and the tail move by the full `stretch`. With 4.5 the wing
  // root goes from 9.1 to 11.35 and the rear taper starts at 18.7 instead of 14.2. A new part
  // needs the offset of its own group; with the wrong one it still looks right at a stretch of 0,
  // where both offsets vanish.
  const half = stretch / 2;
  // Gives 22.67 for the short version and 27.17 for a stretch of 4.5. Only the last body section
  // is measured back from it; the other rear parts add `stretch` themselves, so their order along
  // x holds for both versions. The body has the same belly, roof and width at 4.2 and at 14.2 +
  // stretch, so a longer one needs no extra sections. The window row ends at 14.9 + stretch, just
  // ahead of the rear door at 15.2 + stretch. The cargo version has no window row, and its front
  // door reaches x 6.85, past the 5.9 where that row would begin.
  const length = 22.67 + stretch;
  // The span does not grow with `stretch`: any value above 0 selects 27.05, and 0 selects 24.57.
  // The callers pass only 0 and 4.5. Half of the span becomes the z of the wing tip, 13.525 or
  // 12.285, because the wing rows describe one side. The rows at z 0 and 4.7 are the same in both
  // versions, so the extra 1.24 on each side lies wholly in the outer part of the wing. The
  // propellers at z 4.05 are inside that fixed part and need no change when the span does.
  const span = stretch > 0 ? 27.05 : 24.57;
  return propPlane({
    length, height: 7.6, belly: 0.86, roof: 3.56,
    body: [[0, 1.72, 1.76, 0.04], [0.9, 1.26, 2.36, 0.66], [1.9, 0.98, 2.72, 1.04], [2.6, 0.9, 3.16, 1.22], [3.4, 0.86, 3.48, 1.34], [4.2, 0.86, 3.56, 1.39], [14.2 + stretch, 0.86, 3.56, 1.39], [16.6 + stretch, 1.36, 3.54, 1.16], [20 + stretch, 2.5, 3.44, 0.62], [length - 0.3, 3.02, 3.34, 0.12]],
    wing: [[9.1 + half, 3.72, 0, 2.57, 0.17], [9.15 + half, 3.78, 4.7, 2.5, 0.16], [9.75 + half, 4, span / 2, 1.4, 0.12]],
    tailplane: [[20.2 + stretch, 7.6, 0, 2, 0.1], [20.6 + stretch, 7.6, 3.65, 1.3, 0.1]],
    fin: [[16.2 + stretch, 3.36, 0, 6.2, 0.05], [17.9 + stretch, 3.66, 0, 4.4, 0.1], [20 + stretch, 7.58, 0, 2.3, 0.1]],
    propeller: { at: [6.95 + half, 3.48, 4.05], radius: 1.96, blades: 6, turn: 14, spinner: 0.32, breadth: 0.15 },
    nacelle: [[7 + half, 3.44, 3.5, 0.08], [7.6 + half, 3, 3.92, 0.46], [9.2 + half, 2.86, 4.02, 0.54], [11.4 + half, 3.06, 3.96, 0.46], [13.2 + half, 3.6, 3.82, 0.08]],
    wheels: [{ x: 2.5, z: 0, radius: 0.28, to: [2.55, 1.04, 0], wheels: 2 }, { x: 11.25 + half, z: 2.05, radius: 0.43, to: [11.1 + half, 1.06, 1.3], wheels: 2 }],
    // Adds the bulge where the wing meets the body, and the bulge that holds the wheels.
    more: (mesh) => {
      // Covers the joint between wing and body. It reaches from 3.2 to 3.86 in height, so it
      // starts inside the body, whose roof is at 3.56, and rises 0.3 above it, with the wing root
      // at 3.72 in between. Along x it runs from 8.2 to 13, beyond both edges of the root, which
      // starts at 9.1 and is 2.57 deep. With a stretch of 4.5 both shift by 2.25, so the bulge
      // runs from 10.45 to 15.25 and the root starts at 11.35. Raising the wing means raising this
      // as well.
      body(mesh, livery, [[8.2 + half, 3.4, 3.5, 0.2], [9.3 + half, 3.2, 3.86, 0.9, 2.6], [11.4 + half, 3.2, 3.86, 0.9, 2.6], [13 + half, 3.3, 3.54, 0.2]], { blunt: false, rings: 30 });
      // Bulges out at the bottom of the body, down to 0.66 under a belly at 0.86 and out to 1.62
      // against 1.39. The main legs are attached at x 11.1, height 1.06 and z 1.3, which lies
      // inside its full-size part from 10.2 to 12.4, so their upper ends are hidden. The wheels
      // themselves stand outside it at z 2.05. Legs and bulge must use the same offset: if only
      // the legs moved by `half`, a stretch of 4.5 would put their attachment at 13.35, where the
      // bulge is already tapering off.
      body(mesh, livery, [[9 + half, 0.96, 1.06, 0.3], [10.2 + half, 0.66, 1.7, 1.62, 2.6], [12.4 + half, 0.66, 1.7, 1.62, 2.6], [14 + half, 0.96, 1.2, 0.4]], { blunt: false, rings: 30 });
    },
    scheme,
    lines: drawOutline((cargo ? drawRoundedRectangle(3.9, 1.24, 2.95, 1.86, 0.1) : drawRoundedRectangle(3.9, 1.26, 1.3, 1.6, 0.1)) + drawRoundedRectangle(15.2 + stretch, 1.56, 0.75, 1.7, 0.14), 0.036),
    glass:
      drawRoundedPolygon(0.09, [1.96, 2.66], [2.54, 3.06], [2.62, 2.52]) + drawRoundedPolygon(0.09, [2.72, 2.5], [2.7, 3.04], [3.38, 3.08], [3.38, 2.5]) + (cargo ? '' : drawWindowRow(5.9, 14.9 + stretch, 2.24, 0.79, 0.3, 0.42)),
  });
};

// biome-ignore format: each line holds measures that belong together
export const turboprops: Readonly<Record<string, Aircraft>> = {
  TP001: caravan,
  TP002: tbm,
  TP003: twinOtter,
  TP004: conquest,
  TP005: kingAir,
  TP006: pc12,
  TP007: saab,
  TP008: brasilia,
  TP009: skyCourier,
  TP010: atr(0, colouredBelly(rose, amber)),
  TP011: atr(4.5, wave(navy, coral)),
  TP012: atr(4.5, twoTone('#f3f3f6', '#5d76a4', amber), true),
  TP013: propPlane(kodiak),
  TP014: propPlane({ ...kodiak, scheme: plain('#f0c060', '#3a3f52'), glass: drawRoundedPolygon(0.07, [2.36, 2.38], [2.78, 2.74], [2.84, 2.3]) + drawRoundedPolygon(0.08, [2.96, 2.2], [3, 2.66], [3.54, 2.68], [3.54, 2.2]) }),
};
