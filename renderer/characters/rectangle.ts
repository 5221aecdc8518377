/** In layout pixels of the screen, from its top left corner. */
export interface Rectangle {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

/** The minimum wins over a smaller maximum. */
export const clamp = (value: number, min: number, max: number): number => Math.max(min, Math.min(value, Math.max(min, max)));

const sharedLength = (start: number, length: number, otherStart: number, otherLength: number): number =>
  Math.max(0, Math.min(start + length, otherStart + otherLength) - Math.max(start, otherStart));

/** The area that both cover. */
export const rectOverlap = (a: Rectangle, b: Rectangle): number =>
  sharedLength(a.left, a.width, b.left, b.width) * sharedLength(a.top, a.height, b.top, b.height);
