/** Finds roughly over which country, region or ocean an aircraft flies. */
import type { Position } from '../records/columnTypes.ts';

/** South, north, west and east bounds in degrees, inclusive. The first box that contains a position counts. */
const boxes = {
  korea: [33, 39, 124, 132],
  japan: [30, 46, 129, 146],
  china: [18, 55, 73, 135],
  germany: [47, 55, 6, 15],
  france: [42, 51, -5, 9],
  uk: [50, 61, -8, 2],
  italy: [36, 47, 6, 19],
  portugal: [37, 42, -9, -6],
  spain: [35, 44, -10, 4],
  turkey: [36, 42, 26, 45],
  poland: [46, 55, 14, 24],
  central_eu: [44, 49, 14, 23],
  north_eu: [55, 70, 4, 32],
  europe: [35, 75, -25, 45],
  usa: [24, 50, -125, -65],
  canada: [45, 75, -141, -52],
  south_am: [-60, 15, -85, -30],
  russia: [55, 80, 20, 180],
  middle_east: [22, 40, 25, 65],
  south_asia: [5, 40, 60, 90],
  australia: [-44, -10, 113, 154],
  sea: [-10, 25, 95, 145],
  east_asia: [20, 55, 90, 150],
  oceania: [-50, -10, 110, 180],
  africa: [0, 38, -20, 55],
  s_africa: [-40, 0, -20, 55],
  n_atlantic: [30, 90, -70, -10],
  s_atlantic: [-90, 30, -70, 10],
  indian: [0, 90, 40, 115],
} as const;

type Airspace = keyof typeof boxes | 'n_pacific' | 's_pacific' | 'flying';

const isAirspace = (name: string): name is keyof typeof boxes => Object.hasOwn(boxes, name);

/** Returns the area over which the aircraft flies, or "flying" if the position is in no known area. */
export const findAirspace = ({ lat, lon }: Position): Airspace => {
  // The box of France also contains the English south coast, so that coast is checked first.
  if (lat >= 50 && lat <= 51 && lon >= -8 && lon < 1.5) return 'uk';
  const box = Object.entries(boxes).find(
    ([, [south, north, west, east]]) => lat >= south && lat <= north && lon >= west && lon <= east,
  );
  if (box && isAirspace(box[0])) return box[0];
  // The Pacific lies on both sides of the date line.
  if (lat >= 0 && (lon >= 150 || lon <= -120)) return 'n_pacific';
  return lat < 0 && (lon >= 150 || lon <= -80) ? 's_pacific' : 'flying';
};
