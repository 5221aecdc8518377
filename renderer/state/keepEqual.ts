/** Records that were read again but say the same stay the same objects: whatever shows them isn't drawn anew. */

const isEqual = (one: unknown, other: unknown): boolean => {
  if (Object.is(one, other)) return true;
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return false;
  if (Array.isArray(one) !== Array.isArray(other)) return false;
  const parts = new Map(Object.entries(one));
  const others = Object.entries(other);
  return parts.size === others.length && others.every(([key, part]) => parts.has(key) && isEqual(parts.get(key), part));
};

/** The list as it is now, of as many records of `before` as are still right; `before` itself when all are. */
export const keepEqual = <Row>(before: readonly Row[], now: readonly Row[]): readonly Row[] => {
  const kept = now.map((row, place) => {
    const known = before[place];
    return known !== undefined && isEqual(known, row) ? known : row;
  });
  return kept.length === before.length && kept.every((row, place) => row === before[place]) ? before : kept;
};
