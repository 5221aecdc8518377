/** Lists the pictures of all places in the game, with the paths from which the page loads them. */
import type { Drawing } from '../drawing.ts';
import { createFixedHourDrawing, createSceneDrawing } from '../light/createSceneDrawing.ts';
import { createSceneLook, type SceneLook } from '../light/lightByHourAndWeather.ts';
import { palette } from '../palette.ts';
import { cockpit } from './cockpits.ts';
import { dispatchOffices } from './dispatchOffices.ts';
import { greatHangar, shed, steelHangar } from './hangars.ts';
import { largeAirport, mediumAirport } from './mediumAndLargeAirports.ts';
import { awningOffice } from './office/awningOffice.ts';
import { brickHouseOffice } from './office/brickHouseOffice.ts';
import { headquarters } from './office/headquarters.ts';
import { terrace } from './office/terrace.ts';
import { vanOffice } from './office/vanOffice.ts';
import { goldenHourLighting, officeExteriors } from './officeExteriors.ts';
import { personnelFileDrawings } from './personnelFile.ts';
import { aboveClouds, duskLighting, newEmployeeBackgrounds, nightLighting, recruitmentBackgrounds } from './screenBackgrounds.ts';
import { shop } from './shops.ts';
import { showrooms } from './showrooms.ts';
import { smallAirport } from './smallAirport.ts';

const folder = 'images/bgimage';
/**
 * Mission offices, item shops and the two larger hangars away from home are stored here. The small
 * hangar and the aircraft markets are not; their paths start from the main folder.
 */
const away = `${folder}/nothub_general_airports`;
/**
 * `as const` keeps the three literal names, which lets a size serve as a key of the dispatch
 * offices and the showrooms. A plain `string` would be refused there.
 */
const sizes = ['small', 'medium', 'large'] as const;

/**
 * Joins hour and weather into the end of a file name, such as `day_calm`.
 */
const moment = ({ time, weather }: SceneLook): string => `${time}_${weather}`;
/** The pictures of the home screen have `clear` in their names where the others have `calm`. */
const clearMoment = ({ time, weather }: SceneLook): string => `${time}_${weather === 'calm' ? 'clear' : weather}`;

/**
 * Each entry pairs a function from look to path with a function that builds the scene. The two
 * small airports share the file name `bg_small_` and are told apart by their folder alone.
 */
const homes = [
  createSceneDrawing((look) => `${folder}/airports/small/bg_small_${clearMoment(look)}.jpg`, smallAirport.grass),
  createSceneDrawing((look) => `${folder}/airports/small_asphalt/bg_small_${clearMoment(look)}.jpg`, smallAirport.asphalt),
  createSceneDrawing((look) => `${folder}/medium/bg_medium_${clearMoment(look)}.jpg`, mediumAirport),
  createSceneDrawing((look) => `${folder}/large/bg_large_${clearMoment(look)}.jpg`, largeAirport),
];

// The page draws falling rain and snow over the main pictures of the first and the third office. These two pictures therefore
// show a place in the open air.
const offices = [{ ...vanOffice, office: awningOffice }, brickHouseOffice, { ...headquarters, office: terrace }].flatMap(
  (rooms, index) => {
    // The position in the array decides the folder: index 1, the brick house, becomes `lv2`, and
    // its staff room by day in calm weather is `images/bgimage/office/lv2/hr/hr_day_calm.jpg`.
    // Reordering the array would swap the pictures of the offices.
    const level = `${folder}/office/lv${index + 1}`;
    // Four pictures for each office are flattened into one list by `flatMap`. Only the last passes
    // a size of its own.
    return [
      createSceneDrawing((look) => `${level}/office_${moment(look)}.jpg`, rooms.office),
      createSceneDrawing((look) => `${level}/hr/hr_${moment(look)}.jpg`, rooms.hr),
      createSceneDrawing((look) => `${level}/dispatcher/dispatcher_${moment(look)}.jpg`, rooms.dispatcher),
      createSceneDrawing((look) => `${level}/myinfo/myinfo_${moment(look)}.jpg`, rooms.myinfo, { width: 1672, height: 941 }),
    ];
  },
);

/**
 * The shed is handed over as it is and relies on its default argument, `home`. The other two need
 * colours, so they are wrapped in functions, which also delays building them. The shed has a
 * closed door and one fixed light, so its name carries no hour or weather.
 */
const ownHangars = [
  createFixedHourDrawing(`${folder}/office/lv1/hangar/hangar.jpg`, shed, goldenHourLighting),
  createSceneDrawing(
    (look) => `${folder}/office/lv2/hangar/hangar_${moment(look)}.jpg`,
    () => steelHangar('#b9c0c4', palette.coral),
  ),
  createSceneDrawing(
    (look) => `${folder}/office/lv3/hangar/hangar_${moment(look)}.jpg`,
    () => greatHangar('#c3c8cc', palette.navy),
  ),
];

/**
 * The three sizes give three drawings each, and three hangars follow, twelve in all. Offices and
 * showrooms are looked up by size, while the shop is a function that takes the size. Mind the
 * names: the size is repeated in `small/smallmissionoffice_`, but is followed by an underscore in
 * `small_aircraftmarket`.
 */
const elsewhere = [
  ...sizes.flatMap((size) => [
    createSceneDrawing(
      (look) => `${away}/mission_office/${size}/${size}missionoffice_${moment(look)}.jpg`,
      dispatchOffices[size],
    ),
    createSceneDrawing(
      (look) => `${away}/itemshop/${size}/${size}itemshop_${moment(look)}.jpg`,
      () => shop(size),
    ),
    createFixedHourDrawing(`${folder}/aircraftmarket/${size}_aircraftmarket.jpg`, showrooms[size], goldenHourLighting),
  ]),
  createFixedHourDrawing(`${folder}/hangar/small_hangar.jpg`, () => shed('away'), goldenHourLighting),
  createSceneDrawing(
    (look) => `${away}/hangar/medium/medium_${moment(look)}.jpg`,
    () => steelHangar('#a9b59f', palette.plum),
  ),
  createSceneDrawing(
    (look) => `${away}/hangar/large/large_${moment(look)}.jpg`,
    () => greatHangar('#b7bfc9', palette.teal),
  ),
];

/**
 * Cockpits have a path for calm weather only; every other look yields `undefined`. The name holds
 * just the hour, as in `jet_day.jpg`, so without this test looks that differ only in weather would
 * claim the same file.
 */
const flights = (['single', 'multi', 'jet', 'airline'] as const).map((kind) =>
  createSceneDrawing(
    ({ time, weather }) => (weather === 'calm' ? `${folder}/cockpit/${kind}_${time}.jpg` : undefined),
    () => cockpit(kind),
  ),
);

/**
 * These lie outside the main picture folder, and their extensions differ. The page loads them by
 * these exact paths, so the extensions must not be made uniform here alone.
 */
const upgrades = [
  createFixedHourDrawing('images/office/office_rv.png', officeExteriors.van, goldenHourLighting),
  createFixedHourDrawing('images/office/office_small.jpg', officeExteriors.house, goldenHourLighting),
  createFixedHourDrawing('images/office/office_building.png', officeExteriors.tower, goldenHourLighting),
];

/**
 * Each picture has one fixed light, chosen by subject: the dispatcher is recruited at night but
 * presented at dusk, and administration is the only one by day. The fourth result picture is
 * called `operation`, not `administration`, in both its key and its path.
 */
const staff = [
  createFixedHourDrawing(`${folder}/recruit/recruit_pilot_bg.jpg`, recruitmentBackgrounds.pilot, duskLighting),
  createFixedHourDrawing(`${folder}/recruit/recruit_dispatcher_bg.jpg`, recruitmentBackgrounds.dispatcher, nightLighting),
  createFixedHourDrawing(`${folder}/recruit/recruit_mechanic_bg.jpg`, recruitmentBackgrounds.mechanic, duskLighting),
  createFixedHourDrawing(
    `${folder}/recruit/recruit_administration_bg.jpg`,
    recruitmentBackgrounds.administration,
    createSceneLook('day', 'calm'),
  ),
  createFixedHourDrawing(`${folder}/result/result_pilot.png`, newEmployeeBackgrounds.pilot, duskLighting),
  createFixedHourDrawing(`${folder}/result/result_dispatcher.png`, newEmployeeBackgrounds.dispatcher, duskLighting),
  createFixedHourDrawing(`${folder}/result/result_mechanic.png`, newEmployeeBackgrounds.mechanic, duskLighting),
  createFixedHourDrawing(`${folder}/result/result_operation.png`, newEmployeeBackgrounds.operation, duskLighting),
];

/**
 * Every group must be spread into this list, since only the exported list leaves the module. The
 * start picture stands alone and needs no group.
 */
export const drawingsOfPlaces: readonly Drawing[] = [
  createFixedHourDrawing('images/start.png', aboveClouds, duskLighting),
  ...homes,
  ...offices,
  ...ownHangars,
  ...elsewhere,
  ...flights,
  ...upgrades,
  ...staff,
  ...personnelFileDrawings,
];
