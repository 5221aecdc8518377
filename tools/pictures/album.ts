/** Every picture of the game. A new kind is one more line below. */
import { aircraftDrawings } from './aircraft/aircraftDrawings.ts';
import { characterDrawings } from './characters/characters.ts';
import type { Drawing } from './drawing.ts';
import { filmDrawings } from './films.ts';
import { couponDrawings } from './icons/coupons.ts';
import { flagDrawings } from './icons/flags.ts';
import { menuDrawings } from './icons/menu.ts';
import { socialDrawings } from './icons/social.ts';
import { placeDrawings } from './places/album.ts';
import { titleDrawings } from './title/title.ts';

/** What a player sees from the title to the first minutes at home. The game opens as soon as these are there. */
const firstScreens = [
  'images/bgimage/main/',
  'images/buttons/start/',
  'images/title.png',
  'images/start.png',
  'images/icons/menu/',
  'images/bgimage/airports/',
  'images/bgimage/medium/',
  'images/bgimage/large/',
  'images/bgimage/office/lv1/office_',
  'images/CHARACTERS/hr/h_yui.png',
  'images/basic_character.png',
  'images/aircraft/SP002.png',
];
const isFirst = ({ paths }: Drawing): boolean => paths.some((name) => firstScreens.some((start) => name.startsWith(start)));

const drawings = [
  ...titleDrawings,
  ...flagDrawings,
  ...characterDrawings,
  ...filmDrawings,
  ...placeDrawings,
  ...menuDrawings,
  ...couponDrawings,
  ...socialDrawings,
  ...aircraftDrawings,
];

export const firstDrawings: readonly Drawing[] = drawings.filter(isFirst);

/** Every picture, in the order in which they are drawn. */
export const album: readonly Drawing[] = [...firstDrawings, ...drawings.filter((drawing) => !isFirst(drawing))];
