/** The flags of all countries, and of Kosovo, which has no official country code. */
import { readFileSync } from 'node:fs';
import { createDrawingFromFiles, type Drawing } from '../drawing.ts';

const collection = 'node_modules/flag-icons';
const countries: readonly { readonly code: string; readonly iso: boolean }[] = JSON.parse(
  readFileSync(`${collection}/country.json`, 'utf8'),
);
export const flagCodes = countries.flatMap(({ code, iso }) => (iso || code === 'xk' ? [code] : []));

export const flagDrawings: readonly Drawing[] = [
  createDrawingFromFiles(
    Object.fromEntries(flagCodes.map((code) => [`images/icons/flags/${code}.svg`, `${collection}/flags/4x3/${code}.svg`])),
  ),
];
