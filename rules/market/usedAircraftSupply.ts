/** Limits which used aircraft can be on sale. The program lists no others, and the server sells no others. */

/** The least and the greatest share of life that a used aircraft on sale has left. */
const MOST_WORN = 0.3;
const LEAST_WORN = 0.6;

export const rollRemainingAircraftLife = (random: () => number): number =>
  Math.round((MOST_WORN + random() * (LEAST_WORN - MOST_WORN)) * 100) / 100;

/** Antarctica and Western Sahara. */
export const countriesWithoutSellers: readonly string[] = ['AQ', 'EH'];

export const canMarketOfferUsedAircraft = (lifeRatio: number, isoCountry: string): boolean =>
  lifeRatio >= MOST_WORN && lifeRatio <= LEAST_WORN && !countriesWithoutSellers.includes(isoCountry);
