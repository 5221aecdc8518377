/** Aeroplanes for aprons and hangars. Their noses point to the viewer, and their wheels stand on the ground. */
import { addVectors, type Material, type Model, type Point } from '../light/sceneModel.ts';
import { ball, box, curvedSurface, cylinder, lathedShape, tube } from '../light/sceneShapes.ts';
import { palette } from '../palette.ts';

/** A cross-section of a body: its distance behind the nose, half its width, and its lower and upper edge above the ground. */
type Cut = readonly [behind: number, halfWidth: number, bottom: number, top: number];

/**
 * Describes the wing, the tailplane and the fin alike, so that `wingRings` can shape the three of
 * them.
 */
interface Wing {
  /** Where the wing's leading edge meets the middle of the body: `behind` the nose, and at this `height` above the ground. */
  readonly behind: number;
  readonly height: number;
  /**
   * The distance from tip to tip. `wingRings` builds one half of it for each side.
   */
  readonly span: number;
  /**
   * The depth of the wing from its leading to its trailing edge at the middle of the body. `tip`
   * is the same at the end, and the depth changes evenly between them.
   */
  readonly root: number;
  readonly tip: number;
  /** How far the wing's tip is behind the root. `rise` is how far it is above the root. */
  readonly sweep: number;
  readonly rise: number;
  /**
   * A share of the wing's depth, 0.12 if left out. The profile covers 0.85 of it, so a root of
   * 1.62 is about 0.165 thick.
   */
  readonly thickness?: number;
}

/**
 * Points in here are [x, y, behind], where the third number counts backward from the nose.
 * `aeroplane` turns them into the model's coordinates. The object is plain data and is not changed
 * when it is drawn.
 */
export interface Aeroplane {
  /**
   * Must be in order from nose to tail, because `cutAt` looks for the first cut at or behind a
   * distance. The last cut also gives the length of the aeroplane.
   */
  readonly body: readonly Cut[];
  readonly wing: Wing;
  readonly tail: Wing;
  /** The upright fin. Its `span` is its height. */
  readonly fin: Wing;
  readonly propellers?: readonly { readonly at: Point; readonly radius: number; readonly blades: number }[];
  /** The engines with their casings. `at` is the middle of the front. */
  readonly engines?: readonly { readonly at: Point; readonly length: number; readonly radius: number; readonly jet: boolean }[];
  /**
   * `at` is the middle of the wheel, and `from` is where its leg meets the aeroplane.
   */
  readonly wheels: readonly { readonly at: Point; readonly radius: number; readonly from: Point }[];
  /**
   * SVG that covers the unrolled body. x goes from the nose (0) to the tail (1000). y goes from the belly (0) up one side to the
   * roof (200), and down the other side (400).
   */
  readonly livery: string;
  readonly colour: string;
  /**
   * Without this the fin has the colour of the rest.
   */
  readonly finColour?: string;
  /**
   * Give the struts of the side with positive x. The other side is mirrored from them.
   */
  readonly struts?: readonly (readonly [Point, Point])[];
}

const rubber: Material = { colour: '#24262c' };
const metal: Material = { colour: '#9aa1ad', gloss: 0.25, blur: 0.25 };
const dark: Material = { colour: '#2b2f3a', gloss: 0.05, blur: 0.3 };

/**
 * Adds the aeroplane to the model around the current origin: first the body, then wings,
 * tailplane, tip lights, fin, propellers, engines, wheels and struts. The origin is on the ground
 * below the middle of its length, so a `turn` in the caller's `put` spins it about that point.
 */
export const aeroplane = (model: Model, plane: Aeroplane): void => {
  const paint: Material = { colour: plane.colour, gloss: 0.06, blur: 0.08 };
  // Has the same colour, gloss and blur as `paint`, so that the body matches the wings. The matrix
  // moves a point (x, y) of the livery to (y, 1000 - x): (250, 100) lands at (100, 750). The nose
  // is therefore at the bottom edge and the belly at the left one.
  const skin: Material = {
    colour: plane.colour,
    gloss: 0.06,
    blur: 0.08,
    // The picture's width goes around the body, so the drawing is turned on its side.
    picture: `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="2000" viewBox="0 0 400 1000">
      <g transform="matrix(0 -1 1 0 0 1000)"><rect width="1000" height="400" fill="${plane.colour}"/>${plane.livery}</g></svg>`,
  };
  const length = plane.body.at(-1)?.[0] ?? 0;
  const middle = length / 2;
  // Turns a distance behind the nose into z, with the nose toward positive z. For the trainer, 8.1
  // long, the middle is 4.05: the first cut at 0.18 gets z = 3.87 and the tail gets -4.05. Points
  // must pass through here exactly once.
  const place = ([x, y, behind]: Point): Point => [x, y, middle - behind];

  curvedSurface(
    model,
    skin,
    bodyRings(plane.body, length).map((ring) => ring.map(place)),
    true,
  );
  for (const side of [-1, 1]) {
    curvedSurface(
      model,
      paint,
      wingRings(plane.wing, side).map((ring) => ring.map(place)),
      true,
    );
    curvedSurface(
      model,
      paint,
      wingRings(plane.tail, side).map((ring) => ring.map(place)),
      true,
    );
    const { wing } = plane;
    // The light sits at the end of the wing, 30 percent of the tip's depth behind its leading
    // edge. For the trainer that is x = 5.5, y = 2.36 and 2.69 behind the nose.
    const tip: Point = [side * (wing.span / 2), wing.height + wing.rise, wing.behind + wing.sweep + wing.tip * 0.3];
    // The nose points to the viewer, so positive x is the aeroplane's left side. That side carries
    // the red light and the right side the green one, as on real aircraft.
    ball(model, { colour: side > 0 ? '#ff5a48' : '#5dff9a', glow: ['lamps', 4] }, place(tip), 0.05, 5);
  }
  // The fin is one half of a wing, set upright. `wingRings` reaches out by half the span, so the
  // span is doubled first. The height is 0 because the real one is added after the axes are
  // swapped.
  const upright = wingRings({ ...plane.fin, span: plane.fin.span * 2, height: 0 }, 1);
  const finPaint = plane.finColour ? { ...paint, colour: plane.finColour } : paint;
  // The ring's x, its way out along the wing, becomes the height, and its y, the thickness, goes
  // sideways. The airliner's fin thus reaches from 5.2 to 11.6. A `rise` other than 0 would make
  // the fin lean to one side.
  curvedSurface(
    model,
    finPaint,
    upright.map((ring) => ring.map(([x, y, behind]) => place([y, plane.fin.height + x, behind]))),
    true,
  );

  for (const { at, radius, blades } of plane.propellers ?? [])
    model.put({ x: place(at)[0], y: at[1], z: place(at)[2] }, () => {
      // The blades are spread evenly around the hub, and the extra 24 degrees keep them from
      // standing exactly upright. Two blades are at 24 and 204 degrees. The inner `turn` twists a
      // blade about its own length before the outer `roll` swings it into place.
      for (let blade = 0; blade < blades; blade++)
        model.put({ roll: (360 / blades) * blade + 24 }, () =>
          model.put({ turn: 18 }, () => box(model, dark, [0, 0.06, 0.06], [radius * 0.13, radius, 0.015], 0.007)),
        );
      // The spinner's outline is given as pairs of radius and height. Leaning it by 90 degrees
      // makes its tip point forward instead of up.
      model.put({ lean: 90 }, () =>
        lathedShape(
          model,
          metal,
          [0, 0, 0],
          [
            [radius * 0.17, 0],
            [radius * 0.16, radius * 0.1],
            [radius * 0.1, radius * 0.24],
            [0, radius * 0.32],
          ],
        ),
      );
    });
  for (const engine of plane.engines ?? []) addEngine(model, engine, place, paint);
  for (const { at, radius, from } of plane.wheels) {
    // The roll lays the cylinders' axis across the aeroplane, so that the wheel can run forward.
    // `place` leaves x and y alone, so just z needs it here.
    model.put({ x: at[0], y: at[1], z: place(at)[2], roll: 90 }, () => {
      cylinder(model, rubber, [0, -radius * 0.22, 0], radius, radius * 0.44, 18);
      // The hub is wider than the tyre by 2 percent of the radius on each side. Otherwise its
      // faces would coincide with the tyre's and not show clearly.
      cylinder(model, metal, [0, -radius * 0.24, 0], radius * 0.5, radius * 0.48, 12);
    });
    // The leg is added outside the wheel's `put`, because its two ends are already in the
    // aeroplane's coordinates.
    tube(model, metal, [place(at), place(from)], radius * 0.16);
  }
  for (const [from, to] of plane.struts ?? [])
    for (const side of [-1, 1])
      tube(
        model,
        paint,
        [from, to].map(([x, y, behind]) => place([x * side, y, behind])),
        0.035,
      );
};

/**
 * Adds one engine as surfaces made of circles around its axis. Each casing is closed or open
 * according to its outline, and a jet also gets an inlet, a fan hub and an exhaust cone.
 */
const addEngine = (
  model: Model,
  engine: NonNullable<Aeroplane['engines']>[number],
  place: (at: Point) => Point,
  paint: Material,
): void => {
  const { at, length, radius, jet } = engine;
  // Returns a circle of 20 points at a distance behind the engine's front. `share` is the part of
  // the engine's radius, and 0 draws the circle together to a point. The circle starts at the
  // bottom, as the rings of the body do.
  const ring = (behind: number, share: number): Point[] =>
    Array.from({ length: 20 }, (_, step) => {
      const angle = (step / 20) * Math.PI * 2;
      return place(addVectors(at, [Math.sin(angle) * radius * share, -Math.cos(angle) * radius * share, behind]));
    });
  // Pairs of a share of the length and a share of the radius. The jet's outline starts slightly
  // inside, comes forward to the front edge and then goes outward, which rounds the lip. The other
  // outline nearly closes at both ends. An airliner's casing is widest at 1.06 * 1.08 = 1.14.
  const outline = jet
    ? [
        [0.02, 0.86],
        [0, 0.93],
        [0.03, 1],
        [0.3, 1.06],
        [0.7, 0.92],
        [1, 0.62],
      ]
    : [
        [0, 0.3],
        [0.02, 0.62],
        [0.2, 0.95],
        [0.5, 1],
        [0.8, 0.7],
        [1, 0.05],
      ];
  curvedSurface(
    model,
    paint,
    outline.map(([behind = 0, share = 0]) => ring(behind * length, share)),
    true,
  );
  if (!jet) return;
  // The bright lip of the inlet. It begins where the casing has its front edge, at a share of
  // 0.93.
  curvedSurface(model, metal, [ring(0, 0.93), ring(0.06 * length, 0.84)], true);
  // The dark duct runs back to 22 percent of the length. The last circle has no radius, so it
  // closes the duct with a flat wall and one cannot look through the engine.
  curvedSurface(model, dark, [ring(0.02 * length, 0.86), ring(0.22 * length, 0.82), ring(0.22 * length, 0)], true);
  // The hub starts as a point near the front and widens until it meets the wall that closes the
  // duct.
  curvedSurface(model, metal, [ring(0.02 * length, 0), ring(0.12 * length, 0.2), ring(0.22 * length, 0.24)], true);
  // The cone begins inside the casing, so its open front edge is hidden, and ends in a point at
  // 1.25 times the length. For the airliner's engine that is 5.4 behind its front, while the
  // casing ends at 4.3.
  curvedSurface(model, dark, [ring(0.9 * length, 0.6), ring(1.12 * length, 0.3), ring(1.25 * length, 0)], true);
};

/**
 * Returns rings of points around the body, which form its surface. There are more rings than `cuts`, so that the body bends
 * smoothly.
 */
const bodyRings = (cuts: readonly Cut[], length: number): Point[][] => {
  const rings = 48;
  // The last point of a ring does not repeat the first one. They are 1/28 of a turn apart.
  const sides = 28;
  return Array.from({ length: rings + 1 }, (_, index) => {
    // The body need not start at 0. The trainer's first cut is at 0.18, close behind its propeller
    // at 0.2.
    const start = cuts[0]?.[0] ?? 0;
    // The rings are closer together at the nose, where the body bends most.
    const behind = start + (length - start) * (index / rings) ** 1.5;
    const [, halfWidth, bottom, top] = cutAt(cuts, behind);
    return Array.from({ length: sides }, (_, side) => {
      // Angle 0 is at the belly, a quarter turn is the side with positive x, and half a turn is
      // the roof. The livery's y from 0 to 400 depends on this start and direction.
      const angle = (side / sides) * Math.PI * 2;
      // The body is a little squarer than an ellipse.
      const squared = (value: number): number => Math.sign(value) * Math.abs(value) ** 0.85;
      // For a cut with bottom 0.76 and top 1.66, side 0 gives 0.76, side 7 gives the middle, 1.21,
      // and side 14 gives 1.66. `squared` takes the sign apart because a negative number to the
      // power of 0.85 is NaN. It moves 0.707 out to 0.745.
      const up = (bottom + top) / 2 - (squared(Math.cos(angle)) * (top - bottom)) / 2;
      return [squared(Math.sin(angle)) * halfWidth, up, behind];
    });
  });
};

/** Returns the cross-section at a distance behind the nose, interpolated smoothly between the given cross-sections. */
const cutAt = (cuts: readonly Cut[], behind: number): Cut => {
  // The index of the cut that ends the stretch. At the nose the search finds index 0, which has no
  // cut before it, so 1 is the least: the stretch then goes from the first cut to the second.
  const next = Math.max(
    1,
    cuts.findIndex(([at]) => at >= behind),
  );
  // p1 and p2 enclose the distance, and p0 and p3 are their outer neighbours, needed for the
  // slopes. At the ends of the body the limits repeat the first or the last cut instead of reading
  // outside the array.
  const [p0, p1, p2, p3] = [next - 2, next - 1, next, next + 1].map((at) => cuts[Math.max(0, Math.min(cuts.length - 1, at))]) as [
    Cut,
    Cut,
    Cut,
    Cut,
  ];
  // The share of the way from p1 to p2. Halfway between cuts at 0.34 and 1 it is 0.5. The `|| 1`
  // here and below avoids a division by zero when two cuts have the same distance.
  const t = Math.min(1, (behind - p1[0]) / (p2[0] - p1[0] || 1));
  return [0, 1, 2, 3].map((figure) => {
    const [a, b, c, d] = [p0, p1, p2, p3].map((cut) => cut[figure] ?? 0) as [number, number, number, number];
    // The slope at p1, taken from the cuts on both sides of it and scaled to the length of this
    // stretch. `after` is the same for p2. Neighbouring stretches use the same slope at the cut
    // they share, so the body has no kink there.
    const before = ((c - a) / (p2[0] - p0[0] || 1)) * (p2[0] - p1[0]);
    const after = ((d - b) / (p3[0] - p1[0] || 1)) * (p2[0] - p1[0]);
    // Gives b for t = 0 and c for t = 1, so the body passes through the given cuts. The trainer's
    // half width at 1.3, between 0.52 and 0.56, becomes 0.544. Equal cuts do not ensure a straight
    // stretch: between the airliner's two cuts of 1.97 the half width swells to about 2.02,
    // because the slopes at both ends are not 0.
    return b * (1 - t) ** 2 * (1 + 2 * t) + before * t * (1 - t) ** 2 + c * t * t * (3 - 2 * t) - after * t * t * (1 - t);
  }) as unknown as Cut;
};

/**
 * The outline of a wing's section as [along, up]: from the leading edge over the top to the
 * trailing edge, then back underneath. `along` is a share of the depth, and `up` is a share of the
 * thickness. The top is higher than the bottom is low, which gives the wing its curve.
 */
const profile = [
  [0, 0],
  [0.02, 0.25],
  [0.12, 0.47],
  [0.32, 0.55],
  [0.65, 0.34],
  [1, 0.02],
  [0.65, -0.14],
  [0.32, -0.28],
  [0.12, -0.3],
  [0.02, -0.17],
] as const;

/**
 * Returns six sections of one half of a wing, from the middle of the body to the tip. `side` is 1
 * or -1 and mirrors x. Halfway out, the airliner's wing is at x = 8.875 and y = 3.45, its leading
 * edge is 15.9 behind the nose, and its depth is 4.3.
 */
const wingRings = ({ behind, height, span, root, tip, sweep, rise, thickness = 0.12 }: Wing, side: number): Point[][] =>
  [0, 0.25, 0.5, 0.75, 0.97, 1].map((share) => {
    const chord = root + (tip - root) * share;
    // The last section is a tenth as thick and sits slightly farther back. Together with the one
    // at 0.97 it rounds off the tip, which would otherwise end in a blunt cut.
    const thick = chord * thickness * (share === 1 ? 0.1 : 1);
    return profile.map(
      ([along, up]): Point => [
        (side * span * share) / 2,
        height + rise * share + up * thick,
        behind + sweep * share + along * chord + (share === 1 ? chord * 0.03 : 0),
      ],
    );
  });

const glass = '#25324c';

/** A high-winged trainer with four seats. */
export const trainerPlane = (stripe: string = palette.coral): Aeroplane => ({
  colour: '#efe9df',
  body: [
    [0.18, 0.02, 1.22, 1.26],
    [0.2, 0.3, 0.96, 1.5],
    [0.34, 0.44, 0.86, 1.58],
    [1, 0.52, 0.76, 1.66],
    [1.6, 0.56, 0.7, 1.72],
    [2.25, 0.57, 0.68, 2.2],
    [3.7, 0.54, 0.74, 2.2],
    [4.7, 0.38, 0.94, 1.98],
    [6.2, 0.2, 1.16, 1.74],
    [8.1, 0.05, 1.38, 1.6],
  ],
  wing: { behind: 2.1, height: 2.2, span: 11, root: 1.62, tip: 1.12, sweep: 0.25, rise: 0.16 },
  tail: { behind: 6.9, height: 1.5, span: 3.4, root: 1, tip: 0.7, sweep: 0.25, rise: 0, thickness: 0.08 },
  fin: { behind: 6.3, height: 1.5, span: 1.35, root: 1.5, tip: 0.75, sweep: 0.95, rise: 0, thickness: 0.07 },
  propellers: [{ at: [0, 1.24, 0.2], radius: 0.95, blades: 2 }],
  wheels: [
    { at: [0, 0.22, 0.85], radius: 0.2, from: [0, 0.9, 0.7] },
    { at: [-1.25, 0.24, 3], radius: 0.24, from: [-0.4, 0.85, 2.7] },
    { at: [1.25, 0.24, 3], radius: 0.24, from: [0.4, 0.85, 2.7] },
  ],
  struts: [
    [
      [0.5, 0.8, 2.5],
      [2.7, 2.2, 2.75],
    ],
  ],
  livery: `
    <path d="M0 95 H1000 V125 Q500 118 0 112Z M0 305 H1000 V275 Q500 282 0 288Z" fill="${stripe}"/>
    <path d="M0 90 H1000 V86 H0Z M0 310 H1000 V314 H0Z" fill="${palette.navy}"/>
    <path d="M196 158 L276 166 L276 234 L196 242Z" fill="${glass}"/>
    <g fill="${glass}"><path d="M232 140 Q234 133 242 133 H325 Q332 133 332 140 V152 Q332 157 325 157 H250Z"/><path d="M345 133 H430 Q445 140 455 157 H345Z"/>
    <path d="M232 260 Q234 267 242 267 H325 Q332 267 332 260 V248 Q332 243 325 243 H250Z"/><path d="M345 267 H430 Q445 260 455 243 H345Z"/></g>
    <path d="M228 95 V160 M338 95 V160 M228 305 V240 M338 305 V240" stroke="#b9b3a8" stroke-width="1.2"/>`,
});

/** A low-winged turboprop with two engines, for eight passengers. */
export const twinTurboprop = (stripe: string = palette.teal): Aeroplane => ({
  colour: '#f1ede6',
  body: [
    [0, 0.02, 1.42, 1.46],
    [0.06, 0.16, 1.3, 1.58],
    [0.9, 0.5, 1.05, 1.92],
    [2, 0.66, 0.98, 2.2],
    [2.9, 0.72, 0.95, 2.58],
    [6.6, 0.72, 0.95, 2.6],
    [8.6, 0.52, 1.2, 2.48],
    [11.6, 0.16, 1.72, 2.2],
    [13, 0.03, 1.95, 2.08],
  ],
  wing: { behind: 4.4, height: 1.18, span: 16.2, root: 2.3, tip: 1.05, sweep: 0.55, rise: 0.75 },
  tail: { behind: 11.6, height: 4.15, span: 5.4, root: 1.25, tip: 0.85, sweep: 0.5, rise: 0, thickness: 0.08 },
  fin: { behind: 10.1, height: 2.2, span: 1.98, root: 2.3, tip: 1.4, sweep: 1.5, rise: 0, thickness: 0.08 },
  engines: [-2.5, 2.5].map((x) => ({ at: [x, 1.62, 2.7] as const, length: 3.6, radius: 0.42, jet: false })),
  propellers: [-2.5, 2.5].map((x) => ({ at: [x, 1.62, 2.62] as const, radius: 1.2, blades: 4 })),
  wheels: [
    { at: [0, 0.28, 1.6], radius: 0.26, from: [0, 1.2, 1.7] },
    { at: [-2.5, 0.34, 5.6], radius: 0.32, from: [-2.5, 1.4, 5.4] },
    { at: [2.5, 0.34, 5.6], radius: 0.32, from: [2.5, 1.4, 5.4] },
  ],
  livery: `
    <path d="M0 112 C250 110 500 118 1000 150 V172 C600 138 300 128 0 128Z M0 288 C250 290 500 282 1000 250 V228 C600 262 300 272 0 272Z" fill="${stripe}"/>
    <path d="M0 106 C250 104 500 112 1000 143 V147 C500 116 250 108 0 110Z M0 294 C250 296 500 288 1000 257 V253 C500 284 250 292 0 290Z" fill="${palette.navy}"/>
    <path d="M172 170 L222 176 L222 224 L172 230Z M176 165 L226 170 L228 148 L196 146Z M176 235 L226 230 L228 252 L196 254Z" fill="${glass}"/>
    <g fill="${glass}">${[258, 312, 366, 420, 474, 528].map((x) => `<rect x="${x}" y="136" width="26" height="17" rx="8"/><rect x="${x}" y="247" width="26" height="17" rx="8"/>`).join('')}</g>
    <path d="M568 90 V160 H612 V90Z M568 310 V240 H612 V310Z" fill="none" stroke="#b9b3a8" stroke-width="1.5"/>`,
});

/** A business jet with its engines at the tail. */
export const businessJet = (stripe: string = palette.navy): Aeroplane => ({
  colour: '#f3f0ea',
  body: [
    [0, 0.02, 1.5, 1.54],
    [0.08, 0.2, 1.34, 1.66],
    [1.1, 0.62, 1.02, 2.05],
    [2.3, 0.84, 0.9, 2.5],
    [3.3, 0.9, 0.88, 2.78],
    [9.5, 0.9, 0.88, 2.78],
    [12.2, 0.66, 1.2, 2.74],
    [15.6, 0.2, 2.0, 2.6],
    [16.9, 0.04, 2.36, 2.5],
  ],
  wing: { behind: 6.6, height: 1.06, span: 17.2, root: 3.3, tip: 1.05, sweep: 3.1, rise: 0.62, thickness: 0.1 },
  tail: { behind: 15.9, height: 5.25, span: 6, root: 1.5, tip: 0.8, sweep: 1.3, rise: 0, thickness: 0.08 },
  fin: { behind: 12.7, height: 2.5, span: 2.8, root: 3.2, tip: 1.9, sweep: 2.9, rise: 0, thickness: 0.08 },
  engines: [-1.65, 1.65].map((x) => ({ at: [x, 2.5, 10.6] as const, length: 3.1, radius: 0.56, jet: true })),
  wheels: [
    { at: [0, 0.3, 2.3], radius: 0.26, from: [0, 1.2, 2.4] },
    { at: [-1.5, 0.36, 8.9], radius: 0.34, from: [-1.3, 1.1, 8.7] },
    { at: [1.5, 0.36, 8.9], radius: 0.34, from: [1.3, 1.1, 8.7] },
  ],
  livery: `
    <path d="M0 120 C300 112 640 118 1000 172 V190 C640 134 300 122 0 126Z M0 280 C300 288 640 282 1000 228 V210 C640 266 300 278 0 274Z" fill="${stripe}"/>
    <path d="M0 112 C300 105 640 110 1000 160 V164 C640 114 300 109 0 116Z M0 288 C300 295 640 290 1000 240 V236 C640 286 300 291 0 284Z" fill="${palette.amber}"/>
    <path d="M146 172 L188 178 L188 222 L146 228Z M148 167 L190 173 L196 150 L164 148Z M148 233 L190 227 L196 250 L164 252Z" fill="${glass}"/>
    <g fill="${glass}">${[278, 326, 374, 422, 470, 518, 566].map((x) => `<rect x="${x}" y="136" width="22" height="17" rx="8"/><rect x="${x}" y="247" width="22" height="17" rx="8"/>`).join('')}</g>
    <path d="M214 92 V162 H250 V92Z M214 308 V238 H250 V308Z" fill="none" stroke="#b9b3a8" stroke-width="1.5"/>`,
});

/** A narrow-bodied airliner for 180 passengers. */
export const airliner = (stripe: string = palette.navy, accent: string = palette.amber): Aeroplane => {
  // Places of the windows along the livery, from 158 to 770 in steps of 13.6, which lies between
  // the two doors drawn below. The filter leaves out the one at 470.8, because it is less than 8
  // from 470, so 45 remain on each side.
  const windows = Array.from({ length: 46 }, (_, index) => 158 + index * 13.6).filter((x) => Math.abs(x - 470) > 8);
  return {
    colour: '#f4f1ec',
    finColour: stripe,
    body: [
      [0, 0.05, 3.1, 3.2],
      [0.15, 0.5, 2.65, 3.65],
      [1.6, 1.35, 1.95, 4.7],
      [3.6, 1.85, 1.62, 5.55],
      [5.6, 1.97, 1.55, 5.66],
      [24, 1.97, 1.55, 5.66],
      [30, 1.55, 2.3, 5.62],
      [35.4, 0.6, 3.9, 5.4],
      [37.5, 0.16, 4.75, 5.2],
    ],
    wing: { behind: 11.6, height: 2.5, span: 35.5, root: 7, tip: 1.6, sweep: 8.6, rise: 1.9, thickness: 0.11 },
    tail: { behind: 31.6, height: 4.75, span: 12.6, root: 3.9, tip: 1.4, sweep: 3.6, rise: 0.7, thickness: 0.09 },
    fin: { behind: 29, height: 5.2, span: 6.4, root: 6.2, tip: 2.1, sweep: 5.2, rise: 0, thickness: 0.09 },
    engines: [-5.8, 5.8].map((x) => ({ at: [x, 1.72, 10.6] as const, length: 4.3, radius: 1.08, jet: true })),
    wheels: [
      { at: [-0.25, 0.42, 4.6], radius: 0.4, from: [0, 2, 4.9] },
      { at: [0.25, 0.42, 4.6], radius: 0.4, from: [0, 2, 4.9] },
      { at: [-3.5, 0.58, 17.4], radius: 0.56, from: [-3.6, 2.5, 17] },
      { at: [-4.2, 0.58, 17.4], radius: 0.56, from: [-3.6, 2.5, 17] },
      { at: [3.5, 0.58, 17.4], radius: 0.56, from: [3.6, 2.5, 17] },
      { at: [4.2, 0.58, 17.4], radius: 0.56, from: [3.6, 2.5, 17] },
    ],
    livery: `
      <path d="M0 0 H1000 V112 C800 96 500 84 0 92Z M0 400 H1000 V288 C800 304 500 316 0 308Z" fill="#cfd3da"/>
      <path d="M640 86 C760 90 850 104 1000 200 C850 296 760 310 640 314 L690 400 H1000 V0 H690Z" fill="${stripe}"/>
      <path d="M622 84 C750 90 850 108 985 200 C850 292 750 310 622 316 L640 316 C760 308 850 292 1000 200 C850 108 760 92 640 84Z" fill="${accent}"/>
      <path d="M66 166 L86 176 L86 224 L66 234Z M68 162 L88 172 L99 152 L80 144Z M68 238 L88 228 L99 248 L80 256Z" fill="${glass}"/>
      <g fill="${glass}">${windows.map((x) => `<rect x="${x.toFixed(1)}" y="128" width="5.4" height="11" rx="2.6"/><rect x="${x.toFixed(1)}" y="261" width="5.4" height="11" rx="2.6"/>`).join('')}</g>
      <path d="M128 92 V150 H148 V92Z M128 308 V250 H148 V308Z M790 108 V150 H806 V108Z M790 292 V250 H806 V292Z" fill="none" stroke="#a9adb5" stroke-width="1.4"/>`,
  };
};
