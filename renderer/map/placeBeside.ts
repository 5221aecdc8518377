/** Pixels. */
interface Size {
  readonly width: number;
  readonly height: number;
}

/** Between the point and what stands on its right, or on its left. */
export interface Gap {
  readonly right: number;
  readonly left: number;
}

const MARGIN = 8;

/** On the right of a point while there is room, and always within the map. */
export const placeBeside = (at: { readonly x: number; readonly y: number }, box: Size, map: Size, gap: Gap) => {
  const onRight = at.x + gap.right;
  const lowest = map.height - box.height - MARGIN;
  return {
    left: onRight + box.width > map.width ? at.x - box.width - gap.left : onRight,
    top: Math.max(MARGIN, Math.min(at.y - box.height / 2, lowest)),
  };
};
