/** Computes where the list of people for a seat opens: below the seat's button, or above it where there is more room. */

export interface ChooserPosition {
  readonly left: number;
  /** Only one of `top` and `bottom` is set. */
  readonly top?: number;
  readonly bottom?: number;
  readonly maxHeight: number;
}

const MARGIN = 12;
/** The height in pixels that the list leaves free at the window's lower edge. */
const DOCK = 96;
const GAP = 6;
export const CHOOSER_WIDTH = 260;
const HIGHEST = 300;

type Edges = Pick<DOMRect, 'top' | 'bottom' | 'left'>;

export const findChooserPositionFromEdges = (
  button: Edges,
  screen: { readonly width: number; readonly height: number },
): ChooserPosition => {
  const below = screen.height - DOCK - MARGIN - button.bottom;
  const above = button.top - MARGIN;
  const left = Math.min(button.left, screen.width - CHOOSER_WIDTH - MARGIN);
  const opensBelow = below >= HIGHEST || below >= above;
  const maxHeight = Math.min(HIGHEST, (opensBelow ? below : above) - GAP);
  return opensBelow
    ? { left, maxHeight, top: button.bottom + GAP }
    : { left, maxHeight, bottom: screen.height - button.top + GAP };
};

/**
 * Computes the position of the list for this button. Large windows enlarge dialogs by a CSS zoom, so all lengths are divided by
 * that zoom.
 */
export const findChooserPositionForButton = (button: HTMLElement): ChooserPosition => {
  const zoom = button.currentCSSZoom;
  const { top, bottom, left } = button.getBoundingClientRect();
  const edges = { top: top / zoom, bottom: bottom / zoom, left: left / zoom };
  return findChooserPositionFromEdges(edges, { width: window.innerWidth / zoom, height: window.innerHeight / zoom });
};
