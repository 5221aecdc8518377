/** Business and regional jets. */
import { type Aircraft, drawOutline, drawPolygon, drawRoundedRectangle } from './aircraftShapeAndPaint.ts';
import { livery, steel, white } from './finishes.ts';
import { fanEngine, leg } from './machinery.ts';
import { arrow, colouredBelly, colouredTail, ribbon, twoTone, wave } from './paintwork.ts';
import { body, wing, wings } from './parts.ts';
import { type RearEngineJetMeasures, rearEngineJet } from './rearEngineJet.ts';

/**
 * The paint schemes write these strings unchanged into SVG `fill` attributes, so a replacement
 * must be a colour that SVG understands.
 */
const navy = '#405a9c';
const amber = '#f4a950';
const teal = '#2f7f86';
const mint = '#8fc9b9';
const coral = '#e8785a';
const plum = '#7c4f8e';
const sand = '#d9bd94';
const cream = '#fbf1e0';

// biome-ignore format: each line holds measures that belong together
const crj: RearEngineJetMeasures = {
  length: 32.3, span: 22.6, height: 7.57, width: 2.69, depth: 2.69, belly: 1.05,
  wingAt: 13.1, root: 5.1, sweep: 5.6, tip: 'winglet', engine: [23.4, 2.75, 3.9, 0.72],
  noseWheel: 3.4, wheels: { at: 17.9, radius: 0.42, track: 2, count: 2 }, finRoot: 4, finSweep: 2.7, tailSpan: 8.5,
  door: 4.3, windows: [6.2, 22.6, 0.79, 0.28, 0.36], scheme: colouredTail(teal, amber, '#f3f3f6', mint),
};

/** A jet with a single engine on its roof, and a tail shaped like a V. */
// biome-ignore format: each line holds measures that belong together
const visionJet = (): Aircraft => {
  // `height` also serves as the fin's top in the paint scheme. The tail tips reach 3.25, just
  // below it.
  const [length, height] = [9.42, 3.32];
  // The lowest and highest points of the body, used both for its ring at x = 2.9 and for the
  // paint. The scheme places its curves by the difference, 1.58: the lower colour starts at the
  // nose at 0.72 + 1.58 * 0.3 = 1.194.
  const [belly, roof] = [0.72, 2.3];
  return {
    length,
    height,
    // Parts with the `livery` finish show the drawing in `paint`, so a change of shape here can
    // require a change there.
    build: (mesh) => {
      // The roof climbs from 1.72 at x = 1.5 to 2.3 at x = 2.9, and the slanted front pane in
      // `glass` lies just under that slope. Move both together.
      body(mesh, livery, [[0, 1.15, 1.15, 0.01], [0.7, 0.86, 1.5, 0.42], [1.5, 0.76, 1.72, 0.63], [2.2, 0.73, 2.12, 0.75], [2.9, belly, roof, 0.78], [4.6, 0.74, 2.28, 0.77], [6.2, 0.98, 2.0, 0.55], [8, 1.36, 1.76, 0.26], [9, 1.52, 1.66, 0.06]]);
      // The last section bends the tip upward: it rises 0.12 over 0.28 of span, while the wing
      // before it rises only 0.38 over 5.2.
      wings(mesh, white, [[4, 0.92, 0.4, 1.75, 0.15], [4.25, 1.3, 5.6, 0.85, 0.12], [4.45, 1.42, 5.88, 0.6, 0.1]]);
      // The two halves of the V. Height grows by 1.65 while z grows by 1.6, which is a slope of
      // about 45 degrees.
      wings(mesh, livery, [[7.5, 1.6, 0.15, 1.35, 0.1], [8.45, 3.25, 1.75, 0.75, 0.09]]);
      // Two small fins that point down and outward: height falls from 1.35 to 0.85 as z grows.
      wings(mesh, white, [[7.9, 1.35, 0.1, 0.75, 0.09], [8.25, 0.85, 0.62, 0.42, 0.08]]);
      // The casing runs from x = 5.25 to 7.75. Its underside is at 2.62 - 0.4 = 2.22, which leaves
      // a gap above the sloping roof.
      fanEngine(mesh, [5.25, 2.62, 0], 2.5, 0.4, { long: true });
      // The strut that fills this gap. It starts at 2.05, inside the body, and ends at 2.4, inside
      // the casing, so neither end shows.
      wing(mesh, livery, [[5.1, 2.05, 0, 2.3, 0.26], [5.45, 2.4, 0, 1.8, 0.24]]);
      // With z = 0, `leg` builds a single nose leg. Its upper end, at 0.85, lies inside the body,
      // whose underside is near 0.75 there.
      leg(mesh, 1.75, 0, 0.2, [1.85, 0.85, 0], { finish: steel });
      // With z other than 0, `leg` mirrors the leg to the other side. The upper end leans inward
      // to z = 1.45 and meets the wing, which is about 1.0 high there.
      leg(mesh, 4.95, 1.55, 0.25, [4.85, 1.02, 1.45], { finish: steel });
    },
    paint: `${colouredBelly('#3d4a75', coral)({ length, belly, roof, fin: height })}${drawOutline(drawRoundedRectangle(2.62, 0.98, 0.95, 1.08, 0.16), 0.024)}`,
    glass: drawPolygon([1.62, 1.72], [2.26, 2.1], [2.42, 1.66], [1.9, 1.56]) + drawRoundedRectangle(2.78, 1.56, 0.62, 0.42, 0.13) + drawRoundedRectangle(3.62, 1.56, 0.56, 0.42, 0.16) + drawRoundedRectangle(4.34, 1.57, 0.4, 0.36, 0.15),
  };
};

/** A jet whose engines are mounted on top of the wings. */
// biome-ignore format: each line holds measures that belong together
const hondaJet = (): Aircraft => {
  // No `engine` measures are given here, unlike for the other jets in this table; `more` adds the
  // engines instead.
  const base = rearEngineJet({
    length: 12.99, span: 12.12, height: 4.54, width: 1.52, depth: 1.66, belly: 0.74, nose: 1.12,
    wingAt: 6.1, root: 2.1, sweep: 0.9, tip: 'winglet',
    noseWheel: 2.1, wheels: { at: 7.3, radius: 0.27, track: 1.6, count: 1 }, finRoot: 2.1, finSweep: 1.5, tailSpan: 4.2,
    door: 3.55, windows: [4.5, 7.2, 0.7, 0.42, 0.34], windowHeight: 0.58, scheme: wave('#b8443f', sand),
    more: (mesh) => {
      // `fanEngine` and `wing` get one position per call, so the sign of z places the parts on
      // each side; 1 is the left.
      for (const side of [1, -1]) {
        // The casing's inner edge is 1.75 - 0.36 = 1.39 from the middle. The body is only 0.76
        // wide on each side, so the engine stands clear of it.
        fanEngine(mesh, [7.15, 2.02, 1.75 * side], 2.3, 0.36, { long: true });
        // The pylon under the engine shares its z. Its top, at 1.8, is above the casing's
        // underside at 2.02 - 0.36 = 1.66, so the two parts overlap without a gap.
        wing(mesh, white, [[7.2, 1, 1.75 * side, 1.25, 0.14], [7.7, 1.8, 1.75 * side, 1.3, 0.12]]);
      }
    },
  });
  return base;
};

// biome-ignore format: each line holds measures that belong together
export const jets: Readonly<Record<string, Aircraft>> = {
  JT001: visionJet(),
  JT002: hondaJet(),
  JT003: rearEngineJet({
    length: 16.26, span: 15.1, height: 4.69, width: 1.62, depth: 1.72, belly: 0.78, nose: 1.22,
    wingAt: 6.9, root: 2.6, sweep: 1.5, engine: [10.2, 2.12, 2.5, 0.44],
    noseWheel: 2.4, wheels: { at: 8.6, radius: 0.28, track: 2, count: 1 }, finRoot: 2.5, finSweep: 1.8, tailSpan: 6.2,
    door: 3.9, windows: [5, 9.6, 0.78, 0.42, 0.32], windowHeight: 0.6, scheme: arrow(navy, amber),
  }),
  JT004: rearEngineJet({
    length: 22.04, span: 19.1, height: 5.84, width: 1.83, depth: 1.95, belly: 0.82, nose: 1.25,
    wingAt: 8.9, root: 5, sweep: 5.2, engine: [14.4, 2.5, 4, 0.74], engineColour: '#31343f',
    noseWheel: 2.9, wheels: { at: 12.3, radius: 0.33, track: 1.6, count: 2 }, finRoot: 3.8, finSweep: 2.7, tailSpan: 8,
    door: 4.6, windows: [5.9, 12.8, 0.85, 0.4, 0.3], windowHeight: 0.6, scheme: twoTone('#f3f3f6', '#31343f', amber),
  }),
  JT005: rearEngineJet({
    length: 22.3, span: 20.5, height: 5.92, width: 2.11, depth: 2.2, belly: 0.86, nose: 1.15,
    wingAt: 9.2, root: 4.5, sweep: 4.2, tip: 'winglet', engine: [14.8, 2.7, 3.6, 0.68],
    noseWheel: 2.9, wheels: { at: 12.3, radius: 0.35, track: 1.7, count: 2 }, finRoot: 3.7, finSweep: 2.6, tailSpan: 8.2,
    door: 4.4, windows: [5.9, 13.4, 0.92, 0.46, 0.36], windowHeight: 0.58, scheme: wave('#5a6a8a', sand, cream),
  }),
  JT006: rearEngineJet({
    length: 16.85, span: 16.6, height: 5.3, width: 1.7, depth: 1.83, belly: 0.92, nose: 1.16,
    wingAt: 7.2, root: 2.9, sweep: 1.4, tip: 'winglet', engine: [10.4, 2.5, 2.5, 0.5],
    noseWheel: 2.5, wheels: { at: 8.9, radius: 0.3, track: 1.6, count: 2 }, finRoot: 2.9, finSweep: 1.9, tailSpan: 6.4,
    door: 3.5, windows: [4.6, 9.6, 0.82, 0.42, 0.34], windowHeight: 0.6, scheme: colouredBelly('#a8443c', '#f0c060'),
  }),
  JT007: rearEngineJet({
    length: 30.3, span: 28.1, height: 7.8, width: 2.69, depth: 2.69, belly: 1, nose: 1,
    wingAt: 11.6, root: 6.6, sweep: 7.6, tip: 'winglet', engine: [19.9, 2.95, 4.6, 0.82],
    noseWheel: 3.3, wheels: { at: 16.8, radius: 0.44, track: 1.9, count: 2 }, finRoot: 4.6, finSweep: 3.1, tailSpan: 9.7,
    door: 4.3, windows: [6.2, 18.6, 0.9, 0.42, 0.46], windowHeight: 0.54, scheme: arrow('#3f5690', sand, cream),
  }),

  AL024: rearEngineJet({ ...crj, scheme: colouredBelly('#34508c', coral) }),
  AL025: rearEngineJet(crj),
  AL026: rearEngineJet({ ...crj, length: 36.4, span: 24.3, wingAt: 15.3, engine: [27.4, 2.75, 3.9, 0.72], wheels: { ...crj.wheels, at: 20.3 }, windows: [6.2, 26.6, 0.79, 0.28, 0.36], scheme: wave(plum, coral) }),
  AL027: rearEngineJet({ ...crj, length: 39.1, span: 25.6, wingAt: 16.8, engine: [30.1, 2.75, 3.9, 0.72], wheels: { ...crj.wheels, at: 21.9 }, windows: [6.2, 29.4, 0.79, 0.28, 0.36], scheme: ribbon('#a8443c', amber) }),
};
