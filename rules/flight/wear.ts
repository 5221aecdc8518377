/** What a flight takes from its aircraft. Hours. */
import { calcMaintenanceRemaining } from '../fleet/maintenanceInterval.ts';
import type { OwnedAircraftRow } from '../records/aircraft.ts';

/** Minutes on the ground that count on the Hobbs meter. */
const GROUND_MINUTES = 25;

const toHundredths = (hours: number): number => Math.round(hours * 100) / 100;

interface FlightWear {
  readonly hobbs_hours: number;
  /** Null for an aircraft without a life of its own. */
  readonly remaining_life_hours: number | null;
  /** It never flies again. */
  readonly lifeDepleted: boolean;
}

/** `p08` is the sum of that skill over the crew, a fraction of the life that they save. */
export const wearAfterFlight = (
  aircraft: Pick<OwnedAircraftRow, 'category' | 'hobbs_hours' | 'last_maintenance_at' | 'remaining_life_hours'>,
  flight: { readonly distanceNm: number; readonly cruiseSpeedKts: number; readonly p08: number },
): FlightWear => {
  const { category, hobbs_hours, last_maintenance_at, remaining_life_hours } = aircraft;
  const flightHours = flight.distanceNm / flight.cruiseSpeedKts;
  const hobbsAfter = hobbs_hours + Math.round(flightHours * 60 + GROUND_MINUTES) / 60;
  if (remaining_life_hours === null) return { hobbs_hours: hobbsAfter, remaining_life_hours: null, lifeDepleted: false };

  let life = toHundredths(remaining_life_hours - toHundredths(flightHours * (1 - flight.p08)));
  const before = calcMaintenanceRemaining(hobbs_hours, category, last_maintenance_at);
  const after = calcMaintenanceRemaining(hobbsAfter, category, last_maintenance_at);
  const wasMaintained = Number.isFinite(Number.parseFloat(last_maintenance_at ?? ''));
  if (before.overdue) {
    life = toHundredths(life * 0.99);
  } else if (after.overdue && wasMaintained) {
    // The maintenance fell due on the way: only the part flown after that costs extra.
    life = toHundredths(life * (1 - (after.usedH - after.intervalH) / after.intervalH / 100));
  }
  return { hobbs_hours: hobbsAfter, remaining_life_hours: life, lifeDepleted: life <= 0 };
};
