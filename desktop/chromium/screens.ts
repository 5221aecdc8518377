/** Finds the screen that shows the window, and the window's position on it. */
import type { Size } from '../desktop.ts';

interface Corner {
  readonly left: number;
  readonly top: number;
}

export type Bounds = Corner & Size;

export interface Screen {
  readonly isPrimary: boolean;
  /** The part of the screen that is free for windows, for example without the taskbar. */
  readonly availLeft: number;
  readonly availTop: number;
  readonly availWidth: number;
  readonly availHeight: number;
}

/** The height in pixels that is left free for the title bar on Linux, where the browser doesn't know the real height. */
export const assumedTitleBarHeight = 40;

const shared = (from: number, length: number, otherFrom: number, otherLength: number): number =>
  Math.max(0, Math.min(from + length, otherFrom + otherLength) - Math.max(from, otherFrom));

const visibleArea = ({ left, top, width, height }: Bounds, { availLeft, availTop, availWidth, availHeight }: Screen): number =>
  shared(left, width, availLeft, availWidth) * shared(top, height, availTop, availHeight);

/** Returns the screen that shows most of the window, or undefined when none shows any of it. */
export const findScreen = (screens: readonly Screen[], window: Bounds): Screen | undefined => {
  const areas = screens.map((screen) => visibleArea(window, screen));
  const largest = Math.max(...areas);
  return largest > 0 ? screens[areas.indexOf(largest)] : undefined;
};

/** Returns the screen of the first visible window, or the primary screen if no window is visible. */
export const chooseScreen = (screens: readonly Screen[], ...windows: readonly Bounds[]): Screen => {
  const [seenOn] = windows.flatMap((window) => findScreen(screens, window) ?? []);
  const screen = seenOn ?? screens.find(({ isPrimary }) => isPrimary) ?? screens[0];
  if (!screen) throw new Error('NO_SCREEN');
  return screen;
};

/**
 * Returns the position for the window's top left corner at which the whole window is visible. It is as near to `wanted` as
 * possible. Without `wanted`, the window is centred.
 */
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
