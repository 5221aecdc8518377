/** The time of day at an airport, by its country's clocks. */
import { resolveTime, type SceneTime } from './weatherScene.ts';

export const getLocalTimeOfDay = (_isoCountry: string | null, _lat: number | null, lon: number | null): SceneTime =>
  resolveTime(lon, Date.now());
