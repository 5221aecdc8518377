/** Puts the save back if the program was killed while a migration or a restore had renamed it. */
import { existsSync, readdirSync, rmSync, statSync } from 'node:fs';
import path from 'node:path';
import { moveFile } from '../../desktop/system/retryWhileInUse.ts';
import { isSaveUsable } from './judgeSaveDamage.ts';
import { packagePathOf, removeSidecarsOrThrow, removeSqliteSidecars, SAVE_NAMES, type SaveName } from './saveFiles.ts';

/** The name of the old save while a migrated copy takes its place. */
export const PRE_MIGRATION_PATTERN = /^game_state\.pre-migration(?:\.[\w-]+)?\.db$/;

/** The names of a restore's files: the new database ends in "tmp", the earlier one in "bak". */
const restorePattern = /^\.(game_state\.db|flight_log\.db)\.restore-(.+)\.(tmp|bak)$/;

/** Whether a restore is under way. Until it is complete, the earlier save is kept in files whose names end in "bak". */
export const isSaveBeingRestored = (saveDir: string): boolean =>
  existsSync(saveDir) && readdirSync(saveDir).some((name) => restorePattern.exec(name)?.[3] === 'bak');

/**
 * Gives `game_state.db` and `flight_log.db` their names back if an interrupted restore or migration had renamed them. No
 * connection may have the save open.
 */
export const undoInterruptedFileSwaps = (saveDir: string): void => {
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

/**
 * Undoes unfinished restores, so that both databases are the earlier ones again. A restore is unfinished as long as one of its
 * "tmp" files exists.
 */
const undoRestores = (saveDir: string, names: readonly string[]): void => {
  const files = names.flatMap((file) => {
    const [, name, restore, ending] = restorePattern.exec(file) ?? [];
    return name && restore && ending ? [{ file: path.join(saveDir, file), name, restore, ending }] : [];
  });
  const unfinished = new Set(files.filter(({ ending }) => ending === 'tmp').map(({ restore }) => restore));
  for (const { file, name, restore, ending } of files) {
    if (ending !== 'bak' || !unfinished.has(restore)) continue;
    const dbPath = path.join(saveDir, name);
    removeSidecarsOrThrow(dbPath);
    moveFile(file, dbPath);
    console.warn(`[save] ${name}: undid a restore that was interrupted`);
  }
  // The "tmp" files are deleted last. If the program is killed before that, its next start still sees that the restore is
  // unfinished.
  for (const { file, ending } of files) if (ending === 'tmp') rmSync(file, { force: true });
};

/** If the save is missing, puts the newest of the `candidates` in its place, unless the sealed package is newer. */
const putBackNewest = (dbPath: string, name: SaveName, candidates: readonly string[]): void => {
  if (existsSync(dbPath)) return;
  const sealedAt = existsSync(packagePathOf(dbPath)) ? writtenAt(packagePathOf(dbPath)) : 0;
  const [newest] = candidates
    .filter((file) => existsSync(file) && writtenAt(file) >= sealedAt && isSaveUsable(file, name))
    .sort((a, b) => writtenAt(b) - writtenAt(a));
  if (!newest) return;
  // `isSaveUsable` has opened the file, which may leave a `-wal` file beside it.
  removeSqliteSidecars(newest);
  removeSidecarsOrThrow(dbPath);
  moveFile(newest, dbPath);
  console.warn(`[save] ${name}: put back from ${path.basename(newest)}`);
};

const writtenAt = (file: string): number => statSync(file).mtimeMs;
