/**
 * Kinds of value that many tables share. Rows are declared as `type`, not as `interface`: TypeScript wouldn't accept an interface
 * as `ColumnValues`.
 */

/** 1 means true: SQLite has no booleans. */
export type SqliteBoolean = 0 | 1;

/** Values by column name. Check the names before they become part of an SQL statement, because they can come from the page. */
export type ColumnValues = { readonly [column: string]: unknown };

export const languages = ['ko', 'en', 'ja'] as const;
export type Language = (typeof languages)[number];

export interface Position {
  readonly lat: number;
  readonly lon: number;
}
