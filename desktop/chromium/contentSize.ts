/** Keeps the page's area in its shape. */
import type { Size } from '../desktop.ts';

export interface SizeRules {
  readonly minimumSize: Size;
  /** Width by height. */
  readonly aspectRatio: number;
}

// On a display with a fractional scale no window has exactly the size it was given.
const tolerance = 2;

export const isAllowedSize = ({ width, height }: Size, { minimumSize, aspectRatio }: SizeRules): boolean =>
  Math.abs(height * aspectRatio - width) <= tolerance &&
  width > minimumSize.width - tolerance &&
  height > minimumSize.height - tolerance;

/** The edge that moved further since `before` decides; what doesn't fit into `room` shrinks. */
export const chooseAllowedSize = (size: Size, before: Size, room: Size, { minimumSize, aspectRatio }: SizeRules): Size => {
  const movedAside = Math.abs(size.width - before.width);
  const movedDown = Math.abs(size.height - before.height) * aspectRatio;
  const wanted = movedAside >= movedDown ? size.width : size.height * aspectRatio;
  const width = Math.max(minimumSize.width, Math.min(wanted, room.width, room.height * aspectRatio));
  return { width: Math.round(width), height: Math.max(minimumSize.height, Math.round(width / aspectRatio)) };
};
