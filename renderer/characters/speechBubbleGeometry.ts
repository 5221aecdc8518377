/** A rectangle in layout pixels, measured from the screen's top left corner. */
export interface Rectangle {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

/** Limits `value` to the range from `min` to `max`. If `max` is smaller than `min`, returns `min`. */
export const clamp = (value: number, min: number, max: number): number => Math.max(min, Math.min(value, Math.max(min, max)));

const sharedLength = (start: number, length: number, otherStart: number, otherLength: number): number =>
  Math.max(0, Math.min(start + length, otherStart + otherLength) - Math.max(start, otherStart));

/** Returns the area where the two rectangles overlap. */
export const rectOverlap = (a: Rectangle, b: Rectangle): number =>
  sharedLength(a.left, a.width, b.left, b.width) * sharedLength(a.top, a.height, b.top, b.height);
