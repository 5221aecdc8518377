/** What stands out in the flight log and the ledger. */

const queries = {
  topAirport: () => window.flightLogAPI.getTopAirport(),
  topAircraft: () => window.flightLogAPI.getTopAircraft(),
  longestFlight: () => window.flightLogAPI.getLongestFlight(),
  bestEarning: () => window.flightLogAPI.getBestEarning(),
  aircraftTypeCount: () => window.flightLogAPI.getFlownAircraftTypeCount(),
};

export type Records = { readonly [Name in keyof typeof queries]: Awaited<ReturnType<(typeof queries)[Name]>> };

/** Hands on each one as it arrives, until the function that it gives is called. One that can't be read stays unknown. */
export const loadRecords = (onFound: (found: Partial<Records>) => void): (() => void) => {
  let isWanted = true;
  for (const [name, ask] of Object.entries(queries)) {
    ask().then(
      (answer) => isWanted && onFound({ [name]: answer }),
      (error) => isWanted && console.warn(`[myinfo:${name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`)}]`, error),
    );
  }
  return () => {
    isWanted = false;
  };
};
