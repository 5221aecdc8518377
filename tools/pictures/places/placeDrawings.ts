/** Lists the pictures of all places in the game, with the paths from which the page loads them. */
import type { Drawing } from '../drawing.ts';
import { fixedHourAndWeatherDrawing, sceneDrawing } from '../light/sceneDrawing.ts';
import { createSceneLook, type SceneLook } from '../light/sceneLooks.ts';
import { palette } from '../palette.ts';
import { cockpit } from './cockpits.ts';
import { dispatchOffices } from './dispatchOffices.ts';
import { greatHangar, shed, steelHangar } from './hangars.ts';
import { largeAirport, mediumAirport } from './largeAirports.ts';
import { awningOffice } from './office/awningOffice.ts';
import { headquarters } from './office/headquarters.ts';
import { office } from './office/office.ts';
import { terrace } from './office/terrace.ts';
import { vanOffice } from './office/vanOffice.ts';
import { goldenHour, officeExteriors } from './officeExteriors.ts';
import { personnelFile } from './personnelFile.ts';
import { aboveClouds, dusk, newEmployeeBackgrounds, night, recruitmentBackgrounds } from './screenBackgrounds.ts';
import { shop } from './shops.ts';
import { showrooms } from './showrooms.ts';
import { smallAirport } from './smallAirport.ts';

/**
 * Joins paths to the functions that build the scenes. Where a place is shown at several hours and
 * in several kinds of weather, sceneDrawing takes a function that makes the path from the look;
 * where one picture is enough, fixedHourAndWeatherDrawing takes a plain path and the one look to
 * use. The lists are grouped by where the pictures appear and are joined into a single flat list
 * at the end. The paths are a contract with the page, so their irregular folders and names must
 * stay as they are.
 */
const folder = 'images/bgimage';
const away = `${folder}/nothub_general_airports`;
/**
 * Keeping the exact words as types lets each size serve as a key of dispatchOffices and showrooms,
 * and as a part of the path.
 */
const sizes = ['small', 'medium', 'large'] as const;

/**
 * An evening look in calm weather gives evening_calm.
 */
const moment = ({ time, weather }: SceneLook): string => `${time}_${weather}`;
/** The pictures of the home screen have `clear` in their names where the others have `calm`. */
const clearMoment = ({ time, weather }: SceneLook): string => `${time}_${weather === 'calm' ? 'clear' : weather}`;

/**
 * The two small airports use the same file names and are told apart by their folder alone. A calm
 * day gives bg_small_day_clear.jpg in both.
 */
const homes = [
  sceneDrawing((look) => `${folder}/airports/small/bg_small_${clearMoment(look)}.jpg`, smallAirport.grass),
  sceneDrawing((look) => `${folder}/airports/small_asphalt/bg_small_${clearMoment(look)}.jpg`, smallAirport.asphalt),
  sceneDrawing((look) => `${folder}/medium/bg_medium_${clearMoment(look)}.jpg`, mediumAirport),
  sceneDrawing((look) => `${folder}/large/bg_large_${clearMoment(look)}.jpg`, largeAirport),
];

// The page draws falling rain and snow over the main pictures of the first and the third office. These two pictures therefore
// show a place in the open air.
const offices = [{ ...vanOffice, office: awningOffice }, office, { ...headquarters, office: terrace }].flatMap((rooms, index) => {
  // The place in the array decides the level: index 0 becomes lv1, so the order of the three
  // offices must not change. For the first and the third, the spread replaces the main room and
  // keeps hr, dispatcher and myinfo from the original set.
  const level = `${folder}/office/lv${index + 1}`;
  return [
    sceneDrawing((look) => `${level}/office_${moment(look)}.jpg`, rooms.office),
    sceneDrawing((look) => `${level}/hr/hr_${moment(look)}.jpg`, rooms.hr),
    sceneDrawing((look) => `${level}/dispatcher/dispatcher_${moment(look)}.jpg`, rooms.dispatcher),
    sceneDrawing((look) => `${level}/myinfo/myinfo_${moment(look)}.jpg`, rooms.myinfo, { width: 1672, height: 941 }),
  ];
});

/**
 * The first hangar has a single picture, so its path carries no hour or weather. The other two get
 * one for each look, such as lv2/hangar/hangar_day_calm.jpg.
 */
const ownHangars = [
  fixedHourAndWeatherDrawing(`${folder}/office/lv1/hangar/hangar.jpg`, shed, goldenHour),
  sceneDrawing(
    (look) => `${folder}/office/lv2/hangar/hangar_${moment(look)}.jpg`,
    () => steelHangar('#b9c0c4', palette.coral),
  ),
  sceneDrawing(
    (look) => `${folder}/office/lv3/hangar/hangar_${moment(look)}.jpg`,
    () => greatHangar('#c3c8cc', palette.navy),
  ),
];

/**
 * Each size adds three entries, and flatMap puts them into one list with the three hangars that
 * follow. The size occurs twice in some paths, as in small/smallmissionoffice_day_calm.jpg.
 * Builders that need an argument are wrapped in a function, so that the scene is not built while
 * this list is being made.
 */
const elsewhere = [
  ...sizes.flatMap((size) => [
    sceneDrawing((look) => `${away}/mission_office/${size}/${size}missionoffice_${moment(look)}.jpg`, dispatchOffices[size]),
    sceneDrawing(
      (look) => `${away}/itemshop/${size}/${size}itemshop_${moment(look)}.jpg`,
      () => shop(size),
    ),
    fixedHourAndWeatherDrawing(`${folder}/aircraftmarket/${size}_aircraftmarket.jpg`, showrooms[size], goldenHour),
  ]),
  fixedHourAndWeatherDrawing(`${folder}/hangar/small_hangar.jpg`, () => shed('away'), goldenHour),
  sceneDrawing(
    (look) => `${away}/hangar/medium/medium_${moment(look)}.jpg`,
    () => steelHangar('#a9b59f', palette.plum),
  ),
  sceneDrawing(
    (look) => `${away}/hangar/large/large_${moment(look)}.jpg`,
    () => greatHangar('#b7bfc9', palette.teal),
  ),
];

/**
 * For weather other than calm the path is undefined, which means that there is no picture for that
 * look. The cockpits are therefore named by hour alone, as in jet_evening.jpg.
 */
const flights = (['single', 'multi', 'jet', 'airline'] as const).map((kind) =>
  sceneDrawing(
    ({ time, weather }) => (weather === 'calm' ? `${folder}/cockpit/${kind}_${time}.jpg` : undefined),
    () => cockpit(kind),
  ),
);

/**
 * The file endings differ within this group, so copy the whole path when adding or changing an
 * entry.
 */
const upgrades = [
  fixedHourAndWeatherDrawing('images/office/office_rv.png', officeExteriors.van, goldenHour),
  fixedHourAndWeatherDrawing('images/office/office_small.jpg', officeExteriors.house, goldenHour),
  fixedHourAndWeatherDrawing('images/office/office_building.png', officeExteriors.tower, goldenHour),
];

/**
 * Each of the four kinds of staff has a background for the recruitment and one for the result. The
 * office staff are called administration in the first group and operation in the second. Their
 * recruitment picture is the one here that is set by day.
 */
const staff = [
  fixedHourAndWeatherDrawing(`${folder}/recruit/recruit_pilot_bg.jpg`, recruitmentBackgrounds.pilot, dusk),
  fixedHourAndWeatherDrawing(`${folder}/recruit/recruit_dispatcher_bg.jpg`, recruitmentBackgrounds.dispatcher, night),
  fixedHourAndWeatherDrawing(`${folder}/recruit/recruit_mechanic_bg.jpg`, recruitmentBackgrounds.mechanic, dusk),
  fixedHourAndWeatherDrawing(
    `${folder}/recruit/recruit_administration_bg.jpg`,
    recruitmentBackgrounds.administration,
    createSceneLook('day', 'calm'),
  ),
  fixedHourAndWeatherDrawing(`${folder}/result/result_pilot.png`, newEmployeeBackgrounds.pilot, dusk),
  fixedHourAndWeatherDrawing(`${folder}/result/result_dispatcher.png`, newEmployeeBackgrounds.dispatcher, dusk),
  fixedHourAndWeatherDrawing(`${folder}/result/result_mechanic.png`, newEmployeeBackgrounds.mechanic, dusk),
  fixedHourAndWeatherDrawing(`${folder}/result/result_operation.png`, newEmployeeBackgrounds.operation, dusk),
];

/**
 * A group takes effect only by being spread into this list, so a new one has to be added here too.
 */
export const placeDrawings: readonly Drawing[] = [
  fixedHourAndWeatherDrawing('images/start.png', aboveClouds, dusk),
  ...homes,
  ...offices,
  ...ownHangars,
  ...elsewhere,
  ...flights,
  ...upgrades,
  ...staff,
  ...personnelFile,
];
