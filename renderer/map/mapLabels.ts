/** Arranges the names beside aircraft and the codes beside airports, so that none covers another. */
import type { GameMap } from './gameMap.ts';

export interface Label {
  readonly text: string;
  /** The place of the aircraft or airport that the label names, in pixels. */
  readonly point: readonly [x: number, y: number];
  /** The label's usual place, in pixels from `point`. */
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

type Shift = readonly [right: number, down: number];

interface Taken {
  readonly text: string;
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

const overlaps = (a: Taken, b: Taken): boolean =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;

/**
 * If two labels with the same text are nearer to each other than this, in pixels, only one is shown. Otherwise aircraft that
 * leave an airport together would show the same name several times.
 */
const NEAR = 24;
const tellsTheSame = (a: Taken, b: Taken): boolean =>
  a.text === b.text && Math.abs(a.x - b.x) < NEAR && Math.abs(a.y - b.y) < NEAR;

/** Around each aircraft and airport, labels leave a square free. This is the length of its sides in pixels. */
const SIGN = 16;

/**
 * Returns how far each label has to move to a free place around its point. Null hides a label that has no room, or repeats
 * another.
 */
export const findLabelShifts = (labels: readonly Label[]): readonly (Shift | null)[] => {
  const taken: Taken[] = labels.map(({ point: [x, y] }) => ({
    text: '',
    x: x - SIGN / 2,
    y: y - SIGN / 2,
    width: SIGN,
    height: SIGN,
  }));
  return labels.map(({ text, point: [x, y], left, top, width, height }) => {
    const [toLeft, toOtherHeight] = [-2 * left - width, -2 * top - height];
    const corners: readonly Shift[] = [
      [0, 0],
      [0, toOtherHeight],
      [toLeft, 0],
      [toLeft, toOtherHeight],
    ];
    const place = ([right, down]: Shift): Taken => ({ text, x: x + left + right, y: y + top + down, width, height });
    if (taken.some((other) => tellsTheSame(place([0, 0]), other))) return null;
    const free = corners.find((corner) => !taken.some((other) => overlaps(place(corner), other)));
    if (free) taken.push(place(free));
    return free ?? null;
  });
};

const measure = (element: HTMLElement): Label => {
  const { x, y, width, height } = (element.offsetParent ?? element).getBoundingClientRect();
  return {
    text: element.textContent ?? '',
    point: [x + width / 2, y + height / 2],
    left: element.offsetLeft - width / 2,
    top: element.offsetTop - height / 2,
    width: element.offsetWidth,
    height: element.offsetHeight,
  };
};

const waiting = new WeakSet<GameMap>();

/** Arranges the labels before the next frame. Further calls until then have no effect. */
export const arrangeLabels = (map: GameMap): void => {
  if (waiting.has(map)) return;
  waiting.add(map);
  requestAnimationFrame(() => {
    waiting.delete(map);
    const found = map.getCanvasContainer().querySelectorAll<HTMLElement>('.map-aircraft .name, .route-code');
    const elements = [...found];
    const shifts = findLabelShifts(elements.map(measure));
    for (const [index, element] of elements.entries()) {
      const shift = shifts[index];
      element.style.visibility = shift ? '' : 'hidden';
      element.style.translate = shift ? `${shift[0]}px ${shift[1]}px` : '';
    }
  });
};
