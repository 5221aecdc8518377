/**
 * The captain of the aircraft that the player is boarded on, with his words and skills. A layer over the home screen,
 * its direct child: his bubble keeps clear of the panels that stand beside it.
 */
export const Captain = () => null;
