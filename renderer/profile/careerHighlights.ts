/** Loads the records of the player's career, such as the longest flight. */

const queries = {
  topAirport: () => window.flightLogAPI.getTopAirport(),
  topAircraft: () => window.flightLogAPI.getTopAircraft(),
  longestFlight: () => window.flightLogAPI.getLongestFlight(),
  bestEarning: () => window.flightLogAPI.getBestEarning(),
  aircraftTypeCount: () => window.flightLogAPI.getFlownAircraftTypeCount(),
};

export type CareerHighlights = { readonly [Name in keyof typeof queries]: Awaited<ReturnType<(typeof queries)[Name]>> };

/** Calls `onFound` with each record as it arrives. Unreadable records are left out. Returns the function that stops this. */
export const loadCareerHighlights = (onFound: (found: Partial<CareerHighlights>) => void): (() => void) => {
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
