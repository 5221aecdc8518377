/** The pictures of all aircraft types, seen from the left. */
import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { Drawing } from '../drawing.ts';
import type { Aircraft } from './aircraftShapeAndPaint.ts';
import { airliners } from './airliners.ts';
import { drawAircraft } from './drawAircraft.ts';
import { jets } from './jets.ts';
import { singleEnginePistonPlanes } from './singleEnginePistonPlanes.ts';
import { transports } from './transports.ts';
import { turboprops } from './turboprops.ts';
import { twinEnginePistonPlanes } from './twinEnginePistonPlanes.ts';

/**
 * Merges the aircraft of six categories into one record and turns each entry into a drawing whose
 * image file bears the entry's id. An id that stood in two categories would yield a single
 * picture, of the type spread last.
 */
const aircraft: Readonly<Record<string, Aircraft>> = {
  ...singleEnginePistonPlanes,
  ...twinEnginePistonPlanes,
  ...turboprops,
  ...jets,
  ...airliners,
  ...transports,
};

// The source code of this folder. All aircraft are drawn again whenever it changes.
let code: string | undefined;
const readCode = (): string => {
  const folder = import.meta.dirname;
  return readdirSync(folder)
    .map((file) => readFileSync(path.join(folder, file), 'utf8'))
    .join();
};

export const aircraftDrawings: readonly Drawing[] = Object.entries(aircraft).map(([id, type]) => ({
  paths: [`images/aircraft/${id}.png`],
  source: () => {
    // All drawings share this string, so the folder is read once, on the first call, and not again
    // for each aircraft. Edits made after that go unnoticed until the program restarts.
    code ??= readCode();
    return code;
  },
  draw: (share) => [drawAircraft(type, share)],
}));
