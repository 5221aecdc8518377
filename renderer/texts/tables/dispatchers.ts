/** The ten dispatchers in their own words. */
import type { Texts } from '../lookUp.ts';

export const dispatchers = {} satisfies Texts;
