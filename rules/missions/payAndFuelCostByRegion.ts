/**
 * Computes how countries change the pay of a flight: flights to remote countries earn more, and the country of departure sets the
 * price of fuel.
 */

const countries = (codes: string): ReadonlySet<string> => new Set(codes.split(' '));

const DEEP_REMOTE_MAS = countries(
  'AQ FJ KI MH FM NR NU PW PG WS SB TO TV VU CK PF NC AS GU MP TK WF BJ BF BI CM CF TD KM CI DJ GQ ER GA GM GH GN GW LS LR MW ML MR MU NE NG RW ST SN SC SL SO SS SD SZ TG UG',
);
const REMOTE_MAS = countries('IS GL FO SJ KZ KG TJ TM UZ AF BT AO BW CD CG ET KE MG MZ NA TZ ZM ZW');
const SEMI_REMOTE_MAS = countries(
  'AL AM AZ BA BG BY GE HR HU MD ME MK PL RO RS SI SK UA DZ EG LY MA TN ZA AR BO BR CL CO EC GY PE PY SR UY VE BD BN ID IN KH LA LK MM MN MY NP PH PK TH VN BH IQ IR JO KW LB OM QA SA SY TR YE',
);
/** From this longitude on, in degrees east, Russia counts as remote. */
const URALS_LONGITUDE = 60;

/**
 * Returns the factor by which the pay rises if the arrival airport is remote. Country and longitude are those of this airport.
 */
export const getRegionRewardMult = (isoCountry: string | null | undefined, lon: number | null | undefined): number => {
  if (!isoCountry) return 1;
  if (isoCountry === 'RU') return typeof lon === 'number' && lon >= URALS_LONGITUDE ? 1.2 : 1;
  if (DEEP_REMOTE_MAS.has(isoCountry)) return 1.2;
  if (REMOTE_MAS.has(isoCountry)) return 1.15;
  return SEMI_REMOTE_MAS.has(isoCountry) ? 1.1 : 1;
};

const REGIONAL_FUEL_PRICE_USD_PER_LITER = {
  ASIA_OCEANIA: 1.1,
  MIDDLE_EAST: 1.04,
  EUROPE_CIS: 1.27,
  NORTH_AMERICA: 1.21,
  LATIN_AMERICA_CARIBBEAN: 1.19,
  AFRICA: 1.24,
  WORLD: 1.2,
} as const;
type FuelRegion = keyof typeof REGIONAL_FUEL_PRICE_USD_PER_LITER;

/** The countries that have another fuel region than the rest of their continent. */
const fuelRegionOfCountry: readonly (readonly [FuelRegion, ReadonlySet<string>])[] = [
  ['MIDDLE_EAST', countries('AE BH IL IQ IR JO KW LB OM PS QA SA SY YE')],
  ['EUROPE_CIS', countries('AM AZ BY CY GE KZ KG MD RU TJ TM TR UA UZ')],
  [
    'LATIN_AMERICA_CARIBBEAN',
    countries('MX BZ CR GT HN NI PA SV AG AI AW BB BL BQ BS CU CW DM DO GD GP HT JM KN KY LC MF MQ MS PR SX TC TT VC VG VI'),
  ],
];
const fuelRegionOfContinent: Readonly<Record<string, FuelRegion>> = {
  AS: 'ASIA_OCEANIA',
  OC: 'ASIA_OCEANIA',
  EU: 'EUROPE_CIS',
  NA: 'NORTH_AMERICA',
  SA: 'LATIN_AMERICA_CARIBBEAN',
  AF: 'AFRICA',
};

const normalized = (code: string | null | undefined): string => (code ?? '').trim().toUpperCase();

/** Returns the price of fuel at the departure airport, in dollars per litre. */
export const departureFuelPrice = (country: string | null | undefined, continent: string | null | undefined): number => {
  const byCountry = fuelRegionOfCountry.find(([, members]) => members.has(normalized(country)))?.[0];
  return REGIONAL_FUEL_PRICE_USD_PER_LITER[byCountry ?? fuelRegionOfContinent[normalized(continent)] ?? 'WORLD'];
};

export const calcFuelCost = (
  hours: number,
  litresPerHour: number,
  country: string | null | undefined,
  continent: string | null | undefined,
): number => Math.round(hours * litresPerHour * departureFuelPrice(country, continent));
