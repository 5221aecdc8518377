import { expect, test } from 'vitest';
import { getAirportRoomBg, getOfficeRoomBg } from './roomPictures.ts';
import type { AirportScene, WeatherScenes } from './weatherScene.ts';

const light = { time: 'evening', backgroundWeather: 'rain' } as const;
const at = (type: WeatherScenes['current']['airport']['type']) => ({ ...light, airport: { type } }) as AirportScene;

test.each([
  ['the last office looks like the third', getOfficeRoomBg('office', 4, light), 'office/lv3/office_evening_rain'],
  ['a room has its own folder', getOfficeRoomBg('hr', 2, light), 'office/lv2/hr/hr_evening_rain'],
  ['the first hangar is the same in every light', getOfficeRoomBg('hangar', 1, light), 'office/lv1/hangar/hangar'],
  ['a small airport has one hangar', getAirportRoomBg('hangar', at('small_airport')), 'hangar/small_hangar'],
  [
    'a larger one shows the weather',
    getAirportRoomBg('hangar', at('medium_airport')),
    'nothub_general_airports/hangar/medium/medium_evening_rain',
  ],
  [
    'an unknown airport is small',
    getAirportRoomBg('itemshop', at(null)),
    'nothub_general_airports/itemshop/small/smallitemshop_evening_rain',
  ],
])('%s', (_rule, picture, expected) => expect(picture).toBe(`/images/bgimage/${expected}.jpg`));
