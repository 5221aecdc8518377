/** Miles, the game's second currency, are granted for the hours that the player flies. */

const SECONDS_PER_MILE = 3600;

/** For full hours; the rest counts for the next flight. */
export const countFlightSeconds = (kept: number, seconds: number): { readonly miles: number; readonly rest: number } => {
  const total = kept + seconds;
  return { miles: Math.floor(total / SECONDS_PER_MILE), rest: total % SECONDS_PER_MILE };
};
