/** Decides how full the aircraft is on an offered mission: a share of its capacity, in steps of a hundredth of a percent. */
import type { MissionType } from '../records/mission.ts';

/** The name of these load rules. Stored offers that were made under other rules aren't shown again. */
export const MISSION_LOAD_FACTOR_POLICY_KEY = 'lf-30-100-d09-bounded-5pp-v1';

const LOAD_FACTOR_PRECISION = 10_000;
/** With a dispatcher who guarantees a load factor, the random load factor is varied by up to this much. */
const D09_VARIATION = 0.05;

const typeMinimum = (missionType: MissionType): number => (missionType === 'Smuggling' ? 0.5 : 0.3);

const canonicalizeMissionLoadFactor = (loadFactor: number): number =>
  Math.round(loadFactor * LOAD_FACTOR_PRECISION) / LOAD_FACTOR_PRECISION;

export const rollMissionBaseLoadFactor = (missionType: MissionType, rng: () => number): number => {
  const minimum = typeMinimum(missionType);
  return canonicalizeMissionLoadFactor(minimum + rng() * (1 - minimum));
};

/** Raises the load factor to `d09`, which is the lowest load factor that a dispatcher guarantees, or 0 without a guarantee. */
export const applyD09LoadFactorFloor = (base: number, d09: number): number =>
  canonicalizeMissionLoadFactor(Math.min(1, d09 > 0 ? Math.max(d09, base) : base));

export const missionLoadFactorBounds = (
  missionType: MissionType,
  base: number,
  d09: number,
): { readonly min: number; readonly max: number } => {
  const floor = canonicalizeMissionLoadFactor(Math.min(1, Math.max(typeMinimum(missionType), d09)));
  const centre = applyD09LoadFactorFloor(base, floor);
  return {
    min: canonicalizeMissionLoadFactor(Math.max(floor, centre - D09_VARIATION)),
    max: canonicalizeMissionLoadFactor(Math.min(1, centre + D09_VARIATION)),
  };
};

export const rollMissionLoadFactor = (missionType: MissionType, d09: number, rng: () => number): number => {
  const base = rollMissionBaseLoadFactor(missionType, rng);
  if (d09 <= 0) return base;
  // Most random load factors are below the guaranteed one, and are raised to it. Without a second random number, all these offers
  // would be equally full.
  const { min, max } = missionLoadFactorBounds(missionType, base, d09);
  return canonicalizeMissionLoadFactor(min + rng() * (max - min));
};
