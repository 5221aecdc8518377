/** The story of each global contract, by the id of its template. */
import type { Texts } from '../lookUp.ts';

export const contractBriefs = {} satisfies Texts;
