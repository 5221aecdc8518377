/** Names the ends of an airport's runways. A simulator always has names for them, so those that the data lacks are invented. */
import type { Runway } from '../../rules/records/airports.ts';

export interface RunwayEndName {
  /** The direction in tens of degrees, 1 to 36. */
  readonly number: number;
  /** Such as "L"; empty for most. */
  readonly designator: string;
}

/** In the data, some grass strips are named after a wind direction. */
const winds: Readonly<Record<string, number>> = { N: 36, NE: 5, E: 9, SE: 14, S: 18, SW: 23, W: 27, NW: 32 };

const readName = (ident: string | null): RunwayEndName | null => {
  const wind = winds[ident ?? ''];
  if (wind) return { number: wind, designator: '' };
  const [, digits = '', designator = ''] = /(\d+)(.*)$/.exec(ident ?? '') ?? [];
  // A few names in the data are in degrees, such as "161".
  const number = Number(digits) > 36 ? Math.round(Number(digits) / 10) : Number(digits);
  return number > 0 ? { number, designator } : null;
};

const otherSide: Readonly<Record<string, string>> = { L: 'R', R: 'L' };

const opposite = ({ number, designator }: RunwayEndName): RunwayEndName => ({
  number: number > 18 ? number - 18 : number + 18,
  designator: otherSide[designator] ?? designator,
});

/** Names for runways without one. The first runs from east to west, because most wind comes from the west. */
const inventions = [9, 13, 5, 16, 2, 11, 7, 18].map((number): RunwayEndName => ({ number, designator: '' }));

/** Returns the same name for both ends of a runway. */
const nameOf = (end: RunwayEndName): string => {
  const { number, designator } = end.number > 18 ? opposite(end) : end;
  return `${number}${designator}`;
};

interface NamedRunway {
  readonly runway: Runway;
  readonly primary: RunwayEndName;
  readonly secondary: RunwayEndName;
}

/** Returns the same names each time for the same runways. */
export const nameRunways = (runways: readonly Runway[]): readonly NamedRunway[] => {
  const given = runways.map(({ le_ident, he_ident }) => {
    const [low, high] = [readName(le_ident), readName(he_ident)];
    return low ?? (high && opposite(high));
  });
  const names = given.map((end) => end && nameOf(end));
  // Two runways can have the same name, such as "N" and "36". The later one counts as nameless.
  const known = given.map((end, index) => (names.indexOf(names[index] ?? null) === index ? end : null));
  const taken = new Set(known.flatMap((end) => (end ? [end.number, opposite(end).number] : [])));
  const free = inventions.filter(({ number }) => !taken.has(number));
  return runways.map((runway, index) => {
    const own = known[index];
    const primary = own ?? free.shift() ?? { number: 9, designator: '' };
    return { runway, primary, secondary: (own && readName(runway.he_ident)) ?? opposite(primary) };
  });
};
