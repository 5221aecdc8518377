/**
 * Kinds of value that many tables share. Rows are written as `type`, not as `interface`: only so does a row
 * fit where `ColumnValues` are taken.
 */

/** SQLite has no booleans. */
export type Flag = 0 | 1;

/** A record that claims to name columns: nothing of it belongs in a statement before its keys are checked. */
export type ColumnValues = { readonly [column: string]: unknown };

export const languages = ['ko', 'en', 'ja'] as const;
export type Language = (typeof languages)[number];

export interface Position {
  readonly lat: number;
  readonly lon: number;
}
