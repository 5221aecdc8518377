/** Where a seat's list of people opens: below its button, or above it where there is more room. */

export interface ChooserPlace {
  readonly left: number;
  /** One of the two. */
  readonly top?: number;
  readonly bottom?: number;
  readonly maxHeight: number;
}

const MARGIN = 12;
/** What the window keeps free at its lower edge. */
const DOCK = 96;
const GAP = 6;
export const CHOOSER_WIDTH = 260;
const HIGHEST = 300;

type Edges = Pick<DOMRect, 'top' | 'bottom' | 'left'>;

export const findChooserPlace = (button: Edges, screen: { readonly width: number; readonly height: number }): ChooserPlace => {
  const below = screen.height - DOCK - MARGIN - button.bottom;
  const above = button.top - MARGIN;
  const left = Math.min(button.left, screen.width - CHOOSER_WIDTH - MARGIN);
  const opensBelow = below >= HIGHEST || below >= above;
  const maxHeight = Math.min(HIGHEST, (opensBelow ? below : above) - GAP);
  return opensBelow
    ? { left, maxHeight, top: button.bottom + GAP }
    : { left, maxHeight, bottom: screen.height - button.top + GAP };
};

/** Large windows enlarge their dialogs, and with them every length that is given inside. */
export const placeChooser = (button: HTMLElement): ChooserPlace => {
  const zoom = button.currentCSSZoom;
  const { top, bottom, left } = button.getBoundingClientRect();
  const edges = { top: top / zoom, bottom: bottom / zoom, left: left / zoom };
  return findChooserPlace(edges, { width: window.innerWidth / zoom, height: window.innerHeight / zoom });
};
