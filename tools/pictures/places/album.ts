/** Every place of the game, under the paths by which the page asks for it. */
import type { Drawing } from '../drawing.ts';
import type { Look } from '../light/looks.ts';
import { series } from '../light/series.ts';
import { smallAirport } from './smallAirport.ts';

/** The home screen calls calm weather clear. */
const clearName = ({ weather }: Look): string => (weather === 'calm' ? 'clear' : weather);

export const placeDrawings: readonly Drawing[] = [
  series(
    (look) => `images/bgimage/airports/small/bg_small_${look.time}_${clearName(look)}.jpg`,
    () => smallAirport('grass'),
  ),
  series(
    (look) => `images/bgimage/airports/small_asphalt/bg_small_${look.time}_${clearName(look)}.jpg`,
    () => smallAirport('asphalt'),
  ),
];
