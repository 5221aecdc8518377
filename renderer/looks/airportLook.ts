/** How screens show an airport's size. */
import type { AirportType } from '../../rules/records/airports.ts';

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
