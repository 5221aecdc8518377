/** Loads and times as the market writes them. */

export const formatCargo = (kilograms: number): string =>
  kilograms >= 1000 ? `${(kilograms / 1000).toFixed(1)} t` : `${kilograms} kg`;

/**
 * For texts with {h} and {m}. The minute that has begun counts, since nobody waits for 0 minutes; what is left of an
 * offer is rounded by `Math.floor`.
 */
export const splitDuration = (durationMs: number, round = Math.ceil): { readonly h: number; readonly m: string } => {
  const minutes = Math.max(0, round(durationMs / 60_000));
  return { h: Math.floor(minutes / 60), m: String(minutes % 60).padStart(2, '0') };
};
