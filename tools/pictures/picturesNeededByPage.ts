/**
 * Lists the paths of all pictures that the page loads, and the shape that each picture must have. Some paths are misspelt, such
 * as `milieage`, because the page spells them like that.
 */
import { employeeGrades } from '../../rules/records/staff.ts';
import { aircraft } from '../data/aircraft.ts';
import { employees } from '../data/employees.ts';
import { flagCodes } from './icons/flags.ts';
import { allWeathers, timesOfDay } from './light/lightByHourAndWeather.ts';
import { portraitFilmPaths } from './portraitFilms.ts';

export interface PictureNeededByPage {
  readonly path: string;
  /** The required width divided by the height. A difference of one percent is allowed. */
  readonly shape?: number;
  readonly size?: readonly [width: number, height: number];
  /** Whether parts of the picture must be transparent. */
  readonly isTransparent?: boolean;
}

const wide = 16 / 9;
const folder = 'images/bgimage';
const away = `${folder}/nothub_general_airports`;
const sizes = ['small', 'medium', 'large'];

const moments = (calm: string): string[] =>
  timesOfDay.flatMap((time) => allWeathers.map((weather) => `${time}_${weather === 'calm' ? calm : weather}`));
const inEveryLight = (start: string, calm = 'calm'): string[] => moments(calm).map((moment) => `${start}_${moment}.jpg`);

const places = [
  ...[1, 2, 3].flatMap((level) => {
    const office = `${folder}/office/lv${level}`;
    return [
      ...inEveryLight(`${office}/office`),
      ...['hr', 'dispatcher'].flatMap((corner) => inEveryLight(`${office}/${corner}/${corner}`)),
      ...(level === 1 ? [`${office}/hangar/hangar.jpg`] : inEveryLight(`${office}/hangar/hangar`)),
    ];
  }),
  ...sizes.flatMap((size) => [
    ...inEveryLight(`${away}/mission_office/${size}/${size}missionoffice`),
    ...inEveryLight(`${away}/itemshop/${size}/${size}itemshop`),
    ...(size === 'small' ? [`${folder}/hangar/small_hangar.jpg`] : inEveryLight(`${away}/hangar/${size}/${size}`)),
    `${folder}/aircraftmarket/${size}_aircraftmarket.jpg`,
  ]),
  ...['airports/small/bg_small', 'airports/small_asphalt/bg_small', 'medium/bg_medium', 'large/bg_large'].flatMap((start) =>
    inEveryLight(`${folder}/${start}`, 'clear'),
  ),
  ...['single', 'multi', 'jet', 'airline'].flatMap((kind) => timesOfDay.map((time) => `${folder}/cockpit/${kind}_${time}.jpg`)),
  ...['pilot', 'dispatcher', 'mechanic', 'administration'].map((role) => `${folder}/recruit/recruit_${role}_bg.jpg`),
  ...['pilot', 'operation', 'mechanic', 'dispatcher'].map((role) => `${folder}/result/result_${role}.png`),
  `${folder}/main/title.png`,
  'images/start.png',
  'images/office/office_rv.png',
  'images/office/office_small.jpg',
  'images/office/office_building.png',
];

const portraitFolders = { PILOT: 'pilots', DISPATCHER: 'dispatchers', MECHANIC: 'mechanics', HR: 'hr' } as const;
const staff = [
  ...employees.map(({ role, image_file }) => `${portraitFolders[role]}/${image_file}`),
  // Portraits that old saves and `renderer/state/sampleStaffWhenNobodyHired.ts` use, even if these people can't be hired any
  // more.
  ...['asuka', 'ember', 'lumia', 'lune', 'zara', 'elin', 'reia', 'suyeon', 'Nathalia', 'faye', 'sooyeon', 'aria', 'nova'].map(
    (name) => `pilots/p_${name}.png`,
  ),
  ...['yui', 'seraphim', 'czerney', 'elycien', 'lotte', 'yvette'].map((name) => `hr/h_${name}.png`),
  ...['lyse', 'aira', 'hana', 'mei', 'tina'].map((name) => `mechanics/m_${name}.png`),
  ...['hitomi', 'haze', 'sieun', 'roux', 'sable', 'nell', 'coda', 'willa', 'tove', 'remi'].map(
    (name) => `dispatchers/d_${name}.png`,
  ),
];
const portraits = new Set([
  ...staff,
  ...staff.map((name) => name.replace('/', '/small/')),
  ...sizes.flatMap((size) => [
    `general_npc/mission/${size}_dispatcher.png`,
    `general_npc/hangar/${size}_general_mechanic.png`,
    `general_npc/itemshop/${size}airport_shop.png`,
    `aircraftmarket/${size}_aircraft_dealer.png`,
  ]),
]);

const menu = ['myinfo', 'company', 'hangar', 'aircraftmarket', 'itemshop', 'world', 'mission', 'milieage', 'recruit'];
const items = ['xpbooster', 'maintenance_time', 'maintenance_cost', 'fuelcost'];

export const picturesNeededByPage: readonly PictureNeededByPage[] = [
  ...places.map((path) => ({ path, shape: wide })),
  ...[1, 2, 3].flatMap((level) =>
    inEveryLight(`${folder}/office/lv${level}/myinfo/myinfo`).map((path) => ({ path, size: [1672, 941] as const })),
  ),
  { path: `${folder}/main/name.png`, size: [1672, 759], isTransparent: true },
  { path: 'images/title.png', isTransparent: true },
  ...['newgame', 'flynow', 'options', 'exit'].map((name) => ({ path: `images/buttons/start/${name}.png`, isTransparent: true })),
  ...[...portraits].map((name) => ({ path: `images/CHARACTERS/${name}`, shape: 0.5, isTransparent: true })),
  ...portraitFilmPaths.map((path) => ({ path, shape: 0.5, isTransparent: true })),
  ...['images/basic_character.png', 'images/HR01.png'].map((path) => ({ path, shape: 0.5, isTransparent: true })),
  ...aircraft.map(({ image_key }) => ({ path: `images/aircraft/${image_key}.png`, shape: wide, isTransparent: true })),
  ...menu.map((name) => ({ path: `images/icons/menu/${name}.png`, shape: 1, isTransparent: true })),
  ...items.flatMap((item) =>
    ['c', 'b', 'a', 's'].map((grade) => ({ path: `images/icons/item/${item}_${grade}.png`, shape: 1, isTransparent: true })),
  ),
  { path: 'images/gacha/recruit.png', size: [1672, 941] },
  ...employeeGrades.map((grade) => ({
    path: `images/gacha/recruit_file_${grade}.png`,
    size: [1672, 941] as const,
    isTransparent: true,
  })),
  ...['x', 'facebook', 'threads'].map((name) => ({ path: `images/icons/social/${name}.svg` })),
  ...flagCodes.map((code) => ({ path: `images/icons/flags/${code}.svg`, shape: 4 / 3 })),
];
