/** Sets the colours and sizes of the airports' dots on every map. */
import type { AirportType } from '../../rules/records/airports.ts';

/** The colours of the airports, from large to small, as a legend lists them. */
export const AIRPORT_TYPE_COLOR: Readonly<Record<AirportType, string>> = {
  large_airport: '#9b59b6',
  medium_airport: '#4a90d9',
  small_airport: '#2ecc71',
};

const extraRadius: Readonly<Record<AirportType, number>> = { large_airport: 4, medium_airport: 2, small_airport: 0 };

/** Returns the radius of an airport's dot in pixels. */
export const getAirportMarkerRadius = (type: AirportType, zoom: number): number => {
  if (zoom >= 8) return 6 + extraRadius[type];
  return (zoom >= 6 ? 4 : 3) + extraRadius[type];
};
