/** The icons of the social networks on which the player can share the card of a new employee. */
import { createSvgDrawing, type Drawing } from '../drawing.ts';

/**
 * The lines are white on a transparent ground, so the icon needs a coloured surface behind it. A
 * path can override the inherited stroke, as `threads` does with its thinner line.
 */
const sign = (content: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="#fff" stroke-width="2.6" stroke-linecap="round" stroke-linejoin="round">${content}</svg>\n`;

/**
 * The keys become the names of the SVG files, so renaming one also moves its drawing.
 */
const signs = {
  x: sign('<path d="M5 5L19 19M19 5L5 19"/>'),
  facebook: sign('<path d="M16.500 4H15C12.500 4 11 5.500 11 8V21M7.500 12H15.500"/>'),
  threads: sign(
    '<path stroke-width="2.1" d="M18.500 8.500C17.500 5 15 3.500 12 3.500C7.500 3.500 5 6.500 5 12S7.500 20.500 12 20.500C16 20.500 18.500 18.500 18.500 15.800C18.500 12.800 15.500 11.500 12.500 11.500C10.300 11.500 9 12.600 9 14.100S10.300 16.500 12 16.500C14.500 16.500 15.300 14.800 15.300 12.500C15.300 9.800 14 8.300 12 8.300C10.800 8.300 9.900 8.700 9.300 9.600"/>',
  ),
};

export const socialNetworkDrawings: readonly Drawing[] = Object.entries(signs).map(([name, svg]) =>
  createSvgDrawing(`images/icons/social/${name}.svg`, svg),
);
