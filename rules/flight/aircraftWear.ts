/** Computes how much a flight wears out its aircraft, in hours. */
import { calcMaintenanceRemaining } from '../fleet/maintenanceInterval.ts';
import type { OwnedAircraftRow } from '../records/aircraft.ts';

/** The minutes on the ground that the Hobbs meter adds to each flight. */
const GROUND_MINUTES = 25;

const toHundredths = (hours: number): number => Math.round(hours * 100) / 100;

interface FlightWear {
  readonly hobbs_hours: number;
  /** Null when the aircraft's remaining life isn't known. */
  readonly remaining_life_hours: number | null;
  /** Whether the aircraft is worn out, and never flies again. */
  readonly lifeDepleted: boolean;
}

/**
 * Returns the aircraft's flight hours and remaining life after the flight. `p08` is the fraction of the wear that the crew's
 * skill P08 prevents, and `intervalFactor` the factor by which mechanics at the departure extend the maintenance interval.
 */
export const wearAfterFlight = (
  aircraft: Pick<OwnedAircraftRow, 'category' | 'hobbs_hours' | 'last_maintenance_at' | 'remaining_life_hours'>,
  flight: {
    readonly distanceNm: number;
    readonly cruiseSpeedKts: number;
    readonly p08: number;
    readonly intervalFactor?: number;
  },
): FlightWear => {
  const { category, hobbs_hours, last_maintenance_at, remaining_life_hours } = aircraft;
  const flightHours = flight.distanceNm / flight.cruiseSpeedKts;
  const hobbsAfter = hobbs_hours + Math.round(flightHours * 60 + GROUND_MINUTES) / 60;
  if (remaining_life_hours === null) return { hobbs_hours: hobbsAfter, remaining_life_hours: null, lifeDepleted: false };

  let life = toHundredths(remaining_life_hours - toHundredths(flightHours * (1 - flight.p08)));
  const before = calcMaintenanceRemaining(hobbs_hours, category, last_maintenance_at, flight.intervalFactor);
  const after = calcMaintenanceRemaining(hobbsAfter, category, last_maintenance_at, flight.intervalFactor);
  const wasMaintained = Number.isFinite(Number.parseFloat(last_maintenance_at ?? ''));
  if (before.overdue) {
    life = toHundredths(life * 0.99);
  } else if (after.overdue && wasMaintained) {
    // Flying with overdue maintenance costs extra life. If the maintenance fell due during this flight, only the hours after that
    // moment count.
    life = toHundredths(life * (1 - (after.usedH - after.intervalH) / after.intervalH / 100));
  }
  return { hobbs_hours: hobbsAfter, remaining_life_hours: life, lifeDepleted: life <= 0 };
};
