/** Computes the player's experience (XP) for a completed mission from flight time, weather and landing. */
import { competitiveMissionXpBase } from '../missions/missionFromClaimedContract.ts';
import type { ActiveMission, FlightCategory, LandingGrade } from '../records/mission.ts';
import type { FlightTimeForXp } from '../records/missionProgress.ts';

/** Flight time beyond this multiple of the expected time earns no experience. */
const MISSION_TIME_XP_CAP_MULT = 1.2;

const WEATHER_XP: Readonly<Record<FlightCategory, number>> = { VFR: 0, MVFR: 15, IFR: 50, LIFR: 80 };

const LANDING_XP: Readonly<Record<LandingGrade, number>> = {
  Excellent: 30,
  Good: 15,
  Firm: 0,
  Hard: -5,
  Severe: -15,
  Structural: -20,
  Crash: -30,
};

/**
 * Returns the factor for the experience that one hour of a flight earns: 1 for the first hour, more for each hour up to the
 * sixth, then less again, down to 1.
 */
const hourFactor = (hour: number): number => (hour <= 6 ? 1 + 0.4 * (hour - 1) : Math.max(1, 3 - 0.2 * (hour - 6)));

export const calcMissionTimeXp = (flownMin: number, expectedMin: number, competitive = false): number => {
  const hours = Math.min(Math.max(0, flownMin), MISSION_TIME_XP_CAP_MULT * Math.max(0, expectedMin)) / 60;
  const xpPerHour = competitive ? 50 : 100;
  const wholeHours = Math.floor(hours);
  let xp = (hours - wholeHours) * xpPerHour * hourFactor(wholeHours + 1);
  for (let hour = 1; hour <= wholeHours; hour++) xp += xpPerHour * hourFactor(hour);
  return Math.round(xp);
};

interface FlownMission {
  /** Null when the weather isn't known, which counts as good weather. */
  readonly departureWeather: FlightCategory | null;
  readonly arrivalWeather: FlightCategory | null;
  readonly flownMin: number;
  readonly expectedMin: number;
  readonly landingGrade: LandingGrade;
  readonly competitive?: boolean;
}

/** Returns the experience for a mission, which is never negative, however hard the landing was. */
export const calcMissionXp = (flown: FlownMission): number =>
  Math.max(
    0,
    calcMissionTimeXp(flown.flownMin, flown.expectedMin, flown.competitive) +
      WEATHER_XP[flown.departureWeather ?? 'VFR'] +
      WEATHER_XP[flown.arrivalWeather ?? 'VFR'] +
      LANDING_XP[flown.landingGrade],
  );

/**
 * Returns the experience before and after all boosts. `h04` is the fraction that the assigned HR staff add by their skill H04.
 */
export const buildXp = (
  mission: Pick<ActiveMission, 'isCompetitive' | 'competitiveCreatedAt' | 'xpBoostMult'>,
  flight: Pick<FlownMission, 'departureWeather' | 'arrivalWeather' | 'landingGrade'> & {
    readonly timing: FlightTimeForXp | undefined;
    /** Null when the distance isn't known. In that case, the whole flight time earns experience. */
    readonly distanceNm: number | null;
    readonly cruiseSpeedKts: number;
  },
  h04 = 0,
): { readonly xpBase: number; readonly xpGained: number } => {
  const { timing, distanceNm, cruiseSpeedKts } = flight;
  const flownMin = (timing?.settledSec ?? timing?.elapsedSec ?? 0) / 60;
  const expectedMin = distanceNm && distanceNm > 0 && cruiseSpeedKts > 0 ? (distanceNm / cruiseSpeedKts) * 60 : flownMin;
  const flownXp = calcMissionXp({ ...flight, flownMin, expectedMin, competitive: mission.isCompetitive ?? false });
  const xpBase = competitiveMissionXpBase(mission, flownXp);
  return { xpBase, xpGained: Math.round(xpBase * (mission.xpBoostMult ?? 1) * (1 + h04)) };
};
