/**
 * Finds the pictures behind the screens: rooms of the company and of airports, and the airports themselves, in the current
 * weather.
 */
import type { AirportType } from '../../rules/records/airports.ts';
import type { AirportScene, SceneTime, WeatherScene } from './weatherScene.ts';

type OfficeRoom = 'office' | 'hr' | 'dispatcher' | 'myinfo' | 'hangar';
type AirportRoom = 'missionoffice' | 'itemshop' | 'hangar' | 'aircraftmarket';

/** Returns the picture of a room at the hub. An office of level 4 has the same rooms as one of level 3. */
export const getOfficeRoomBg = (
  room: OfficeRoom,
  officeLevel: number,
  { time, backgroundWeather }: Pick<WeatherScene, 'time' | 'backgroundWeather'>,
): string => {
  const level = Math.min(3, Math.max(1, officeLevel));
  const light = `_${time}_${backgroundWeather}`;
  const folder = room === 'office' ? '' : `${room}/`;
  // The hangar of the first office has no windows, so it has a single picture for all kinds of weather and all times of day.
  return `/images/bgimage/office/lv${level}/${folder}${room}${room === 'hangar' && level === 1 ? '' : light}.jpg`;
};

/** Returns the picture of a room at the player's airport. */
export const getAirportRoomBg = (room: AirportRoom, { airport, time, backgroundWeather }: AirportScene): string => {
  const size = airport.type === 'large_airport' ? 'large' : airport.type === 'medium_airport' ? 'medium' : 'small';
  const light = `${time}_${backgroundWeather}`;
  const others = '/images/bgimage/nothub_general_airports';
  const pictures: Readonly<Record<AirportRoom, string>> = {
    missionoffice: `${others}/mission_office/${size}/${size}missionoffice_${light}.jpg`,
    itemshop: `${others}/itemshop/${size}/${size}itemshop_${light}.jpg`,
    hangar: size === 'small' ? '/images/bgimage/hangar/small_hangar.jpg' : `${others}/hangar/${size}/${size}_${light}.jpg`,
    aircraftmarket: `/images/bgimage/aircraftmarket/${size}_aircraftmarket.jpg`,
  };
  return pictures[room];
};

/** Returns the picture of an airport. `phenomena` are the weather codes of its report, such as "-SHRA". */
export const getWeatherBg = (
  type: AirportType | null,
  phenomena: readonly string[],
  runwaySurfaces: readonly string[],
  time: SceneTime,
): string => {
  const codes = phenomena.join(' ');
  const weather = /SN|FZRA/.test(codes) ? 'snow' : /RA|DZ|TS/.test(codes) ? 'rain' : 'clear';
  const folder = {
    large_airport: 'large',
    medium_airport: 'medium',
    small_airport: runwaySurfaces.some((surface) => /asp/i.test(surface)) ? 'airports/small_asphalt' : 'airports/small',
  }[type ?? 'small_airport'];
  const size = (type ?? 'small_airport').replace('_airport', '');
  return `/images/bgimage/${folder}/bg_${size}_${time}_${weather}.jpg`;
};
