/** Turns a weather report into the texts of the home screen. */
import { formatNumber } from '../texts/amounts.ts';
import type { ParsedMetar } from '../weather/metarsAndFlightCategories.ts';
import { windArrow } from '../weather/phenomenonAndWindIcons.ts';

const none = '—';
const skyWords: readonly string[] = ['CAVOK', 'SKC', 'CLR', 'NSC', 'NCD'];

const direction = (degrees: number): string => `${windArrow(degrees)} ${String(degrees).padStart(3, '0')}°`;

export const windText = ({ windDir, windSpeed, windGust }: ParsedMetar): string => {
  if (windSpeed === null) return none;
  const from = windDir === 'VRB' ? windDir : windDir === null ? none : direction(windDir);
  return `${from} ${windSpeed}kt${windGust === null ? '' : ` G${windGust}`}`;
};

export const visibilityText = ({ visM, visSm }: ParsedMetar): string => {
  if (visM !== null) return visM >= 9999 ? '10km+' : `${(visM / 1000).toFixed(1)}km`;
  if (visSm !== null) return visSm >= 10 ? '10SM+' : `${visSm.toFixed(1)}SM`;
  return none;
};

export const temperatureText = ({ tempC, dewC }: ParsedMetar): string =>
  (tempC === null ? none : `${tempC}°`) + (dewC === null ? '' : ` / ${dewC}°`);

export const pressureText = ({ altHpa }: ParsedMetar): string => (altHpa === null ? none : `${altHpa} hPa`);

export const ceilingText = ({ ceilingFt }: ParsedMetar, raw: string): string => {
  if (ceilingFt !== null) return `${formatNumber(ceilingFt)}ft`;
  return /\b(?:SKC|CLR|CAVOK)\b/.test(raw) ? 'Clear' : none;
};

/** Returns the first three weather phenomena of the report, without repetitions and without the words for a clear sky. */
export const mainPhenomena = ({ phenomena }: ParsedMetar): string[] =>
  [...new Set(phenomena)].filter((word) => !skyWords.includes(word)).slice(0, 3);

export const isSnowing = ({ phenomena }: ParsedMetar): boolean =>
  phenomena.some((word) => word.includes('SN') || word === 'FZRA');
