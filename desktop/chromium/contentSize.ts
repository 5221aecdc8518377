/** Keeps the page's area in its shape and on the screen. */
import type { Size } from '../desktop.ts';

export interface SizeRules {
  /** What the page is made for. */
  readonly minimumSize: Size;
  /** Width by height. */
  readonly aspectRatio: number;
}

// On a display with a fractional scale no window has exactly the size it was given.
const tolerance = 4;

/** The window's smallest size on a screen that leaves so much room. */
const findSmallest = (room: Size, { minimumSize, aspectRatio }: SizeRules): Size => {
  if (room.width >= minimumSize.width && room.height >= minimumSize.height) return minimumSize;
  const width = Math.floor(Math.min(room.width, room.height * aspectRatio));
  return { width, height: Math.round(width / aspectRatio) };
};

/** Gives `size` itself when it is allowed. Else the edge that moved further since `before` decides; what doesn't fit into `room` shrinks. */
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

/** Where the page doesn't fit it is shown smaller, not cut off. */
export const choosePageScale = ({ width, height }: Size, { minimumSize }: SizeRules): number =>
  Math.min(1, width / minimumSize.width, height / minimumSize.height);
