/** What an airport charges for a landing. Dollars. */
import type { AirportType, AirportWithRunways } from '../records/airports.ts';

const LANDING_AIRPORT_MULT: Readonly<Record<AirportType, number>> = {
  large_airport: 4,
  medium_airport: 2,
  small_airport: 1,
};
const POUNDS_PER_TONNE = 2204.62;

/** `mtowLbs`: the highest weight at which the type may take off. */
export const calcLandingFee = (airportType: AirportType, mtowLbs: number | null | undefined): number =>
  Math.round(50 + ((mtowLbs ?? 0) / POUNDS_PER_TONNE) * 20 * LANDING_AIRPORT_MULT[airportType]);

/** For the lights of the runway, before the size of the aircraft counts. */
const LIGHTING_FEE: Readonly<Record<AirportType, number>> = { large_airport: 50, medium_airport: 30, small_airport: 10 };

/** For the larger categories; all others count once. */
const CAT_SIZE_MULT: Readonly<Record<string, number>> = { Jet: 2, Airliner: 4 };

/** `lit`: the airport has a runway with lights. */
export const calcLightingFee = (airportType: AirportType, category: string, lit: boolean): number =>
  lit ? Math.round(LIGHTING_FEE[airportType] * (CAT_SIZE_MULT[category] ?? 1)) : 0;

/** Both, as an airport sends them at the end of the week. One that isn't known counts as medium, without lights. */
export const airportFees = (
  airport: Pick<AirportWithRunways, 'type' | 'runways'> | null | undefined,
  { category, mtowLbs }: { readonly category: string; readonly mtowLbs: number | null | undefined },
) => {
  const type = airport?.type ?? 'medium_airport';
  const isLit = airport?.runways.some(({ lighted }) => lighted === 1) ?? false;
  return { landing: calcLandingFee(type, mtowLbs), lighting: calcLightingFee(type, category, isLit) };
};
