/** Whole dollars from shares of them, and how they are written in short. */

/** Rounds down. The least bit more keeps 30 % off 11,000 at 7,700, which binary fractions put a hair below. */
export const floorDollars = (amount: number): number => Math.floor(amount + 1e-6);

const inUnits = (tenths: number): string => (Math.round(tenths) / 10).toFixed(1);

/** Such as "$2.5m". 999,950 and the few above it become "$1000.0k", since the amount itself decides the unit. */
export const formatCompactCurrency = (dollars: number): string => {
  if (dollars >= 1_000_000) return `$${inUnits(dollars / 100_000)}m`;
  return dollars >= 1000 ? `$${inUnits(dollars / 100)}k` : `$${inUnits(dollars * 10)}`;
};
