/** Computes how long aircraft and people travel without a mission, and what it costs. Decides which aircraft can be ferried. */
import type { AircraftCategory, OwnedAircraftRow } from '../records/aircraft.ts';

/** Cruise speeds in knots, for types without one in the catalogue. The keys are aircraft categories and mission classes. */
export const CRUISE_SPEED_FB: Readonly<Record<string, number>> = {
  Single: 120,
  Multi: 200,
  Jet: 400,
  Airliner: 460,
  'Single Piston': 120,
  'Multi Piston': 200,
  Turboprop: 200,
};
const SLOWEST_KTS = 105;

export const MIN_DURATION_MS = 60_000;
/** Ferries and moves to the hub are 20 times as fast as a real flight. */
const TIME_LAPSE = 20;

/** Returns how long a ferry takes, at least `MIN_DURATION_MS`. The result isn't rounded. */
export const calcFerryDurationMs = (distanceNm: number, cruiseSpeedKts?: number | null): number => {
  const flightSeconds = (distanceNm / (cruiseSpeedKts || SLOWEST_KTS)) * 3600;
  return Math.max(MIN_DURATION_MS, (flightSeconds / TIME_LAPSE) * 1000);
};

/** Returns the cruise speed of the type, or the usual one of its category. */
export const ferrySpeedKts = (cruiseSpeedKts: number | null | undefined, category: string): number =>
  cruiseSpeedKts || CRUISE_SPEED_FB[category] || SLOWEST_KTS;

/** The fuel consumption of types without one in the catalogue. The keys are aircraft categories and mission classes. */
const usualLitresPerHour: Readonly<Record<string, number>> = {
  'Single Piston': 30,
  'Multi Piston': 114,
  Turboprop: 114,
  Single: 30,
  Multi: 114,
  Jet: 946,
  Airliner: 3407,
};

/** Returns the fuel consumption of the type, or the usual one of its category. */
export const litresPerHour = (fuelBurnLph: number | null | undefined, category: string): number =>
  fuelBurnLph ?? usualLitresPerHour[category] ?? 30;

/** Returns the price in dollars for one person who travels without an aircraft, or for an aircraft that is ferried. */
export const calculateRelocationCost = (distanceNm: number): number => Math.round(distanceNm / 2);

/** Cruise speeds in knots, only for the cost of the player's journeys. They differ from `CRUISE_SPEED_FB` on purpose. */
const AIRCRAFT_CRUISE_SPEED_KTS: Readonly<Record<AircraftCategory, number>> = {
  'Single Piston': 105,
  'Multi Piston': 140,
  Turboprop: 220,
  Jet: 400,
  Airliner: 460,
};
/** US gallons an hour. */
const AIRCRAFT_FUEL_GPH: Readonly<Record<AircraftCategory, number>> = {
  'Single Piston': 8,
  'Multi Piston': 20,
  Turboprop: 50,
  Jet: 250,
  Airliner: 900,
};
const DOLLARS_PER_GALLON = 6;

const isAircraftCategory = (category: string): category is AircraftCategory => Object.hasOwn(AIRCRAFT_FUEL_GPH, category);

/** Returns what the fuel costs when the player travels with an aircraft, rounded to 10 dollars. */
export const calculateAircraftTravelCost = (distanceNm: number, category: string): number => {
  const burner = isAircraftCategory(category) ? category : 'Single Piston';
  const gallons = (distanceNm / AIRCRAFT_CRUISE_SPEED_KTS[burner]) * AIRCRAFT_FUEL_GPH[burner];
  return Math.round((gallons * DOLLARS_PER_GALLON) / 10) * 10;
};

type FerryCandidate = Pick<OwnedAircraftRow, 'ai_status' | 'hub_move_reserved' | 'hub_move_eta' | 'transit_to_icao' | 'status'>;

export const canStartManualFerry = (aircraft: FerryCandidate | undefined, onAir: boolean, maintenanceOverdue: boolean): boolean =>
  aircraft !== undefined &&
  !onAir &&
  !maintenanceOverdue &&
  aircraft.ai_status === 'AWAITING_APPROVAL' &&
  !aircraft.hub_move_reserved &&
  !aircraft.hub_move_eta &&
  !aircraft.transit_to_icao &&
  !['FERRY', 'DELIVERY', '정비중'].includes(aircraft.status);
