import { expect, test } from 'vitest';
import { getAirportRoomBg, getOfficeRoomBg, getWeatherBg } from './screenBackgroundsByWeather.ts';
import type { AirportScene, WeatherAtPlayerAndHub } from './weatherScene.ts';

const light = { time: 'evening', backgroundWeather: 'rain' } as const;
const at = (type: WeatherAtPlayerAndHub['current']['airport']['type']) => ({ ...light, airport: { type } }) as AirportScene;

test.each([
  [
    'the rooms of the last office look like those of the third',
    getOfficeRoomBg('office', 4, light),
    'office/lv3/office_evening_rain',
  ],
  ['each room of an office has its own folder of pictures', getOfficeRoomBg('hr', 2, light), 'office/lv2/hr/hr_evening_rain'],
  [
    'the first hangar has one picture for every weather and time of day',
    getOfficeRoomBg('hangar', 1, light),
    'office/lv1/hangar/hangar',
  ],
  [
    'the hangar of a small airport has one picture for every weather',
    getAirportRoomBg('hangar', at('small_airport')),
    'hangar/small_hangar',
  ],
  [
    'the hangar of a larger airport shows the weather',
    getAirportRoomBg('hangar', at('medium_airport')),
    'nothub_general_airports/hangar/medium/medium_evening_rain',
  ],
  [
    'an airport of unknown size looks like a small one',
    getAirportRoomBg('itemshop', at(null)),
    'nothub_general_airports/itemshop/small/smallitemshop_evening_rain',
  ],
])('a room’s background picture depends on the place, the time of day and the weather (%s)', (_rule, picture, expected) =>
  expect(picture).toBe(`/images/bgimage/${expected}.jpg`),
);

test('the home screen’s picture depends on the airport’s size and runway surface, the time of day and the weather', () => {
  expect(getWeatherBg('small_airport', ['SN'], ['GRASS', 'Asphalt'], 'night')).toBe(
    '/images/bgimage/airports/small_asphalt/bg_small_night_snow.jpg',
  );
  expect(getWeatherBg('small_airport', ['-SHRA'], ['GRASS'], 'day')).toBe('/images/bgimage/airports/small/bg_small_day_rain.jpg');
  expect(getWeatherBg('medium_airport', ['BR'], ['ASP'], 'evening')).toBe('/images/bgimage/medium/bg_medium_evening_clear.jpg');
  expect(getWeatherBg(null, [], [], 'day')).toBe('/images/bgimage/airports/small/bg_small_day_clear.jpg');
});
