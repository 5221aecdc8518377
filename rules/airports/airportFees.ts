/** Computes what an airport charges for a landing, in dollars. */
import type { AirportType, AirportWithRunways } from '../records/airports.ts';

const LANDING_AIRPORT_MULT: Readonly<Record<AirportType, number>> = {
  large_airport: 4,
  medium_airport: 2,
  small_airport: 1,
};
const POUNDS_PER_TONNE = 2204.62;

/** Returns the landing fee. `mtowLbs` is the maximum take-off weight of the aircraft type. */
export const calcLandingFee = (airportType: AirportType, mtowLbs: number | null | undefined): number =>
  Math.round(50 + ((mtowLbs ?? 0) / POUNDS_PER_TONNE) * 20 * LANDING_AIRPORT_MULT[airportType]);

/** The fee in dollars for the lights of the runway, before it is multiplied by `CAT_SIZE_MULT`. */
const LIGHTING_FEE: Readonly<Record<AirportType, number>> = { large_airport: 50, medium_airport: 30, small_airport: 10 };

/** The factor on the lighting fee for larger aircraft. It is 1 for all other categories. */
const CAT_SIZE_MULT: Readonly<Record<string, number>> = { Jet: 2, Airliner: 4 };

/** Returns the fee for runway lights. `lit` tells whether the airport has any. */
export const calcLightingFee = (airportType: AirportType, category: string, lit: boolean): number =>
  lit ? Math.round(LIGHTING_FEE[airportType] * (CAT_SIZE_MULT[category] ?? 1)) : 0;

/**
 * Returns the fees for landing and lighting, which are billed at the end of the week. An unknown airport counts as medium and
 * without lights.
 */
export const airportFees = (
  airport: Pick<AirportWithRunways, 'type' | 'runways'> | null | undefined,
  { category, mtowLbs }: { readonly category: string; readonly mtowLbs: number | null | undefined },
) => {
  const type = airport?.type ?? 'medium_airport';
  const isLit = airport?.runways.some(({ lighted }) => lighted === 1) ?? false;
  return { landing: calcLandingFee(type, mtowLbs), lighting: calcLightingFee(type, category, isLit) };
};
