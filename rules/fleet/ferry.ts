/** Aircraft and people on the move without a mission: how long it takes, what it costs, who may leave. */
import type { AircraftCategory, OwnedAircraftRow } from '../records/aircraft.ts';

/** Knots, for types whose cruise speed the catalogue doesn't know; by category or by mission class. */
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
/** Ferries and moves to the hub run faster than flight. */
const TIME_LAPSE = 20;

/** Not rounded. */
export const calcFerryDurationMs = (distanceNm: number, cruiseSpeedKts?: number | null): number => {
  const flightSeconds = (distanceNm / (cruiseSpeedKts || SLOWEST_KTS)) * 3600;
  return Math.max(MIN_DURATION_MS, (flightSeconds / TIME_LAPSE) * 1000);
};

/** Of the type, else of its category. */
export const ferrySpeedKts = (cruiseSpeedKts: number | null | undefined, category: string): number =>
  cruiseSpeedKts || CRUISE_SPEED_FB[category] || SLOWEST_KTS;

/** By a category of the catalogue or a class of missions. */
const usualLitresPerHour: Readonly<Record<string, number>> = {
  'Single Piston': 30,
  'Multi Piston': 114,
  Turboprop: 114,
  Single: 30,
  Multi: 114,
  Jet: 946,
  Airliner: 3407,
};

/** Of the type, else of its category. */
export const litresPerHour = (fuelBurnLph: number | null | undefined, category: string): number =>
  fuelBurnLph ?? usualLitresPerHour[category] ?? 30;

/** Dollars for one person without an aircraft, or for an aircraft that is ferried. */
export const calculateRelocationCost = (distanceNm: number): number => Math.round(distanceNm / 2);

/** Only for the cost of travel: they differ from the speeds of a ferry on purpose. */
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

/** Fuel for the player on board of an aircraft, to the nearest 10 dollars. */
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
