/** Finds the place for a country's name on the map: the middle of its widest part. */
import type { Position } from 'geojson';

export interface Label {
  readonly name: string;
  readonly lat: number;
  readonly lon: number;
  /** 1 for the largest countries, 6 for the smallest, whose names appear only on closer maps. */
  readonly rank: number;
}

/** Names for the map, by the country's name in the atlas, which abbreviates some of them. */
const fullNames: Readonly<Record<string, string>> = {
  'Antigua and Barb.': 'Antigua and Barbuda',
  'Bosnia and Herz.': 'Bosnia and Herzegovina',
  'Central African Rep.': 'Central African Republic',
  Congo: 'Republic of the Congo',
  'Dem. Rep. Congo': 'DR Congo',
  'Dominican Rep.': 'Dominican Republic',
  'Eq. Guinea': 'Equatorial Guinea',
  'Faeroe Is.': 'Faroe Islands',
  'Fr. Polynesia': 'French Polynesia',
  Macedonia: 'North Macedonia',
  'N. Cyprus': 'Northern Cyprus',
  'N. Mariana Is.': 'Northern Mariana Islands',
  'S. Sudan': 'South Sudan',
  'St. Vin. and Gren.': 'Saint Vincent and the Grenadines',
  'United States of America': 'United States',
  'W. Sahara': 'Western Sahara',
  eSwatini: 'Eswatini',
};

/** Maps leave out the names of these territories, since no pilot looks for them. */
const unnamed = [
  'Antarctica',
  'Akrotiri',
  'Dhekelia',
  'Baikonur',
  'USNB Guantanamo Bay',
  'Cyprus U.N. Buffer Zone',
  'Siachen Glacier',
  'Ashmore and Cartier Is.',
  'Bajo Nuevo Bank',
  'Clipperton I.',
  'Coral Sea Is.',
  'Indian Ocean Ter.',
  'Scarborough Reef',
  'Serranilla Bank',
  'Spratly Is.',
  'U.S. Minor Outlying Is.',
];

/** The area that a country's largest landmass needs for the ranks 1 to 5, in square degrees at the equator (12,400 km² each). */
const ranks = [250, 45, 9, 1.2, 0.3] as const;

const RADIANS = Math.PI / 180;

const areaOf = (ring: readonly Position[]): number => {
  const doubled = ring.reduce((sum, [lon = 0, lat = 0], i) => {
    const [nextLon = 0, nextLat = 0] = ring[i + 1] ?? ring[0] ?? [];
    return sum + (nextLon - lon) * (Math.sin(nextLat * RADIANS) + Math.sin(lat * RADIANS));
  }, 0);
  return Math.abs(doubled / 2 / RADIANS);
};

/** The widest stretch of land at a latitude: its middle and its width, in degrees. */
const widestAt = (ring: readonly Position[], lat: number): { readonly lon: number; readonly width: number } => {
  const crossings = ring.flatMap(([lon = 0, at = 0], i) => {
    const [nextLon = 0, nextAt = 0] = ring[i + 1] ?? ring[0] ?? [];
    return at > lat === nextAt > lat ? [] : [lon + ((lat - at) / (nextAt - at)) * (nextLon - lon)];
  });
  crossings.sort((a, b) => a - b);
  let widest = { lon: 0, width: 0 };
  for (let i = 0; i + 1 < crossings.length; i += 2) {
    const [west = 0, east = 0] = [crossings[i], crossings[i + 1]];
    if (east - west > widest.width) widest = { lon: (west + east) / 2, width: east - west };
  }
  return widest;
};

const STEPS = 12;

export const labelOf = (name: string, polygons: readonly Position[][][]): Label | null => {
  const rings = polygons.flatMap(([outer]) => (outer ? [{ outer, area: areaOf(outer) }] : []));
  const largest = rings.sort((a, b) => b.area - a.area)[0];
  if (!largest || unnamed.includes(name)) return null;
  const lats = largest.outer.map(([, lat = 0]) => lat);
  const [south, north] = [Math.min(...lats), Math.max(...lats)];
  let best = { lat: south, lon: largest.outer[0]?.[0] ?? 0, room: 0 };
  for (let step = 1; step < STEPS; step += 1) {
    const lat = south + ((north - south) * step) / STEPS;
    const { lon, width } = widestAt(largest.outer, lat);
    // Near the country's northern or southern end, the width counts less, because there is less room above or below the name.
    const room = width * Math.cos(lat * RADIANS) * Math.sqrt(Math.sin((step / STEPS) * Math.PI));
    if (room > best.room) best = { lat, lon, room };
  }
  const rank = ranks.findIndex((area) => largest.area >= area);
  const fullName = fullNames[name] ?? name.replace(/Is\.$/, 'Islands');
  return { name: fullName, lat: best.lat, lon: best.lon, rank: rank < 0 ? ranks.length + 1 : rank + 1 };
};
