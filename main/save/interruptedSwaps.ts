/**
 * A migration and a restore move the save out of the way for a moment. When the program was killed in just that
 * moment, the newest save lies under another name.
 */
import { existsSync, readdirSync, rmSync, statSync } from 'node:fs';
import path from 'node:path';
import { moveFile } from '../../desktop/system/onceFree.ts';
import { isSave, judgeSave } from './saveCondition.ts';
import { packagePathOf, removeSqliteSidecars, requireNoSidecars, SAVE_NAMES, type SaveName } from './saveFiles.ts';

/** The save while a migrated copy takes its place. */
export const PRE_MIGRATION_PATTERN = /^game_state\.pre-migration(?:\.[\w-]+)?\.db$/;

/** Files of a restore: what waits to be installed ("tmp"), and what was there before ("bak"). */
const restorePattern = /^\.(game_state\.db|flight_log\.db)\.restore-(.+)\.(tmp|bak)$/;

/** The save from before waits until the new one has proved good. */
export const isBeingRestored = (saveDir: string): boolean =>
  existsSync(saveDir) && readdirSync(saveDir).some((name) => restorePattern.exec(name)?.[3] === 'bak');

/** No connection may hold the save. */
export const undoInterruptedSwaps = (saveDir: string): void => {
  const names = readdirSync(saveDir);
  undoRestores(saveDir, names);
  for (const name of SAVE_NAMES) {
    const isSetAside = (other: string): boolean => {
      const [, restored, , ending] = restorePattern.exec(other) ?? [];
      return (restored === name && ending === 'bak') || (name === 'game_state.db' && PRE_MIGRATION_PATTERN.test(other));
    };
    putBackNewest(
      path.join(saveDir, name),
      name,
      names.filter(isSetAside).map((other) => path.join(saveDir, other)),
    );
  }
};

/** A restore brings both files or none: as long as one still waits, those from before go back. */
const undoRestores = (saveDir: string, names: readonly string[]): void => {
  const files = names.flatMap((file) => {
    const [, name, restore, ending] = restorePattern.exec(file) ?? [];
    return name && restore && ending ? [{ file: path.join(saveDir, file), name, restore, ending }] : [];
  });
  const unfinished = new Set(files.filter(({ ending }) => ending === 'tmp').map(({ restore }) => restore));
  for (const { file, name, restore, ending } of files) {
    if (ending !== 'bak' || !unfinished.has(restore)) continue;
    const dbPath = path.join(saveDir, name);
    requireNoSidecars(dbPath);
    moveFile(file, dbPath);
    console.warn(`[save] ${name}: undid a restore that was interrupted`);
  }
  // Last, so that a second interruption finds the same state.
  for (const { file, ending } of files) if (ending === 'tmp') rmSync(file, { force: true });
};

/** Only while the save itself is missing. A leftover that is older than the sealed save is none of it any more. */
const putBackNewest = (dbPath: string, name: SaveName, candidates: readonly string[]): void => {
  if (existsSync(dbPath)) return;
  const sealedAt = existsSync(packagePathOf(dbPath)) ? writtenAt(packagePathOf(dbPath)) : 0;
  const [newest] = candidates
    .filter((file) => existsSync(file) && writtenAt(file) >= sealedAt && isSave(judgeSave(file, name)))
    .sort((a, b) => writtenAt(b) - writtenAt(a));
  if (!newest) return;
  // Looking into it has left some.
  removeSqliteSidecars(newest);
  requireNoSidecars(dbPath);
  moveFile(newest, dbPath);
  console.warn(`[save] ${name}: put back from ${path.basename(newest)}`);
};

const writtenAt = (file: string): number => statSync(file).mtimeMs;
