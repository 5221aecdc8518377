/** Miles, the game's second currency, are granted for the hours that the player flies. */

const SECONDS_PER_MILE = 3600;

/** Returns a mile for each full hour, and the seconds that remain. These are passed as `kept` with the next flight. */
export const calcEarnedMiles = (kept: number, seconds: number): { readonly miles: number; readonly rest: number } => {
  const total = kept + seconds;
  return { miles: Math.floor(total / SECONDS_PER_MILE), rest: total % SECONDS_PER_MILE };
};
