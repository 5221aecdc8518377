/** The pictures behind the screens: rooms of the company and of the airport, in the light and weather outside, and the airport itself. */
import type { AirportType } from '../../rules/records/airports.ts';
import type { AirportScene, SceneTime, WeatherScene } from './weatherScene.ts';

type OfficeRoom = 'office' | 'hr' | 'dispatcher' | 'myinfo' | 'hangar';
type AirportRoom = 'missionoffice' | 'itemshop' | 'hangar' | 'aircraftmarket';

/** At the hub. The last office has the rooms of the third. */
export const getOfficeRoomBg = (
  room: OfficeRoom,
  officeLevel: number,
  { time, backgroundWeather }: Pick<WeatherScene, 'time' | 'backgroundWeather'>,
): string => {
  const level = Math.min(3, Math.max(1, officeLevel));
  const light = `_${time}_${backgroundWeather}`;
  const folder = room === 'office' ? '' : `${room}/`;
  // The first hangar has no windows.
  return `/images/bgimage/office/lv${level}/${folder}${room}${room === 'hangar' && level === 1 ? '' : light}.jpg`;
};

/** Where the player is. */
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

/** The weather by phenomena as a report names them. */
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
