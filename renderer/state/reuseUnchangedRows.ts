/**
 * When records are read again, keeps the old object for each record that hasn't changed. Otherwise the components that show the
 * record would be rendered again.
 */
import type { Fields } from '../../rules/valueShapes.ts';

const isEqual = (one: unknown, other: unknown): boolean => {
  if (Object.is(one, other)) return true;
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return false;
  if (Array.isArray(one) !== Array.isArray(other)) return false;
  // `Object.entries` would be too slow: a whole company is compared here every few seconds.
  const [parts, others] = [one as Fields, other as Fields];
  const keys = Object.keys(parts);
  return keys.length === Object.keys(others).length && keys.every((key) => key in others && isEqual(parts[key], others[key]));
};

/** Returns `now`, but with the old object for each record that hasn't changed. If none has, returns `before` itself. */
export const reuseUnchangedRows = <Row>(before: readonly Row[], now: readonly Row[]): readonly Row[] => {
  const kept = now.map((row, place) => {
    const known = before[place];
    return known !== undefined && isEqual(known, row) ? known : row;
  });
  return kept.length === before.length && kept.every((row, place) => row === before[place]) ? before : kept;
};

/**
 * Returns a function that converts rows with `read`. It reuses its last results for rows that haven't changed, because the rows
 * come every few seconds.
 */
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
