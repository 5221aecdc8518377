/** Grades a landing by its vertical speed at the touchdown. */
import type { CatalogueAircraft } from '../records/aircraft.ts';
import { type LandingGrade, landingGrades, type MissionType } from '../records/mission.ts';

export type AircraftGroupForLandingGrade = 'LIGHT' | 'TURBOPROP' | 'JET' | 'AIRLINER' | 'HEAVY';
type Limits = readonly [number, number, number, number, number, number];

/**
 * The highest vertical speed for each grade in feet per minute, best grade first. Beyond the last value, the landing is a crash.
 */
export const LANDING_THRESHOLDS: Readonly<Record<AircraftGroupForLandingGrade, Limits>> = {
  LIGHT: [100, 200, 350, 500, 900, 1500],
  TURBOPROP: [130, 240, 400, 550, 900, 1500],
  JET: [150, 270, 450, 600, 900, 1500],
  AIRLINER: [180, 300, 500, 650, 900, 1500],
  HEAVY: [220, 350, 550, 700, 900, 1500],
};
/** The limits for an aircraft that wasn't recognised. */
export const LEGACY_THRESHOLDS: Limits = [150, 250, 400, 600, 900, 1500];

/** The ids of the heavy airliners, for which the limits are the mildest. */
export const HEAVY_IDS: ReadonlySet<string> = new Set([
  'AL001',
  'AL005',
  'AL006',
  'AL007',
  'AL008',
  'AL009',
  'AL010',
  'AL012',
  'AL014',
  'AL015',
  'AL016',
  'AL017',
  'AL018',
  'AL019',
  'AL020',
  'AL021',
]);

/** The points by which a landing changes the company's reputation. */
export const LANDING_REP: Readonly<Record<LandingGrade, number>> = {
  Excellent: 1,
  Good: 0.5,
  Firm: 0,
  Hard: -0.5,
  Severe: -2,
  Structural: -4,
  Crash: -7,
};

type LandedAircraft = Pick<CatalogueAircraft, 'category' | 'aircraft_id'>;

export const landingGroupForAircraft = (aircraft: LandedAircraft | null | undefined): AircraftGroupForLandingGrade | null => {
  switch (aircraft?.category) {
    case 'Single Piston':
    case 'Multi Piston':
      return 'LIGHT';
    case 'Turboprop':
      return 'TURBOPROP';
    case 'Jet':
      return 'JET';
    case 'Airliner':
      return HEAVY_IDS.has(aircraft.aircraft_id) ? 'HEAVY' : 'AIRLINER';
    default:
      return null;
  }
};

/**
 * Returns the grade of a landing. The limits are stricter with passengers, and milder for a skilled pilot (`p09`) or an
 * experienced player.
 */
export const evaluateLandingGrade = (
  fpm: number | null | undefined,
  missionType: MissionType,
  p09 = 0,
  levelRelaxation = 0,
  group: AircraftGroupForLandingGrade | null = null,
): LandingGrade => {
  // A landing whose touchdown wasn't measured never counts as a crash.
  if (fpm == null || !Number.isFinite(fpm)) return 'Firm';
  const strictness = missionType === 'VIP' ? 0.9 : missionType === 'PAX' ? 0.95 : 1;
  const factor = strictness * (1 + p09 + levelRelaxation);
  const limits = group ? LANDING_THRESHOLDS[group] : LEGACY_THRESHOLDS;
  return landingGrades[limits.findIndex((limit) => Math.abs(fpm) <= Math.round(limit * factor))] ?? 'Crash';
};

/**
 * Grades a landing by the limits for this aircraft. An `fpm` of 0 means that the touchdown wasn't measured, except on a check
 * ride.
 */
export const deriveLandingGrade = (
  fpm: number,
  mission: { readonly missionType: MissionType; readonly isCheckRide?: boolean },
  aircraft: LandedAircraft | null,
  relief: { readonly p09?: number; readonly levelRelaxation?: number } = {},
): LandingGrade =>
  evaluateLandingGrade(
    fpm === 0 && !mission.isCheckRide ? null : fpm,
    mission.missionType,
    relief.p09,
    relief.levelRelaxation,
    landingGroupForAircraft(aircraft),
  );
