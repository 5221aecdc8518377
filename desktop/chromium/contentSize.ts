/** Chooses the size of the area that shows the page. The area keeps the page's aspect ratio, and fits on the screen. */
import type { Size } from '../desktop.ts';

export interface SizeRules {
  /** The smallest size that the page is made for. */
  readonly minimumSize: Size;
  /** Width divided by height. */
  readonly aspectRatio: number;
}

// A size that is this many pixels off is still allowed, because on a display with a fractional scale, windows don't get exactly
// the size that was asked for.
const tolerance = 4;

/** Returns the smallest size allowed for the page's area: `minimumSize`, or less where the screen has no room for that. */
const findSmallest = (room: Size, { minimumSize, aspectRatio }: SizeRules): Size => {
  if (room.width >= minimumSize.width && room.height >= minimumSize.height) return minimumSize;
  const width = Math.floor(Math.min(room.width, room.height * aspectRatio));
  return { width, height: Math.round(width / aspectRatio) };
};

/**
 * Returns `size` itself when it is allowed. Otherwise the dimension that has changed more since `before` is kept if possible, and
 * the other one is computed from the aspect ratio.
 */
export const chooseAllowedSize = (size: Size, before: Size, room: Size, rules: SizeRules): Size => {
  const { aspectRatio } = rules;
  const smallest = findSmallest(room, rules);
  const isAllowed =
    Math.abs(size.height * aspectRatio - size.width) <= tolerance &&
    size.width > smallest.width - tolerance &&
    size.height > smallest.height - tolerance &&
    size.width < room.width + tolerance &&
    size.height < room.height + tolerance;
  if (isAllowed) return size;
  const movedAside = Math.abs(size.width - before.width);
  const movedDown = Math.abs(size.height - before.height) * aspectRatio;
  const wanted = movedAside >= movedDown ? size.width : size.height * aspectRatio;
  const width = Math.max(smallest.width, Math.min(wanted, room.width, room.height * aspectRatio));
  return { width: Math.round(width), height: Math.max(smallest.height, Math.round(width / aspectRatio)) };
};

/**
 * Returns the scale at which the page is shown. It is less than 1 when the window is too small for the page, which would
 * otherwise be cut off.
 */
export const choosePageScale = ({ width, height }: Size, { minimumSize }: SizeRules): number =>
  Math.min(1, width / minimumSize.width, height / minimumSize.height);
