/** Rounds amounts to whole dollars, and shortens them to texts such as "$2.5m". */

/** Rounds down. Without the added 1e-6, 11,000 less 30 % would be 7,699, because binary fractions are inexact. */
export const floorDollars = (amount: number): number => Math.floor(amount + 1e-6);

const inUnits = (tenths: number): string => (Math.round(tenths) / 10).toFixed(1);

/** Returns a text such as "$2.5m". From 999,950 to 999,999 it is "$1000.0k", because the unit is chosen before rounding. */
export const formatCompactCurrency = (dollars: number): string => {
  if (dollars >= 1_000_000) return `$${inUnits(dollars / 100_000)}m`;
  return dollars >= 1000 ? `$${inUnits(dollars / 100)}k` : `$${inUnits(dollars * 10)}`;
};
