import type { Finish } from './mesh.ts';

export const livery: Finish = { colour: 'livery', gloss: 0.7 };
export const white: Finish = { colour: '#f0f0f3', gloss: 0.6 };
export const grey: Finish = { colour: '#b9bfca', gloss: 0.4 };
export const steel: Finish = { colour: '#c9ccd6', gloss: 0.6, metal: 0.85 };
export const dark: Finish = { colour: '#1f212b', gloss: 0.3 };
export const rubber: Finish = { colour: '#26262e', gloss: 0.15 };
export const hub: Finish = { colour: '#c9ccd6', gloss: 0.5, metal: 0.3 };
