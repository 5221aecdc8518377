/** Returns one line for each fault, which names the row to correct. */
export type Check<Row> = (rows: readonly Row[]) => readonly string[];

/** A condition for every row. Its text completes the sentence "The row must ...", such as "have a price". */
export type Rule<Row> = readonly [rule: string, isKept: (row: Row) => boolean];

export const checkEveryRow =
  <Row>(nameOf: (row: Row) => string, rules: readonly Rule<Row>[]): Check<Row> =>
  (rows) =>
    rows.flatMap((row) => rules.filter(([, isKept]) => !isKept(row)).map(([rule]) => `${nameOf(row)}: must ${rule}`));

/** Checks the whole table once for each name in a list, for example whether it has an aircraft for each class of missions. */
export const checkWholeTable =
  <Row, Name extends string>(
    names: readonly Name[],
    demand: string,
    isMet: (rows: readonly Row[], name: Name) => boolean,
  ): Check<Row> =>
  (rows) =>
    names.filter((name) => !isMet(rows, name)).map((name) => `${name}: must ${demand}`);

/** Checks that `keyOf` returns a different value for each row, such as its id. */
export const noDuplicates =
  <Row>(nameOf: (row: Row) => string, what: string, keyOf: (row: Row) => string | null): Check<Row> =>
  (rows) => {
    const keys = rows.map(keyOf);
    return rows
      .filter((row, index) => keys.indexOf(keyOf(row)) !== index)
      .map((row) => `${nameOf(row)}: must have ${what} of its own`);
  };
