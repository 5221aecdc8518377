/** The materials of things outdoors. */
import type { Material } from '../light/sceneModel.ts';

/**
 * Fixed materials for ground, metal, wood and rubber outdoors, followed by two makers for painted
 * surfaces that differ only in colour. The constants are single shared objects, so a variation
 * needs a copy rather than a change in place.
 */
export const grass: Material = { colour: '#6f8052', pattern: { kind: 'grass', size: 7, strength: 0.8 }, outdoors: true };
export const asphalt: Material = { colour: '#74787f', pattern: { kind: 'asphalt', size: 5 }, outdoors: 'paved' };
export const concrete: Material = { colour: '#a9a59c', pattern: { kind: 'tiles', size: 5 }, outdoors: 'paved' };
export const gravel: Material = { colour: '#a3947d', pattern: { kind: 'carpet', size: 2.5, strength: 0.8 }, outdoors: true };
/**
 * Paint uses the same kind of pattern as the asphalt, but finer and with a strength of only 0.35.
 * Like asphalt and concrete it is marked 'paved', where the other materials here have `true`.
 */
export const runwayPaint: Material = {
  colour: '#e6e2d6',
  pattern: { kind: 'asphalt', size: 1.5, strength: 0.35 },
  outdoors: 'paved',
};
export const steel: Material = { colour: '#8b929e', gloss: 0.1, blur: 0.3, outdoors: true };
export const darkSteel: Material = { colour: '#3a4050', gloss: 0.06, blur: 0.3, outdoors: true };
export const bark: Material = { colour: '#5f4a3c', pattern: { kind: 'mottled', size: 0.3 }, outdoors: true };
export const timber: Material = { colour: '#8a6a4e', pattern: { kind: 'grain', size: 1 }, outdoors: true };
export const rubber: Material = { colour: '#26282e', outdoors: true };

/** Painted walls of sheet metal, in any colour. */
export const ribbedMetal = (colour: string): Material => ({
  colour,
  pattern: { kind: 'ribs', size: 0.24, strength: 0.5 },
  outdoors: true,
});
export const paintedSurface = (colour: string): Material => ({
  colour,
  pattern: { kind: 'mottled', size: 2.5, strength: 0.22 },
  outdoors: true,
});
