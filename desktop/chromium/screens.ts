/** Finds the window's place among the computer's screens. */
import type { Size } from '../desktop.ts';

interface Corner {
  readonly left: number;
  readonly top: number;
}

export type Bounds = Corner & Size;

export interface Screen {
  readonly isPrimary: boolean;
  /** The part that windows may cover. */
  readonly availLeft: number;
  readonly availTop: number;
  readonly availWidth: number;
  readonly availHeight: number;
}

/** On Linux the desktop draws the title bar, and the browser neither counts it nor tells its height. */
export const highestTitleBar = 40;

const shared = (from: number, length: number, otherFrom: number, otherLength: number): number =>
  Math.max(0, Math.min(from + length, otherFrom + otherLength) - Math.max(from, otherFrom));

const visibleArea = ({ left, top, width, height }: Bounds, { availLeft, availTop, availWidth, availHeight }: Screen): number =>
  shared(left, width, availLeft, availWidth) * shared(top, height, availTop, availHeight);

/** The one that shows most of the window; none when it is out of sight. */
export const findScreen = (screens: readonly Screen[], window: Bounds): Screen | undefined => {
  const areas = screens.map((screen) => visibleArea(window, screen));
  const largest = Math.max(...areas);
  return largest > 0 ? screens[areas.indexOf(largest)] : undefined;
};

/** That of the first of these windows that is in sight, else the main one. */
export const chooseScreen = (screens: readonly Screen[], ...windows: readonly Bounds[]): Screen => {
  const [seenOn] = windows.flatMap((window) => findScreen(screens, window) ?? []);
  const screen = seenOn ?? screens.find(({ isPrimary }) => isPrimary) ?? screens[0];
  if (!screen) throw new Error('NO_SCREEN');
  return screen;
};

/** As near to `wanted` as the whole window can be seen, without it in the middle. */
export const placeOnScreen = ({ width, height }: Size, screen: Screen, wanted?: Corner): Corner => {
  const place = (from: number, length: number, taken: number, corner?: number): number => {
    const free = Math.max(0, length - taken);
    return corner === undefined ? from + Math.floor(free / 2) : Math.max(from, Math.min(corner, from + free));
  };
  return {
    left: place(screen.availLeft, screen.availWidth, width, wanted?.left),
    top: place(screen.availTop, screen.availHeight, height, wanted?.top),
  };
};
