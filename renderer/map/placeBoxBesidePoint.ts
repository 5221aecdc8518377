/** The size of the map, or of a box on it, in pixels. */
interface Size {
  readonly width: number;
  readonly height: number;
}

/** The distance in pixels between a point on the map and the box beside it, for each side on which the box can be shown. */
export interface Gap {
  readonly right: number;
  readonly left: number;
}

const MARGIN = 8;

/** Places the box to the right of the point, or to its left when there is no room. */
export const placeBoxBesidePoint = (at: { readonly x: number; readonly y: number }, box: Size, map: Size, gap: Gap) => {
  const onRight = at.x + gap.right;
  const lowest = map.height - box.height - MARGIN;
  return {
    left: onRight + box.width > map.width ? at.x - box.width - gap.left : onRight,
    top: Math.max(MARGIN, Math.min(at.y - box.height / 2, lowest)),
  };
};
