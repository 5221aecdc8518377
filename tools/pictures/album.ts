/** Every picture of the game. A new kind is one more line. */
import { aircraftDrawings } from './aircraft/aircraftDrawings.ts';
import { characterDrawings } from './characters/characters.ts';
import type { Drawing } from './drawing.ts';
import { couponDrawings } from './icons/coupons.ts';
import { menuDrawings } from './icons/menu.ts';
import { socialDrawings } from './icons/social.ts';
import { placeDrawings } from './places/album.ts';
import { titleDrawings } from './title/title.ts';

export const album: readonly Drawing[] = [
  ...titleDrawings,
  ...menuDrawings,
  ...couponDrawings,
  ...socialDrawings,
  ...placeDrawings,
  ...characterDrawings,
  ...aircraftDrawings,
];
