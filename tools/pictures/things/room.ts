/** Walls with windows, and what is seen through them. */
import type { Material, Model } from '../light/sceneModel.ts';
import { box } from '../light/sceneShapes.ts';
import { type Aeroplane, aeroplane } from './aeroplane.ts';
import { apron, lampPost, windsock } from './airfield.ts';
import { hangar } from './buildings.ts';
import { grass } from './materials.ts';
import { fir, tree } from './plants.ts';

interface Window {
  /** The middle of the window. */
  readonly x: number;
  readonly width: number;
  /** How many panes are side by side. */
  readonly panes?: number;
}

/** A wall from left to right at the back of a room. All its windows are at the same height. */
export const windowWall = (
  model: Model,
  wall: Material,
  frame: Material,
  {
    left,
    right,
    height,
    z,
    sill,
    head,
    windows,
  }: {
    readonly left: number;
    readonly right: number;
    readonly height: number;
    readonly z: number;
    readonly sill: number;
    readonly head: number;
    readonly windows: readonly Window[];
  },
): void => {
  const thick = 0.16;
  const piece = (from: number, to: number, low: number, high: number) =>
    box(model, wall, [(from + to) / 2, low, z - thick / 2], [to - from, high - low, thick]);
  piece(left, right, 0, sill);
  piece(left, right, head, height);
  let from = left;
  for (const { x, width, panes = 2 } of windows) {
    piece(from, x - width / 2, sill, head);
    from = x + width / 2;
    model.opening({ corner: [x - width / 2, sill, z - thick - 0.02], across: [width, 0, 0], up: [0, head - sill, 0] });
    for (const side of [-1, 1]) box(model, frame, [x + (side * width) / 2, sill, z - 0.06], [0.06, head - sill, 0.1], 0.008);
    for (const up of [sill, head - 0.05]) box(model, frame, [x, up, z - 0.06], [width, 0.05, 0.1], 0.008);
    for (let pane = 1; pane < panes; pane++)
      box(model, frame, [x - width / 2 + (pane * width) / panes, sill, z - 0.07], [0.035, head - sill, 0.05], 0.006);
    box(model, frame, [x, sill - 0.03, z + 0.04], [width + 0.12, 0.03, 0.2], 0.008);
  }
  piece(from, right, sill, head);
};

interface Room {
  readonly left: number;
  readonly right: number;
  readonly back: number;
  /** Where the wall behind the viewer stands. */
  readonly front: number;
  readonly height: number;
  readonly wall: Material;
  /** The material of both side walls, and of the wall behind the viewer. */
  readonly sides: Material;
  readonly floor: Material;
  readonly ceiling: Material;
  readonly frame: Material;
  readonly sill: number;
  readonly head: number;
  readonly windows: readonly Window[];
}

/** Floor, ceiling and four walls, with windows in the one that the viewer looks at. */
export const room = (
  model: Model,
  { left, right, back, front, height, wall, sides, floor, ceiling, frame, sill, head, windows }: Room,
): void => {
  const [width, depth, x, z] = [right - left, front - back, (left + right) / 2, (front + back) / 2];
  box(model, floor, [x, -0.1, z], [width, 0.1, depth]);
  box(model, ceiling, [x, height, z], [width + 1, 0.1, depth + 1]);
  for (const at of [left - 0.08, right + 0.08]) box(model, sides, [at, 0, z], [0.16, height, depth]);
  box(model, sides, [x, 0, front + 0.1], [width, height, 0.2]);
  windowWall(model, wall, frame, { left, right, height, z: back, sill, head, windows });
};

/** Adds the airfield that is seen through the windows. Its ground is `below` metres under the floor. */
export const airfieldOutside = (model: Model, below: number, plane: Aeroplane, hasHangar: boolean): void =>
  model.put({ y: -below, isOutdoors: true }, () => {
    box(model, grass, [0, -1, -1000], [5000, 1, 1990]);
    apron(model, [0, 0, -14 - (plane.body.at(-1)?.[0] ?? 8) * 1.2], 90, 6 + (plane.body.at(-1)?.[0] ?? 8) * 1.8);
    // Large aeroplanes stand farther away.
    const length = plane.body.at(-1)?.[0] ?? 8;
    model.put({ x: -3 - length * 0.25, z: -10 - length * 1.35, turn: 52 }, () => aeroplane(model, plane));
    if (hasHangar)
      model.put({ x: 17, z: -52, turn: -16 }, () =>
        hangar(model, { width: 17, depth: 12, height: 7, colour: '#93a3a8', roof: '#6d5a5e', open: 0.6 }),
      );
    lampPost(model, [-1.5, 0, -30], 7, 12);
    windsock(model, [4, 0, -60], 7);
    for (let index = 0; index < 26; index++) {
      const x = -230 + index * 18.4 + ((index * 37) % 7);
      const z = -170 - ((index * 71) % 60);
      if (index % 3 === 0) fir(model, [x, 0, z], 11 + ((index * 29) % 6), index);
      else tree(model, [x, 0, z], 9 + ((index * 31) % 5), index, 5);
    }
  });
