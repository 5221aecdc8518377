/** Conditions about the newest flight, by which several characters choose what to say. */
import type { DialogueContext } from '../chooseDialogueLine.ts';

type Occasion = (context: DialogueContext) => boolean;

const landed =
  (...grades: readonly string[]): Occasion =>
  ({ lastFlight }) =>
    grades.includes(lastFlight?.landing_grade ?? '');

export const hasWreckedAircraft = landed('Crash', 'Gear');
export const hasLandedHard = landed('Hard');
export const hasLandedSmoothly = landed('Excellent', 'Good');

export const hasFlownInBadWeather: Occasion = ({ lastFlight }) => ['IFR', 'LIFR'].includes(lastFlight?.weather_cat ?? '');

/** Whether the newest flight was at least 60 % as long as the aircraft's range. */
export const hasFlownFar: Occasion = ({ lastFlight: { distance_nm, aircraft_range_nm } = {} }) =>
  !!distance_nm && !!aircraft_range_nm && distance_nm / aircraft_range_nm >= 0.6;
