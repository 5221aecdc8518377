/** How a type of the catalogue flies: its own cruise and ceiling, and the rest as is usual for its class. */
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';

export interface Performance {
  /** True airspeed, which is the ground speed: there is no wind. */
  readonly cruiseKts: number;
  /** At the touchdown, and nearly at the lift-off. */
  readonly approachKts: number;
  /** Near the sea; less with the height. */
  readonly climbFpm: number;
  readonly ceilingFt: number;
  /** The highest cruise that is usual. */
  readonly highestCruiseFt: number;
}

interface ClassFigures {
  readonly approachKts: number;
  readonly climbFpm: number;
  /** Highest usual cruise as a share of the ceiling. */
  readonly cruiseShare: number;
}

const classes: Readonly<Record<CatalogueAircraft['category'], ClassFigures>> = {
  'Single Piston': { approachKts: 65, climbFpm: 750, cruiseShare: 0.6 },
  'Multi Piston': { approachKts: 85, climbFpm: 1200, cruiseShare: 0.6 },
  Turboprop: { approachKts: 95, climbFpm: 1600, cruiseShare: 0.85 },
  Jet: { approachKts: 110, climbFpm: 3000, cruiseShare: 0.9 },
  Airliner: { approachKts: 138, climbFpm: 2400, cruiseShare: 0.9 },
  Military: { approachKts: 130, climbFpm: 2200, cruiseShare: 0.85 },
  Drone: { approachKts: 40, climbFpm: 700, cruiseShare: 0.2 },
};

/** The game takes nothing slower for a take-off than 50 kt. */
const SLOWEST_CRUISE_KTS = 60;

export const performanceOf = ({ category, cruise_speed_kts, service_ceiling_ft }: CatalogueAircraft): Performance => {
  const { approachKts, climbFpm, cruiseShare } = classes[category];
  const ceilingFt = service_ceiling_ft ?? 14_000;
  return {
    cruiseKts: Math.max(SLOWEST_CRUISE_KTS, cruise_speed_kts ?? 120),
    approachKts,
    climbFpm,
    ceilingFt,
    highestCruiseFt: ceilingFt * cruiseShare,
  };
};

/** Indicated 250 kt below 10,000 ft and 300 kt above; the thinner the air, the faster that is. */
export const speedLimitKts = (altitudeFt: number): number =>
  (altitudeFt < 10_000 ? 250 : 300) * (1 + Math.max(0, altitudeFt) / 50_000);
