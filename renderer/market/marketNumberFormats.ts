/** Formats loads and durations for the market. */

export const formatCargo = (kilograms: number): string =>
  kilograms >= 1000 ? `${(kilograms / 1000).toFixed(1)} t` : `${kilograms} kg`;

/** Splits a duration into hours and whole minutes, for texts with {h} and {m}. */
export const splitDuration = (durationMs: number, round = Math.floor): { readonly h: number; readonly m: string } => {
  const minutes = Math.max(0, round(durationMs / 60_000));
  return { h: Math.floor(minutes / 60), m: String(minutes % 60).padStart(2, '0') };
};
