/** Writes the weather of an airport as a METAR line. */
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import { twoDigits } from '../../rules/times.ts';
import { HALF_HOUR_MS, type Weather, weatherAt } from './weather.ts';

const degrees = (celsius: number): string => `${celsius < 0 ? 'M' : ''}${twoDigits(Math.abs(celsius))}`;
const hundredsOfFeet = (feet: number): string => String(Math.round(feet / 100)).padStart(3, '0');

const wind = ({ windDir, windKts, gustKts }: Weather): string => {
  if (windKts < 3) return '00000KT';
  const direction = windKts < 5 ? 'VRB' : String(windDir).padStart(3, '0');
  return `${direction}${twoDigits(windKts)}${gustKts ? `G${twoDigits(gustKts)}` : ''}KT`;
};

/** Returns the code for thunder, rain, snow, fog or mist, or null for none of them. */
const phenomenon = ({ badness, thunder, visibilityM, temperature, windKts }: Weather): string | null => {
  if (thunder) return badness > 0.93 ? '+TSRA' : 'TSRA';
  if (visibilityM < 1000 && windKts < 10) return temperature < 0 ? 'FZFG' : 'FG';
  if (badness > 0.78) {
    const strength = badness > 0.95 ? '+' : badness > 0.88 ? '' : '-';
    return strength + (temperature < 1 ? 'SN' : 'RA');
  }
  return visibilityM < 9999 ? 'BR' : null;
};

const clouds = ({ badness, ceilingFt, thunder }: Weather): string => {
  if (ceilingFt === null) return badness < 0.2 ? 'NSC' : badness < 0.35 ? 'FEW040' : 'FEW035 SCT100';
  const cover = badness > 0.8 ? 'OVC' : 'BKN';
  // The thunder cloud is a METAR group of its own, because clients read no ceiling from a group that names a kind of cloud
  // (`CB`).
  const storm = thunder ? [`FEW${hundredsOfFeet(ceilingFt + 1000)}CB`] : [];
  return [`${cover}${hundredsOfFeet(ceilingFt)}`, ...storm].join(' ');
};

type Station = Pick<AirportWithRunways, 'icao' | 'lat' | 'lon' | 'elevation_ft'>;

const DEGREES_PER_FOOT = 0.002;

/** Returns a report such as "RKSI 121630Z 27012KT 9999 FEW035 SCT100 12/04 Q1016". */
export const metarOf = (station: Station, now: number): string => {
  const weather = weatherAt(station, now);
  const observedAt = new Date(now - (now % HALF_HOUR_MS));
  const time = [observedAt.getUTCDate(), observedAt.getUTCHours(), observedAt.getUTCMinutes()].map(twoDigits).join('');
  const temperature = Math.round(weather.temperature - DEGREES_PER_FOOT * (station.elevation_ft ?? 0));
  return [
    msfsAirportCode(station.icao),
    `${time}Z`,
    wind(weather),
    String(weather.visibilityM).padStart(4, '0'),
    phenomenon({ ...weather, temperature }),
    clouds(weather),
    `${degrees(temperature)}/${degrees(Math.round(temperature - weather.spread))}`,
    `Q${String(weather.pressureHpa).padStart(4, '0')}`,
  ]
    .filter(Boolean)
    .join(' ');
};

/** Returns the content of a station's file: the time of the observation, and then the report. */
export const formatStationReportFile = (station: Station, now: number): string => {
  const observedAt = new Date(now - (now % HALF_HOUR_MS)).toISOString();
  return `${observedAt.slice(0, 10).replaceAll('-', '/')} ${observedAt.slice(11, 16)}\n${metarOf(station, now)}\n`;
};
