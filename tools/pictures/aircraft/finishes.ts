/*
 * Finishes shared by the aircraft parts; a part should pass these very objects, since the mesh
 * looks finishes up by identity and would list an equal copy separately.
 */
import type { SurfaceFinish } from './mesh.ts';

export const livery: SurfaceFinish = { colour: 'livery', gloss: 0.7 };
export const white: SurfaceFinish = { colour: '#f0f0f3', gloss: 0.6 };
export const grey: SurfaceFinish = { colour: '#b9bfca', gloss: 0.4 };
export const steel: SurfaceFinish = { colour: '#c9ccd6', gloss: 0.6, metal: 0.85 };
export const darkGrey: SurfaceFinish = { colour: '#1f212b', gloss: 0.3 };
export const rubber: SurfaceFinish = { colour: '#26262e', gloss: 0.15 };
export const wheelHubFinish: SurfaceFinish = { colour: '#c9ccd6', gloss: 0.5, metal: 0.3 };
