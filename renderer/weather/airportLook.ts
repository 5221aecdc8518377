/** How screens show an airport's size, and the picture behind the home screen. */
import type { AirportType } from '../../rules/records/airports.ts';
import type { SceneTime } from './weatherScene.ts';

/** The same in every language. */
export const AP_TYPE_LABEL: Readonly<Record<AirportType, string>> = {
  large_airport: 'Large',
  medium_airport: 'Medium',
  small_airport: 'Small',
};
/** Of a badge: its text and border. */
export const AP_TYPE_COLOR: Readonly<Record<AirportType, string>> = {
  large_airport: '#9b59b6',
  medium_airport: '#4a90d9',
  small_airport: '#27ae60',
};
export const AP_TYPE_BG: Readonly<Record<AirportType, string>> = {
  large_airport: 'rgba(155,89,182,0.18)',
  medium_airport: 'rgba(74,144,217,0.18)',
  small_airport: 'rgba(39,174,96,0.18)',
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
