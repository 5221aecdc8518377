/** Computes how an aircraft type flies. Cruise speed and ceiling come from the catalogue, the rest is usual for its category. */
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';

export interface AircraftPerformance {
  /** True airspeed. It equals the ground speed, because the simulated wind only moves aircraft up and down. */
  readonly cruiseKts: number;
  /** The speed at the touchdown. At the lift-off, it is a little higher. */
  readonly approachKts: number;
  /** The climb rate near sea level. It decreases with the altitude. */
  readonly climbFpm: number;
  readonly ceilingFt: number;
  /** The highest usual cruise altitude. */
  readonly highestCruiseFt: number;
}

interface ClassFigures {
  readonly approachKts: number;
  readonly climbFpm: number;
  /** The highest usual cruise altitude, as a share of the ceiling. */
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

/** No aircraft cruises more slowly than this, because the game only recognises a take-off above 50 kt. */
const SLOWEST_CRUISE_KTS = 60;

export const aircraftPerformanceOf = ({
  category,
  cruise_speed_kts,
  service_ceiling_ft,
}: CatalogueAircraft): AircraftPerformance => {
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

/**
 * Returns the highest allowed speed as true airspeed. The limit is an indicated airspeed of 250 kt below 10,000 ft, and 300 kt
 * above. In thin air, true airspeed is higher than indicated airspeed.
 */
export const getLegalSpeedLimitKts = (altitudeFt: number): number =>
  (altitudeFt < 10_000 ? 250 : 300) * (1 + Math.max(0, altitudeFt) / 50_000);
