/** The icons of the coupons. Each is a ticket whose symbol shows its kind, and whose colour and trim show its grade. */
import type { Drawing } from '../drawing.ts';
import { createTransparentDrawing } from '../light/createTransparentDrawing.ts';
import type { Material, Model, Point } from '../light/sceneModel.ts';
import { ball, box, curvedSurface, cylinder, lathedShape, tube } from '../light/sceneShapes.ts';
import { chromeMaterial, mattBlack, plainFinish, satinFinish } from '../things/furniture.ts';

const gold: Material = { colour: '#e9ae45', gloss: 0.22, blur: 0.12 };

const grades = {
  c: { ticket: '#8ba0b8', trim: satinFinish('#c3cfdd'), sparks: 0 },
  b: { ticket: '#4a90d9', trim: satinFinish('#cfe4fb'), sparks: 0 },
  a: { ticket: '#e67e22', trim: { colour: '#ffe3a6', gloss: 0.15, blur: 0.1 }, sparks: 2 },
  s: { ticket: '#553a7c', trim: gold, sparks: 4 },
} as const;

/** Returns the outline of a ticket, with a notch in the middle of both sides. */
const ticketOutline = (width: number, height: number): [number, number][] => {
  const notch = height * 0.13;
  const bite = (side: number): [number, number][] =>
    Array.from({ length: 9 }, (_, step) => {
      const angle = -Math.PI / 2 + (step / 8) * Math.PI;
      return [side * (width / 2 - Math.cos(angle) * notch), side * Math.sin(angle) * notch];
    });
  return [
    [width / 2, -height / 2],
    ...bite(1),
    [width / 2, height / 2],
    [-width / 2, height / 2],
    ...bite(-1),
    [-width / 2, -height / 2],
  ];
};

/** Adds a plate with this outline. All points of the outline must be visible from its middle. */
const slab = (
  model: Model,
  material: Material,
  outline: readonly (readonly [number, number])[],
  front: number,
  thickness: number,
): void => {
  const [before, behind] = [front, front - thickness].map((z) => outline.map(([x, y]): Point => [x, y, z])) as [Point[], Point[]];
  for (const [line, middle] of [
    [before, front],
    [behind, front - thickness],
  ] as const)
    for (const [index, point] of line.entries())
      model.triangle(material, [[0, 0, middle], point, line[(index + 1) % line.length] as Point]);
  for (const [index, point] of before.entries()) {
    const next = (index + 1) % before.length;
    const [a, b, c] = [before[next], behind[next], behind[index]] as [Point, Point, Point];
    model.triangle(material, [point, a, b]);
    model.triangle(material, [point, b, c]);
  }
};

const star = (points: number, outer: number, inner: number): [number, number][] =>
  Array.from({ length: points * 2 }, (_, corner) => {
    const angle = (corner / points) * Math.PI;
    const radius = corner % 2 ? inner : outer;
    return [Math.sin(angle) * radius, Math.cos(angle) * radius];
  });

const experience = (model: Model): void => {
  slab(model, gold, star(5, 0.29, 0.135), 0.1, 0.08);
  for (const step of [0, 1])
    for (const side of [-1, 1])
      model.put({ x: 0.27 + side * 0.055, y: -0.17 + step * 0.11, z: 0.13, roll: side * -38 }, () =>
        box(model, satinFinish('#3fae7a'), [0, -0.03, 0], [0.16, 0.06, 0.05], 0.012),
      );
};

const spanner = (model: Model): void =>
  model.put({ roll: 42, z: 0.07 }, () => {
    box(model, chromeMaterial, [0, -0.24, 0], [0.085, 0.44, 0.05], 0.016);
    for (const [y, turn] of [
      [0.25, 0],
      [-0.27, 180],
    ] as const)
      model.put({ y, roll: turn }, () => {
        const jaw: [number, number][] = Array.from({ length: 15 }, (_, step) => {
          const angle = 0.5 + (step / 14) * (Math.PI * 2 - 1);
          return [Math.sin(angle) * 0.115, Math.cos(angle) * 0.115];
        });
        slab(model, chromeMaterial, [...jaw, [-0.045, 0.02], [0.045, 0.02]], 0.03, 0.06);
      });
  });

const smallCoin = (model: Model): void =>
  model.put({ x: 0.24, y: -0.17, z: 0.12, lean: 90 }, () => {
    lathedShape(
      model,
      gold,
      [0, -0.03, 0],
      [
        [0, 0],
        [0.155, 0],
        [0.165, 0.01],
        [0.165, 0.05],
        [0.155, 0.06],
        [0.125, 0.06],
        [0.125, 0.045],
        [0, 0.045],
      ],
      32,
    );
    box(model, satinFinish('#8a5418'), [0, 0.015, 0], [0.035, 0.01, 0.15]);
    for (const [x, z] of [
      [0.014, -0.045],
      [-0.014, 0.045],
      [0, 0],
    ] as const)
      box(model, satinFinish('#8a5418'), [x, 0.015, z], [0.09, 0.01, 0.024]);
  });

const smallClock = (model: Model): void =>
  model.put({ x: 0.24, y: -0.17, z: 0.12 }, () => {
    model.put({ lean: 90 }, () => {
      lathedShape(
        model,
        satinFinish('#34507c'),
        [0, -0.03, 0],
        [
          [0, 0],
          [0.165, 0],
          [0.165, 0.06],
          [0.135, 0.06],
          [0.135, 0.04],
        ],
        32,
      );
      cylinder(model, plainFinish('#fff8ea'), [0, 0, 0], 0.136, 0.012, 32);
    });
    tube(
      model,
      mattBlack,
      [
        [0, 0, 0.022],
        [0, 0.095, 0.022],
      ],
      0.011,
      6,
    );
    tube(
      model,
      mattBlack,
      [
        [0, 0, 0.022],
        [0.06, -0.03, 0.022],
      ],
      0.011,
      6,
    );
  });

const fuel = (model: Model): void => {
  model.put({ x: -0.05, z: 0.06 }, () => {
    const red = satinFinish('#d1543f');
    box(model, red, [0, -0.26, 0], [0.36, 0.44, 0.14], 0.035);
    tube(
      model,
      red,
      [
        [-0.11, 0.17, 0],
        [-0.11, 0.25, 0],
        [0.06, 0.25, 0],
        [0.06, 0.17, 0],
      ],
      0.025,
    );
    tube(
      model,
      mattBlack,
      [
        [0.12, 0.16, 0],
        [0.19, 0.25, 0],
      ],
      0.033,
    );
    const drop = Array.from({ length: 13 }, (_, ring) => {
      const share = ring / 12;
      const radius = 0.085 * Math.sin(Math.PI * share ** 0.72) ** 0.9;
      return Array.from(
        { length: 16 },
        (_, side): Point => [
          Math.sin((side / 8) * Math.PI) * radius,
          -0.17 + share * 0.25,
          0.07 + Math.cos((side / 8) * Math.PI) * radius * 0.5,
        ],
      );
    });
    curvedSurface(model, satinFinish('#ffd98c'), drop, true);
  });
  smallCoin(model);
};

const kinds = {
  xpbooster: experience,
  maintenance_time: (model: Model) => {
    spanner(model);
    smallClock(model);
  },
  maintenance_cost: (model: Model) => {
    spanner(model);
    smallCoin(model);
  },
  fuelcost: fuel,
} as const;

const camera = { from: [0.75, 0.85, 3.6], toward: [0, 0, 0], angle: 18, isTilted: true } as const;

const coupon =
  (emblem: (model: Model) => void, { ticket, trim, sparks }: (typeof grades)[keyof typeof grades]) =>
  (model: Model): void =>
    model.put({ turn: 8, roll: 5 }, () => {
      slab(model, trim, ticketOutline(1.02, 0.74), 0, 0.05);
      slab(model, satinFinish(ticket), ticketOutline(0.94, 0.66), 0.022, 0.03);
      for (let hole = 0; hole < 5; hole++) ball(model, trim, [-0.36, -0.22 + hole * 0.11, 0.024], [0.016, 0.016, 0.006], 6);
      model.put({ x: 0.04, y: 0.02 }, () => emblem(model));
      for (let spark = 0; spark < sparks; spark++) {
        const [x = 0, y = 0, size = 0] =
          [
            [0.42, 0.33, 0.12],
            [-0.44, 0.3, 0.08],
            [-0.4, -0.33, 0.11],
            [0.02, 0.36, 0.07],
          ][spark] ?? [];
        model.put({ x, y, z: 0.08 }, () =>
          slab(model, { colour: '#fff6dc', glow: ['lamps', 0.8] }, star(4, size, size * 0.26), 0, 0.02),
        );
      }
    });

export const couponDrawings: readonly Drawing[] = Object.entries(kinds).flatMap(([kind, emblem]) =>
  Object.entries(grades).map(([name, grade]) =>
    createTransparentDrawing(`images/icons/item/${kind}_${name}.png`, 256, coupon(emblem, grade), camera),
  ),
);
