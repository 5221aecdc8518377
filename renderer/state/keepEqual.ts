/** Records that were read again but say the same stay the same objects: whatever shows them isn't drawn anew. */
import type { Fields } from '../../rules/shapes.ts';

const isEqual = (one: unknown, other: unknown): boolean => {
  if (Object.is(one, other)) return true;
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return false;
  if (Array.isArray(one) !== Array.isArray(other)) return false;
  // No lists of entries: a whole company passes here every few seconds.
  const [parts, others] = [one as Fields, other as Fields];
  const keys = Object.keys(parts);
  return keys.length === Object.keys(others).length && keys.every((key) => key in others && isEqual(parts[key], others[key]));
};

/** The list as it is now, of as many records of `before` as are still right; `before` itself when all are. */
export const keepEqual = <Row>(before: readonly Row[], now: readonly Row[]): readonly Row[] => {
  const kept = now.map((row, place) => {
    const known = before[place];
    return known !== undefined && isEqual(known, row) ? known : row;
  });
  return kept.length === before.length && kept.every((row, place) => row === before[place]) ? before : kept;
};

/** For rows that come every few seconds: one that says what it said the last time is not read again. */
export const createRowReader = <Row, Made>(read: (row: Row) => Made): ((rows: readonly Row[]) => readonly Made[]) => {
  let last: readonly { readonly row: Row; readonly made: Made }[] = [];
  return (rows) => {
    last = rows.map((row, place) => {
      const known = last[place];
      return known && isEqual(known.row, row) ? known : { row, made: read(row) };
    });
    return last.map(({ made }) => made);
  };
};
