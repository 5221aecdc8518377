/** Airliners, with the dimensions of the real types. */
import { type Aircraft, drawOutline, drawRoundedPolygon } from './aircraftShapeAndPaint.ts';
import { type AirlinerMeasures, airliner } from './airliner.ts';
import { livery, white } from './finishes.ts';
import { fanEngine, leg } from './machinery.ts';
import { colouredBelly, colouredTail, ribbon, twoTone, wave } from './paintwork.ts';
import { body, wings } from './parts.ts';

/**
 * Lists airliner types as sets of measures and passes each set to `airliner`, which works out
 * paint and windows at once and returns a `build` that adds the solid parts to a mesh later.
 * Variants spread a base type and override what differs, so a change to `a330` also reaches
 * `beluga` and the entries derived from it. Spreading copies just the top level: an entry that
 * moves `wheels` must spread the base's `wheels` too, or give all four values. The absolute
 * numbers in `body`, `cockpit`, `upperDeck` and `more` do not follow a changed `length`.
 */
const navy = '#405a9c';
const amber = '#f4a950';
/**
 * Some entries also use this as `engineColour`, which becomes the colour of a mesh finish and not
 * SVG. `drawAircraft.ts` reads such a colour as three pairs of hexadecimal digits after the `#`,
 * so a colour name or the short form with three digits would work in a paint scheme but not on an
 * engine.
 */
const teal = '#2f7f86';
const mint = '#8fc9b9';
const coral = '#e8785a';
const rose = '#b9567a';
const plum = '#7c4f8e';
const cream = '#fbf1e0';

// biome-ignore format: each line holds measures that belong together
const a320: AirlinerMeasures = {
  length: 37.57, span: 34.1, height: 11.76, width: 3.95, depth: 4.14, belly: 1.75, nose: 'round',
  wingAt: 12.2, root: 7.1, sweep: 8.1, tip: 'fence', engines: [[3.1, 1.12, 4.6, 5.75]],
  noseWheels: 5.07, wheels: { at: 17.7, radius: 0.58, count: 2, track: 3.8 }, finRoot: 5.9,
  doors: [0.142, 0.79], scheme: wave(navy, amber),
};
// biome-ignore format: each line holds measures that belong together
const b737: AirlinerMeasures = {
  length: 39.5, span: 34.3, height: 12.55, width: 3.76, depth: 4.01, belly: 1.42, nose: 'pointed',
  wingAt: 13.6, root: 7.3, sweep: 8.6, tip: 'sharklet', engines: [[3.2, 1.04, 4.3, 4.83]],
  noseWheels: 4.1, wheels: { at: 19.7, radius: 0.56, count: 2, track: 2.86 }, finRoot: 6.6,
  doors: [0.115, 0.83], scheme: ribbon(rose, amber),
};
// biome-ignore format: each line holds measures that belong together
const a300: AirlinerMeasures = {
  length: 54.08, span: 44.84, height: 16.54, width: 5.64, depth: 5.64, belly: 2.1, nose: 'round',
  wingAt: 17.2, root: 10.8, sweep: 11.6, tip: 'fence', engines: [[4.2, 1.38, 6.3, 7.95]],
  noseWheels: 6.7, wheels: { at: 25.3, radius: 0.62, count: 4, track: 4.8 }, finRoot: 8.6,
  doors: [0.115, 0.3, 0.81], scheme: ribbon(coral, cream, '#f3f3f6', '#c9ccd6'),
};
// biome-ignore format: each line holds measures that belong together
const a330: AirlinerMeasures = {
  length: 63.69, span: 59, height: 16.79, width: 5.64, depth: 5.64, belly: 2.15, nose: 'round',
  wingAt: 21.6, root: 11.2, sweep: 15.6, tip: 'sharklet', engines: [[5.3, 1.55, 7, 9.37]], longNacelles: true,
  noseWheels: 6.67, wheels: { at: 32, radius: 0.68, count: 4, track: 5.3 }, finRoot: 8.8,
  doors: [0.1, 0.27, 0.6, 0.83], scheme: colouredTail(navy, coral, '#f3f3f6', amber),
};
// biome-ignore format: each line holds measures that belong together
const a350: AirlinerMeasures = {
  length: 66.8, span: 62.4, height: 17.05, width: 5.96, depth: 6.09, belly: 2.2, nose: 'smooth', mask: true,
  wingAt: 22.4, root: 12.4, sweep: 16.6, tip: 'curved', engines: [[5.9, 1.76, 7.4, 10.5]],
  noseWheels: 5.6, wheels: { at: 34, radius: 0.7, count: 4, track: 5.3 }, finRoot: 9.2,
  doors: [0.105, 0.28, 0.61, 0.83], scheme: wave(plum, coral),
};
// biome-ignore format: each line holds measures that belong together
const b777: AirlinerMeasures = {
  length: 63.73, span: 60.93, height: 18.5, width: 6.2, depth: 6.2, belly: 2.45, nose: 'pointed',
  wingAt: 21, root: 13, sweep: 15.8, tip: 'plain', engines: [[5.6, 1.9, 7.3, 9.6]],
  noseWheels: 5.9, wheels: { at: 32, radius: 0.66, count: 6, track: 5.5 }, finRoot: 10,
  doors: [0.095, 0.28, 0.61, 0.83], scheme: colouredBelly(teal, mint),
};
// biome-ignore format: each line holds measures that belong together
const md11: AirlinerMeasures = {
  length: 61.2, span: 50.4, height: 17.6, width: 6.02, depth: 6.02, belly: 2.2, nose: 'pointed',
  wingAt: 23, root: 11.6, sweep: 13.2, tip: 'split', engines: [[5.2, 1.42, 6.2, 8.2]],
  noseWheels: 6.3, wheels: { at: 33.6, radius: 0.66, count: 4, track: 5.3 }, finRoot: 7.2,
  doors: [0.09, 0.27, 0.6, 0.8], scheme: ribbon(navy, coral, '#eceef3', '#9aa2b2'),
  // `airliner` runs this as the last step of `build`, when body, wings, fin and legs are already
  // in the mesh. The freighter AL029 spreads `md11` and so gets the same parts. Their positions
  // are plain metres, so a longer variant would need its own `more`.
  more: (mesh) => {
    // The third engine sits on the middle line, so it is added once, unlike those in `engines`,
    // which are added on both sides. It reaches from 48.4 to 48.4 + 12.6 = 61 m, just short of the
    // aircraft's length of 61.2 m. The roof is at 2.2 + 6.02 = 8.22 m and the engine's underside
    // at 10.35 - 1.5 = 8.85 m, which leaves a gap of about 0.6 m.
    fanEngine(mesh, [48.4, 10.35, 0], 12.6, 1.5, { long: true });
    // This narrow body closes the gap between roof and engine. At 51 m it reaches from 7.6 m,
    // which is inside the fuselage, up to 9.4 m, which is inside the engine, so no daylight shows
    // between them. If the engine is moved, these cross-sections have to move with it.
    body(mesh, white, [[49, 8, 9.2, 0.3], [51, 7.6, 9.4, 0.75], [57, 7.6, 9.6, 0.7], [60, 8.2, 9.4, 0.3]], { blunt: false, rings: 20 });
  },
};
// biome-ignore format: each line holds measures that belong together
const jumbo: AirlinerMeasures = {
  length: 74.2, span: 66.4, height: 19.35, width: 6.5, depth: 6.65, belly: 2.1, nose: 'round',
  wingAt: 22.6, root: 15, sweep: 19.6, tip: 'raked', engines: [[6, 1.62, 6.6, 11.7], [5.4, 1.62, 6.6, 20.9]],
  noseWheels: 7.9, wheels: { at: 34.6, radius: 0.64, count: 4, track: 1.95 }, finRoot: 11.4,
  doors: [0.13, 0.25, 0.41, 0.62, 0.82], windowsFrom: 6.4, scheme: wave(navy, coral),
  body: [[0, 4.5, 4.6, 0.05], [2.2, 2.95, 6.5, 1.75], [4.2, 2.4, 8, 2.55], [5.8, 2.2, 9.25, 2.95], [7.6, 2.12, 9.95, 3.15], [10.5, 2.1, 10.2, 3.25], [25, 2.1, 10.2, 3.25], [30, 2.1, 9.5, 3.25], [34.5, 2.1, 8.8, 3.25], [55, 2.1, 8.75, 3.25], [60, 2.7, 8.72, 3.05], [66, 4.4, 8.55, 2.2], [71.5, 6.3, 8.2, 1.05], [74, 7.2, 7.8, 0.2]],
  cockpit: drawRoundedPolygon(0.12, [4.3, 7.62], [5.2, 8.72], [5.5, 7.95], [4.8, 7.5]) + drawRoundedPolygon(0.12, [5.34, 8.76], [6.4, 8.98], [6.7, 8.1], [5.66, 7.95]) + drawRoundedPolygon(0.12, [6.56, 8.98], [7.4, 8.9], [7.3, 8.25], [6.84, 8.12]),
  upperDeck: [9.4, 28.6, 7.72],
  // `wheels` describes one position for the main legs, at 34.6 m and 1.95 m from the middle. This
  // adds the outer one, 3.2 m farther ahead and 5.4 m from the middle. The wheels have the same
  // radius of 0.64 m, so that both sets touch the ground at the same level. The point in brackets
  // is the leg's upper end, slightly ahead of the wheels and nearer the middle, as in `airliner`.
  more: (mesh) => leg(mesh, 31.4, 5.4, 0.64, [31.2, 3.2, 5.2], { wheels: 4 }),
};

// biome-ignore format: each line holds measures that belong together
const a380: AirlinerMeasures = {
  length: 72.72, span: 78, height: 24.09, width: 7.14, depth: 8.41, belly: 2.35, nose: 'round',
  wingAt: 22.4, root: 17.6, sweep: 21.4, tip: 'fence', engines: [[6.4, 1.78, 6.8, 14.9], [5.6, 1.78, 6.8, 25.7]],
  noseWheels: 5.4, wheels: { at: 34.8, radius: 0.7, count: 6, track: 2.7 }, finRoot: 13.4,
  doors: [0.115, 0.24, 0.45, 0.63, 0.8], windowsFrom: 8.4, scheme: wave(teal, amber),
  body: [[0, 4.9, 5, 0.05], [1.8, 3.5, 6.8, 1.75], [3.6, 2.75, 8.2, 2.6], [5.6, 2.42, 9.6, 3.15], [8, 2.35, 10.5, 3.5], [10.5, 2.35, 10.76, 3.57], [50, 2.35, 10.76, 3.57], [56, 3.05, 10.74, 3.35], [63, 5.1, 10.5, 2.5], [69.5, 7.4, 10, 1.2], [72.4, 8.5, 9.4, 0.3]],
  cockpit: drawRoundedPolygon(0.12, [2.5, 6.6], [3.5, 7.62], [3.7, 6.85], [2.95, 6.35]) + drawRoundedPolygon(0.12, [3.66, 7.66], [4.72, 7.8], [4.9, 6.95], [3.88, 6.85]) + drawRoundedPolygon(0.12, [4.88, 7.8], [5.7, 7.7], [5.62, 7.1], [5.06, 6.97]),
  upperDeck: [9.2, 56, 8.45],
  // As on `jumbo`, a second set of main legs stands ahead of the one in `wheels` and farther out:
  // at 31.6 m instead of 34.8 m, and 6.2 m from the middle instead of 2.7 m. These have four
  // wheels where the others have six. A variant with other `wheels` keeps this set where it is
  // unless it also overrides `more`.
  more: (mesh) => leg(mesh, 31.6, 6.2, 0.7, [31.4, 3.6, 6], { wheels: 4 }),
};

/** A freighter whose hold bulges over the cockpit. */
// biome-ignore format: each line holds measures that belong together
const beluga: AirlinerMeasures = {
  ...a330, length: 63.1, height: 18.9, tip: 'sharklet', cargo: true, doors: [], noseWheels: 6.6,
  scheme: twoTone('#f3f3f6', '#4f86b0', navy),
  body: [[0, 3.6, 3.7, 0.05], [1.6, 2.6, 5.2, 1.6], [3.2, 2.28, 6.1, 2.35], [5, 2.15, 6.9, 2.75], [8, 2.15, 7.5, 2.82], [44, 2.15, 7.5, 2.82], [50, 2.7, 7.6, 2.6], [57, 4.5, 7.5, 1.7], [62.6, 6.2, 7.1, 0.4]],
  cockpit: drawRoundedPolygon(0.1, [1.75, 4.72], [2.6, 5.52], [2.78, 4.85], [2.1, 4.45]) + drawRoundedPolygon(0.1, [2.72, 5.56], [3.7, 5.72], [3.9, 4.96], [2.92, 4.86]) + drawRoundedPolygon(0.1, [3.84, 5.72], [4.6, 5.66], [4.5, 5.1], [4.04, 4.98]),
  // The `body` above is just the lower part of the fuselage, with its top at 7.5 m. The hold and
  // the tail's side fins are added here with the `livery` finish, so the paint scheme continues
  // across them: the paint is looked up by x and y alone, whichever part of the mesh lies there.
  more: (mesh) => {
    // The hold is up to 2 × 4.1 = 8.2 m wide, while the lower body is 2 × 2.82 = 5.64 m. Its lower
    // edge at 3.8 m is far below the lower body's top at 7.5 m, so the two shapes overlap and need
    // no seam. It begins at 3.5 m with a lower edge of 6.5 m, above the cockpit windows, which end
    // at 5.72 m. Were it lower there, the panes would appear on the hold as well.
    body(mesh, livery, [[3.5, 6.5, 6.6, 0.05], [8.2, 4.2, 12.1, 3.75], [12, 3.8, 12.7, 4.1], [40, 3.8, 12.7, 4.1], [46, 4.6, 12.3, 3.7], [53, 5.8, 10.6, 2.5], [59.5, 6.6, 8.6, 0.9]]);
    // The three cross-sections lie almost straight above each other, from 5 to 10 m high, which
    // makes an upright fin. The tailplane from `airliner` reaches 59 × 0.175 = 10.3 m from the
    // middle, so at 8.5 m the fin stands inside its tip. There the tailplane is about 7.1 m high,
    // and the fin extends both above and below it. A change of `span` or `depth` moves the
    // tailplane but not this fin.
    wings(mesh, livery, [[58.4, 5, 8.4, 3.2, 0.07], [58, 7, 8.5, 3.8, 0.08], [59.4, 10, 8.5, 2.4, 0.07]]);
  },
  finRoot: 10,
  morePaint: drawOutline('<path d="M5.6,5.6 C8.4,6.6 10,9 10.6,12.6"/>', 0.06),
};

// biome-ignore format: each line holds measures that belong together
export const airliners: Readonly<Record<string, Aircraft>> = {
  AL001: airliner({ ...a300, length: 46.66, height: 15.8, span: 43, wingAt: 14.2, wheels: { ...a300.wheels, at: 22 }, doors: [0.13, 0.8], scheme: wave(coral, amber, cream) }),
  AL002: airliner(a320),
  AL003: airliner({ ...a320, span: 34.6, tip: 'sharklet', engines: [[3.4, 1.32, 4.7, 5.75]], scheme: colouredTail(teal, amber, '#f3f3f6', mint), engineColour: teal }),
  AL004: airliner({ ...a320, length: 44.51, wingAt: 16.4, wheels: { ...a320.wheels, at: 22.1 }, doors: [0.12, 0.34, 0.63, 0.82], scheme: colouredBelly(rose, amber) }),
  AL005: airliner(a330),
  AL006: airliner({ ...a330, span: 62, tip: 'curved', mask: true, longNacelles: false, engines: [[5.6, 1.74, 7.1, 9.37]], scheme: wave(teal, mint), engineColour: teal }),
  AL007: airliner({ ...a350, length: 73.79, wingAt: 25.8, wheels: { at: 38.2, radius: 0.7, count: 6, track: 5.3 }, scheme: colouredTail('#34508c', coral, '#f3f3f6', amber) }),
  AL008: airliner(a350),
  AL009: airliner(beluga),
  AL010: airliner(a300),
  AL011: airliner({ ...b737, tip: 'split', engines: [[3.5, 1.2, 4.4, 4.83]], scheme: wave('#3d6a9a', coral), engineColour: '#3d6a9a' }),
  AL012: airliner(jumbo),
  AL014: airliner({ ...b777, length: 73.86, wingAt: 26.2, wheels: { ...b777.wheels, at: 37.4 }, doors: [0.082, 0.24, 0.42, 0.64, 0.85], scheme: ribbon(navy, amber) }),
  AL015: airliner({ ...b777, length: 62.81, span: 56.6, height: 17.02, width: 5.77, depth: 5.94, belly: 2.1, nose: 'smooth', wingAt: 20.8, root: 12, sweep: 15.2, tip: 'raked', engines: [[5.4, 1.72, 6.8, 9.9]], wheels: { at: 31.8, radius: 0.68, count: 4, track: 4.9 }, scheme: wave(navy, mint) }),
  AL016: airliner({ ...a330, cargo: true, doors: [0.1], scheme: twoTone('#f3f3f6', '#8a4a42', amber) }),
  AL017: airliner({ ...a330, length: 58.82, height: 17.39, wingAt: 18.8, wheels: { ...a330.wheels, at: 29.2 }, doors: [0.108, 0.29, 0.82], scheme: colouredBelly(plum, coral) }),
  AL018: airliner({ ...a300, cargo: true, doors: [0.115], scheme: colouredTail(plum, amber, '#f3f3f6', coral) }),
  AL019: airliner({ ...jumbo, cargo: true, doors: [0.13], upperDeck: [9.4, 13, 7.72], scheme: colouredBelly('#a8443c', amber) }),
  AL020: airliner({ ...a350, scheme: colouredBelly(coral, amber, cream), engineColour: coral }),
  AL021: airliner(a380),
  AL022: airliner(b737),
  AL023: airliner({ ...b737, cargo: true, doors: [0.115], scheme: twoTone('#f3f3f6', navy, coral) }),
  AL028: airliner(md11),
  AL029: airliner({ ...md11, cargo: true, doors: [0.09], scheme: colouredBelly('#5d76a4', amber) }),
  AL030: airliner(b777),
  AL031: airliner({ ...b777, cargo: true, tip: 'raked', doors: [0.095], scheme: wave(rose, amber) }),
};
