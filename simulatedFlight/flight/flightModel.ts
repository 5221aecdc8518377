/**
 * Moves an aircraft along its flight plan. The functions are pure: the same plan, state and times give the same flight, so a test
 * can fly an hour in milliseconds.
 */

import { getLegalSpeedLimitKts } from './aircraftPerformance.ts';
import { FEET_PER_NM } from './airfield.ts';
import type { FlightPlan } from './flightPlan.ts';

export interface FlightState {
  /** Simulated seconds since the beginning. In fast motion they pass faster than real ones. */
  readonly timeSec: number;
  readonly alongNm: number;
  readonly altitudeFt: number;
  readonly speedKts: number;
  readonly verticalFpm: number;
  readonly gForce: number;
  readonly onGround: boolean;
  /** The `timeSec` of the touchdown. */
  readonly landedAtSec: number | null;
}

export const parkedState = ({ fromFt }: FlightPlan): FlightState => ({
  timeSec: 0,
  alongNm: 0,
  altitudeFt: fromFt,
  speedKts: 0,
  verticalFpm: 0,
  gForce: 1,
  onGround: true,
  landedAtSec: null,
});

const SECONDS_PER_HOUR = 3600;
/** How many feet per minute a falling body gains each second. */
const GRAVITY = 32.2 * 60;
const TAXI_KTS = 20;
const TAXI_TURN_KTS = 9;
/** Knots per second. */
const BRAKES = 3;
const AIR_BRAKES = 1;
const THRUST = 2;

const clamp = (value: number, least: number, most: number): number => Math.min(most, Math.max(least, value));
const smooth = (share: number): number => {
  const x = clamp(share, 0, 1);
  return x * x * (3 - 2 * x);
};

/** Returns the highest speed from which the aircraft can still slow down to `kts` within this distance. */
const slowingTo = (kts: number, withinNm: number, braking: number): number =>
  Math.sqrt(kts * kts + 2 * braking * SECONDS_PER_HOUR * Math.max(0, withinNm));

/** Returns the height of the ground. It changes between the two airports, but never near them. */
const groundFt = ({ fromFt, toFt, lineUpNm, aimNm }: FlightPlan, alongNm: number): number =>
  fromFt + (toFt - fromFt) * smooth(((alongNm - lineUpNm) / (aimNm - lineUpNm) - 0.2) / 0.6);

export const heightAboveGroundFt = (plan: FlightPlan, { altitudeFt, alongNm }: FlightState): number =>
  altitudeFt - groundFt(plan, alongNm);

/** Returns the strength of the wind's gusts, between -1 and 1. */
const gust = (seed: number, timeSec: number): number =>
  (Math.sin(timeSec / 3.1 + seed) + Math.sin(timeSec / 7.7 + seed * 2.3) + Math.sin(timeSec / 19 + seed * 5.1)) / 3;

const roll = (plan: FlightPlan, state: FlightState, sec: number): FlightState => {
  const { path, lineUpNm, exitNm, performance, takeoffRunNm, touchdown } = plan;
  const { alongNm, speedKts, landedAtSec } = state;
  const timeSec = state.timeSec + sec;
  const takeoffKts = performance.approachKts * 1.1;
  const toStandNm = path.lengthNm - alongNm;
  const taxiKts = path.radiusAt(alongNm) < 1 ? TAXI_TURN_KTS : TAXI_KTS;

  let nextKts: number;
  if (timeSec <= plan.parkedSec || toStandNm < 0.0002) nextKts = 0;
  else if (alongNm < lineUpNm || alongNm >= exitNm) {
    const wishedKts = Math.min(taxiKts, slowingTo(0, toStandNm, 1));
    nextKts = clamp(wishedKts, speedKts - BRAKES * sec, speedKts + sec);
  } else if (landedAtSec === null) {
    nextKts = speedKts + ((takeoffKts * takeoffKts) / (2 * takeoffRunNm * SECONDS_PER_HOUR)) * sec;
  } else {
    // The aircraft brakes just hard enough to leave the runway at its exit.
    const braking = (speedKts * speedKts - TAXI_KTS * TAXI_KTS) / (2 * Math.max(0.01, exitNm - alongNm) * SECONDS_PER_HOUR);
    nextKts = Math.max(TAXI_KTS, speedKts - braking * sec);
  }

  // The g-force of the touchdown lasts for half a second, so that no sample misses it, and then fades.
  const sinceTouchdown = landedAtSec === null ? Number.POSITIVE_INFINITY : timeSec - landedAtSec;
  const load = (touchdown.gForce - 1) * Math.exp(-Math.max(0, sinceTouchdown - 0.5) / 0.4);
  const bumps = (Math.sin(timeSec * 9) * Math.min(speedKts, 100)) / 5000;
  return {
    ...state,
    timeSec,
    alongNm: alongNm + (nextKts * sec) / SECONDS_PER_HOUR,
    speedKts: nextKts,
    verticalFpm: 0,
    gForce: 1 + load + bumps,
    onGround: landedAtSec !== null || nextKts < takeoffKts,
  };
};

/**
 * Returns how fast the aircraft sinks while it flares, just before the touchdown, and null higher up. In the last three seconds,
 * it already sinks as fast as at the touchdown.
 */
const flareFpm = ({ touchdown, descentFtPerNm }: FlightPlan, height: number, speedKts: number): number | null => {
  const glideFpm = (descentFtPerNm * speedKts) / 60;
  const heldFt = (touchdown.fpm / 60) * 3;
  const flareFt = (Math.max(glideFpm, touchdown.fpm) / 60) * 4;
  const share = (height - heldFt) / flareFt;
  return share >= 1 ? null : touchdown.fpm + (glideFpm - touchdown.fpm) * Math.max(0, share);
};

const fly = (plan: FlightPlan, state: FlightState, sec: number): FlightState => {
  const { performance, aimNm, finalNm, cruiseFt, descentFtPerNm, toFt, path } = plan;
  const { alongNm, altitudeFt, speedKts, verticalFpm } = state;
  const timeSec = state.timeSec + sec;
  const height = heightAboveGroundFt(plan, state);

  const wishedKts = Math.min(
    performance.cruiseKts * (verticalFpm > 300 ? 0.8 : 1),
    getLegalSpeedLimitKts(altitudeFt),
    slowingTo(performance.approachKts, finalNm - alongNm, AIR_BRAKES / 2),
  );
  const nextKts = clamp(wishedKts, speedKts - AIR_BRAKES * sec, speedKts + THRUST * sec);

  const slopeFt = toFt + (aimNm - alongNm) * descentFtPerNm;
  const isDescending = slopeFt < cruiseFt;
  const slopeFpm = isDescending ? (-descentFtPerNm * speedKts) / 60 : 0;
  const thinAir = clamp(1 - (0.75 * altitudeFt) / performance.ceilingFt, 0.2, 1);
  const climbFpm = Math.max(performance.climbFpm * thinAir, (plan.leastClimbFtPerNm * speedKts) / 60);
  const awayFt = Math.min(cruiseFt, slopeFt) - altitudeFt;
  const wishedFpm = clamp(slopeFpm + awayFt * 4, Math.min(-1500, slopeFpm * 1.6), climbFpm);
  const roughness = 60 * smooth((height - 200) / 1000);
  const steered = clamp(wishedFpm + roughness * gust(plan.seed, timeSec), verticalFpm - 250 * sec, verticalFpm + 250 * sec);
  const flare = alongNm > finalNm ? flareFpm(plan, height, speedKts) : null;
  const nextFpm = flare === null ? steered : -flare;

  const nextNm = alongNm + (nextKts * sec) / SECONDS_PER_HOUR;
  const nextFt = altitudeFt + (nextFpm * sec) / 60;
  if (alongNm > finalNm && nextFt <= toFt) {
    const landed = { ...state, timeSec, alongNm: nextNm, altitudeFt: toFt, speedKts: nextKts, verticalFpm: 0 };
    return { ...landed, gForce: plan.touchdown.gForce, onGround: true, landedAtSec: timeSec };
  }
  const turning = (nextKts / SECONDS_PER_HOUR) ** 2 / (path.radiusAt(nextNm) * (32.2 / FEET_PER_NM));
  const load = Math.hypot(1, turning) + (nextFpm - verticalFpm) / sec / GRAVITY;
  const gForce = state.gForce + (load - state.gForce) * Math.min(1, sec);
  return { ...state, timeSec, alongNm: nextNm, altitudeFt: nextFt, speedKts: nextKts, verticalFpm: nextFpm, gForce };
};

/**
 * Returns the longest time, in simulated seconds, that can be computed in one step. It is shorter near the ground, where the
 * touchdown must be exact.
 */
const longestStepSec = (plan: FlightPlan, state: FlightState): number => {
  if (state.onGround) return 0.5;
  return heightAboveGroundFt(plan, state) < 200 ? 0.1 : 1;
};

/**
 * From `MEASURED_FT` above the ground until `MEASURED_SEC` after the touchdown, the flight is at most 8 times as fast as in
 * reality, so that the game can measure the landing.
 */
const MEASURED_FT = 60;
const MEASURED_SEC = 4;
const MEASURED_RATE = 8;

/**
 * Below the height `ft`, an aircraft sinks at most `ftPerSec` in a real second. If it sank faster, the game would miss the
 * touchdown, because the game gets only one sample a second above 500 ft.
 */
const sinksBelow = [
  { ft: 200, ftPerSec: 100 },
  { ft: 700, ftPerSec: 300 },
];

const fastestToGround = (plan: FlightPlan, state: FlightState): number => {
  const height = heightAboveGroundFt(plan, state);
  if (height < MEASURED_FT) return MEASURED_RATE;
  const limit = sinksBelow.find(({ ft }) => height < ft);
  const slopeFtPerSec = (plan.descentFtPerNm * state.speedKts) / SECONDS_PER_HOUR;
  return limit ? Math.max(MEASURED_RATE, Math.floor(limit.ftPerSec / slopeFtPerSec)) : Number.POSITIVE_INFINITY;
};

/**
 * Limits fast motion to two thirds of the remaining way in each second. If fast motion ended suddenly, the game would judge the
 * last long step to be a teleport.
 */
const fastestToArrival = ({ aimNm }: FlightPlan, { alongNm, speedKts }: FlightState): number =>
  Math.ceil((Math.max(1, aimNm - alongNm) * 0.67 * SECONDS_PER_HOUR) / speedKts);

/** Returns the rate at which the flight really runs. Fast motion is slower near the ground and near the destination. */
export const actualSimRate = (plan: FlightPlan, state: FlightState, simRate: number): number => {
  const { timeSec, onGround, speedKts, landedAtSec } = state;
  if (timeSec < plan.parkedSec) return Math.min(1, simRate);
  if (onGround && speedKts <= TAXI_KTS) return simRate;
  if (landedAtSec !== null && timeSec > landedAtSec + MEASURED_SEC) return Math.min(4 * MEASURED_RATE, simRate);
  return Math.min(fastestToGround(plan, state), fastestToArrival(plan, state), simRate);
};

/** Returns the flight's state after this many real seconds. In fast motion, more simulated time than that passes. */
export const advanceFlightState = (plan: FlightPlan, state: FlightState, seconds: number, simRate = 1): FlightState => {
  let [now, rest] = [state, seconds];
  while (rest > 1e-6) {
    const rate = actualSimRate(plan, now, simRate);
    const sec = Math.min(longestStepSec(plan, now), rest * rate);
    now = now.onGround ? roll(plan, now, sec) : fly(plan, now, sec);
    rest -= sec / rate;
  }
  return now;
};

export type FlightPhase =
  'parked' | 'taxi' | 'take-off' | 'climb' | 'cruise' | 'descent' | 'approach' | 'landed' | 'taxi in' | 'arrived';

export const flightPhaseOf = (plan: FlightPlan, state: FlightState): FlightPhase => {
  const { alongNm, onGround, speedKts, verticalFpm, landedAtSec } = state;
  if (landedAtSec !== null) {
    if (alongNm < plan.exitNm) return 'landed';
    return speedKts > 0 ? 'taxi in' : 'arrived';
  }
  if (onGround) {
    if (alongNm === 0) return 'parked';
    return alongNm < plan.lineUpNm ? 'taxi' : 'take-off';
  }
  if (alongNm > plan.finalNm) return 'approach';
  if (verticalFpm < -300) return 'descent';
  return verticalFpm > 300 || alongNm < plan.lineUpNm + 3 ? 'climb' : 'cruise';
};

/** Moves the aircraft as a cheat would: to the last miles of the way, at the right height to land. */
export const jumpToArrival = (plan: FlightPlan, state: FlightState): FlightState => {
  if (state.landedAtSec !== null) return state;
  const alongNm = Math.max(state.alongNm, plan.finalNm - 3);
  const altitudeFt = plan.toFt + (plan.aimNm - alongNm) * plan.descentFtPerNm;
  const speedKts = Math.min(plan.performance.cruiseKts, plan.performance.approachKts * 1.2);
  return { ...state, alongNm, altitudeFt, speedKts, verticalFpm: 0, gForce: 1, onGround: false };
};

export const fallToGround = (plan: FlightPlan, state: FlightState): FlightState => ({
  ...state,
  altitudeFt: groundFt(plan, state.alongNm),
  speedKts: 0,
  verticalFpm: 0,
  gForce: 1,
  onGround: true,
});
