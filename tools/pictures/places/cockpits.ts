/** The view from four cockpits in flight. The height 0 is about that of the pilot's eyes. */

import type { Scene } from '../light/sceneAndCamera.ts';
import { type Material, Model, type Point } from '../light/sceneModel.ts';
import { ball, box, curvedSurface, cylinder, lathedShape, rectangle, tube } from '../light/sceneShapes.ts';
import { dialPanel, glassPanel } from '../things/cockpitInstruments.ts';
import { chromeMaterial, mattBlack, satinFinish } from '../things/furniture.ts';

interface Cockpit {
  /** Half the cockpit's width. */
  readonly half: number;
  readonly picture: string;
  readonly trim: string;
  readonly levers: readonly string[];
  readonly below: 'land' | 'clouds';
  /** Where posts stand between the front windows, as distances from the middle. */
  readonly posts: readonly number[];
  readonly nose?: string;
  readonly isLarge: boolean;
}

const cockpits = {
  single: {
    half: 0.66,
    picture: dialPanel(1),
    trim: '#8d8378',
    levers: ['#22262e', '#c8463a'],
    below: 'land',
    posts: [0],
    nose: '#efe9df',
    isLarge: false,
  },
  multi: {
    half: 0.74,
    picture: dialPanel(2),
    trim: '#7f858c',
    levers: ['#22262e', '#22262e', '#3f6d9a', '#3f6d9a', '#c8463a', '#c8463a'],
    below: 'land',
    posts: [0],
    nose: '#f1ede6',
    isLarge: false,
  },
  jet: {
    half: 0.86,
    picture: glassPanel(3),
    trim: '#8a8178',
    levers: ['#d9d2c2', '#d9d2c2'],
    below: 'clouds',
    posts: [0],
    isLarge: true,
  },
  airline: {
    half: 1.05,
    picture: glassPanel(5),
    trim: '#7d8794',
    levers: ['#d9d2c2', '#d9d2c2', '#8a909c'],
    below: 'clouds',
    posts: [-0.02, 0.02],
    isLarge: true,
  },
} as const satisfies Record<string, Cockpit>;

type CockpitKind = keyof typeof cockpits;

const yoke = (model: Model, x: number, isLarge: boolean): void => {
  const grip = mattBlack;
  const size = isLarge ? 1.15 : 1;
  model.put({ x, y: -0.5, z: -0.56, lean: -12, scale: size }, () => {
    tube(
      model,
      chromeMaterial,
      [
        [0, -0.02, -0.26],
        [0, 0, 0],
      ],
      0.016,
    );
    tube(
      model,
      grip,
      [
        [-0.15, 0.12, 0.01],
        [-0.165, 0.05, 0.015],
        [-0.13, -0.01, 0.01],
        [-0.04, -0.03, 0],
        [0.04, -0.03, 0],
        [0.13, -0.01, 0.01],
        [0.165, 0.05, 0.015],
        [0.15, 0.12, 0.01],
      ],
      0.016,
      9,
    );
    box(model, grip, [0, -0.055, 0], [0.12, 0.06, 0.03], 0.012);
    for (const side of [-1, 1]) ball(model, satinFinish('#c8463a'), [side * 0.148, 0.125, 0.012], 0.012, 6);
  });
};

export const cockpit = (kind: CockpitKind): Scene => {
  const { half, picture, trim, levers, below, posts, isLarge, ...rest }: Cockpit = cockpits[kind];
  const model = new Model();
  const lining: Material = { colour: trim, pattern: { kind: 'carpet', size: 0.3, strength: 0.12 } };
  const shield: Material = { colour: '#3a3d46', pattern: { kind: 'carpet', size: 0.15, strength: 0.25 } };
  const dash = -0.2;
  const front = -0.78;

  // The instrument panel leans back under the glare shield, which bends over it.
  model.put({ y: dash - 0.02, z: front, lean: -12 }, () => {
    rectangle(
      model,
      { colour: '#2c3037', picture, glow: ['screens', isLarge ? 1.8 : 0.9] },
      [-half * 0.98, -0.46, 0],
      [half * 1.96, 0, 0],
      [0, 0.46, 0],
    );
    box(model, lining, [0, -0.7, -0.02], [half * 2.2, 0.26, 0.04], 0.01);
  });
  const lip = (z: number, up: number, wide: number): Point[] =>
    Array.from({ length: 25 }, (_, step) => {
      const share = (step / 24) * 2 - 1;
      return [share * half * wide, dash + up - share * share * 0.05, z - (1 - share * share) * 0.05];
    });
  curvedSurface(model, shield, [
    lip(front - 0.55, 0.02, 1.1),
    lip(front - 0.1, 0.05, 1.12),
    lip(front + 0.07, 0.035, 1.12),
    lip(front + 0.085, 0.01, 1.12),
    lip(front + 0.06, -0.005, 1.12),
  ]);

  // The window posts rise from the glare shield to the roof, which bends down at the sides.
  const roofHeight = isLarge ? 0.42 : 0.36;
  const base = (x: number): Point => [
    x * 1.1,
    dash + 0.02 - Math.abs(x / half) ** 2 * 0.05,
    front - 0.42 + Math.abs(x / half) ** 2 * 0.32,
  ];
  const crown = (x: number): Point => [
    x * 0.92,
    roofHeight - Math.abs(x / half) ** 2 * 0.06,
    front + 0.16 + Math.abs(x / half) ** 2 * 0.26,
  ];
  const thick = isLarge ? 0.04 : 0.022;
  for (const x of [...posts, -half, half]) tube(model, lining, [base(x), crown(x)], thick, 8);
  if (kind === 'airline') for (const x of [-0.52, 0.52]) tube(model, lining, [base(x), crown(x)], thick * 0.8, 8);
  const places = Array.from({ length: 21 }, (_, step) => ((step / 20) * 2 - 1) * half);
  curvedSurface(model, lining, [
    places.map(crown),
    places.map((x) => {
      const [cx, cy, cz] = crown(x);
      return [cx, cy + 0.03, cz + 0.06];
    }),
    places.map((x) => [x * 1.05, roofHeight + 0.1 - Math.abs(x / half) ** 4 * 0.1, 0.9]),
  ]);
  for (const side of [-1, 1]) {
    const door = side * (half + 0.03);
    curvedSurface(model, lining, [
      [
        [door, -1.2, -1.1],
        [door, -1.2, 1],
      ],
      [
        [door, -0.26, -1.1],
        [door, -0.26, 1],
      ],
    ]);
    tube(
      model,
      lining,
      [
        [door, -0.26, -1.1],
        [door, -0.26, 1],
      ],
      0.025,
      8,
    );
    tube(
      model,
      lining,
      [
        [door * 0.99, -0.26, -0.12],
        [side * half * 0.94, roofHeight, 0.02],
      ],
      thick * 1.1,
      8,
    );
  }
  box(model, lining, [0, -1.3, 1], [half * 2.4, 2.2, 0.05]);
  box(model, satinFinish('#4a4a50'), [0, -1.3, 0], [half * 2.4, 0.05, 2.4]);

  for (const x of [-half * 0.52, half * 0.52]) yoke(model, x, isLarge);
  // The levers for power, propeller and mixture, between the seats.
  box(model, satinFinish('#50555f'), [0, -0.86, -0.5], [0.1 + levers.length * 0.045, 0.3, 0.34], 0.02);
  for (const [index, colour] of levers.entries()) {
    const x = (index - (levers.length - 1) / 2) * 0.045;
    tube(
      model,
      chromeMaterial,
      [
        [x, -0.57, -0.46],
        [x, -0.45, -0.43 + (index % 2) * 0.01],
      ],
      0.006,
      6,
    );
    ball(model, satinFinish(colour), [x, -0.44, -0.425 + (index % 2) * 0.01], [0.018, 0.022, 0.018], 8);
  }
  if (!isLarge) {
    // A compass on the middle post.
    box(model, mattBlack, [0, 0.2, front - 0.02], [0.085, 0.07, 0.06], 0.02);
    rectangle(model, { colour: '#cfc8b8', glow: ['lamps', 0.4] }, [-0.03, 0.215, front + 0.012], [0.06, 0, 0], [0, 0.035, 0]);
  } else {
    for (let row = 0; row < 3; row++)
      for (let knob = 0; knob < 9; knob++)
        box(
          model,
          satinFinish(knob % 4 ? '#d9d2c2' : '#c8463a'),
          [(knob - 4) * 0.06, roofHeight + 0.035, -0.4 + row * 0.09],
          [0.016, 0.025, 0.016],
          0.004,
        );
  }
  if (rest.nose) {
    const nose = { colour: rest.nose, gloss: 0.06, blur: 0.08, outdoors: true } as const;
    const ring = (z: number, wide: number, top: number): Point[] =>
      Array.from({ length: 15 }, (_, step) => {
        const angle = (step / 14) * Math.PI;
        return [Math.cos(angle) * wide, top - 0.5 + Math.sin(angle) ** 0.8 * 0.5, z];
      });
    curvedSurface(model, nose, [
      ring(front - 0.45, 0.6, dash + 0.01),
      ring(-1.8, 0.54, dash - 0.06),
      ring(-2.2, 0.4, dash - 0.14),
      ring(-2.3, 0.2, dash - 0.26),
    ]);
    if (kind === 'single')
      model.put({ y: dash - 0.42, z: -2.25, lean: -90 }, () =>
        lathedShape(
          model,
          satinFinish('#c8654f'),
          [0, 0, 0],
          [
            [0.17, 0],
            [0.13, 0.16],
            [0, 0.28],
          ],
          18,
        ),
      );
    else
      for (const side of [-1, 1]) {
        ball(model, nose, [side * 2.5, -0.62, -1.4], [0.42, 0.42, 1.4], 14);
        model.put({ x: side * 2.5, y: -0.62, z: -2.75, lean: -90 }, () =>
          lathedShape(
            model,
            satinFinish('#3a4050'),
            [0, 0, 0],
            [
              [0.2, 0],
              [0.14, 0.2],
              [0, 0.34],
            ],
            18,
          ),
        );
      }
  }
  // Dim lamps for the map and the panel.
  cylinder(model, mattBlack, [0, roofHeight + 0.02, 0.1], 0.02, 0.03, 10);
  model.lamp({ of: 'lamps', at: [0, roofHeight - 0.04, 0.1], radius: 0.03, strength: 0.09, colour: '#ffc890' });
  model.lamp({
    of: 'screens',
    at: [0, dash - 0.16, front + 0.3],
    radius: 0.1,
    strength: isLarge ? 0.03 : 0.012,
    colour: '#a9c8ff',
  });

  model.opening({ corner: [-half, dash + 0.05, front - 0.3], across: [half * 2, 0, 0], up: [0, roofHeight - dash - 0.05, 0.42] });
  for (const side of [-1, 1])
    model.opening({ corner: [side * (half + 0.05), -0.24, -0.9], across: [0, 0, 1.7], up: [0, roofHeight + 0.2, 0] });
  return {
    model,
    camera: { from: [0, 0.03, isLarge ? 0.5 : 0.42], toward: [0, -0.13, -0.7], angle: isLarge ? 80 : 76 },
    highSun: [0.5, 0.5, 0.7],
    lowSun: [0.36, 0.13, -0.92],
    below,
  };
};
