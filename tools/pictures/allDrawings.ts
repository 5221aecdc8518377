/** Lists every picture of the game. To add a new kind of picture, add its drawings to `drawings`. */
import { aircraftDrawings } from './aircraft/aircraftDrawings.ts';
import { characterDrawings } from './characters/characters.ts';
import type { Drawing } from './drawing.ts';
import { couponDrawings } from './icons/coupons.ts';
import { flagDrawings } from './icons/flags.ts';
import { menuDrawings } from './icons/menu.ts';
import { socialNetworkDrawings } from './icons/socialNetworks.ts';
import { drawingsOfPlaces } from './places/drawingsOfPlaces.ts';
import { portraitFilmDrawings } from './portraitFilms.ts';
import { titleDrawings } from './title/title.ts';

const drawings: readonly Drawing[] = [
  ...titleDrawings,
  ...flagDrawings,
  ...characterDrawings,
  ...portraitFilmDrawings,
  ...drawingsOfPlaces,
  ...menuDrawings,
  ...couponDrawings,
  ...socialNetworkDrawings,
  ...aircraftDrawings,
];

/** The pictures of the title screen. They are drawn before all others, because the game can't open without them. */
const title = ['images/bgimage/main/', 'images/buttons/start/', 'images/title.png', 'images/start.png'];
/** The pictures that the player sees first after founding the company. */
const arrival = [
  'images/bgimage/airports/',
  'images/bgimage/medium/',
  'images/bgimage/large/',
  'images/bgimage/office/lv1/office_',
  'images/CHARACTERS/hr/h_yui.png',
  'images/basic_character.png',
  'images/aircraft/SP002.png',
  'images/icons/',
];
const stageOf = ({ paths: [name = ''] }: Drawing): number => {
  const stage = [title, arrival].findIndex((starts) => starts.some((start) => name.startsWith(start)));
  return stage < 0 ? 2 : stage;
};

/** All drawings in three groups, in the order in which the player sees them: the title screen, the first minutes, the rest. */
export const drawingsGroupedByGameStage: readonly (readonly Drawing[])[] = [0, 1, 2].map((stage) =>
  drawings.filter((drawing) => stageOf(drawing) === stage),
);

export const allDrawings: readonly Drawing[] = drawingsGroupedByGameStage.flat();
