/**
 * Moves a save from an older version, which had a folder for each save slot, into the one save folder. Only the first slot was
 * ever played.
 */
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import type { Database } from 'better-sqlite3';
import { moveFile } from '../../desktop/system/retryWhileInUse.ts';
import { FileUnavailableError } from '../fileUnavailableError.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';
import { runOrThrowFileUnavailable } from './makeFilesAccessible.ts';
import type { SaveCipher } from './saveCipher.ts';
import {
  hasCoreTable,
  openSaveFileReadWrite,
  packagePathOf,
  SAVE_DB_CORE_TABLE,
  SAVE_NAMES,
  unusedPathBeside,
} from './saveFiles.ts';
import { ensureSaveDirReady } from './saveFolder.ts';

export type LegacyMoveOutcome = 'alreadyCanonical' | 'freshInstall' | 'migrated' | 'migrationFailed';

interface LegacyPlace {
  readonly userData: string;
  readonly saveDir: string;
  readonly cipher: SaveCipher;
  readonly getMasterDbPath: (name: string) => string;
}

const slots = ['slot1', 'slot2', 'slot3'];
const slotPointer = 'wl_slot.json';

/**
 * Moves an old save, unless the save folder already holds a game. Throws `FileUnavailableError` when a file can't be reached just
 * now.
 */
export const migrateLegacySlot1IfNeeded = (place: LegacyPlace): LegacyMoveOutcome => {
  const { userData, saveDir } = place;
  const oldSave = SAVE_NAMES.some((name) => holdsSave(path.join(userData, 'slot1', name)));
  // Without an old save, a folder that is called `slot1` or similar belongs to the player.
  if (!oldSave) return isPresent(saveDir) ? 'alreadyCanonical' : 'freshInstall';
  if (isPresent(saveDir)) {
    const game = findGame(place);
    if (game === 'played') removeLegacySlots(userData);
    // If an earlier attempt to move the old save has failed, an empty game was created instead. In this case, the move is tried
    // again.
    if (game !== 'empty') return 'alreadyCanonical';
  }
  return moveSlot1(place);
};

const holdsSave = (dbPath: string): boolean => existsSync(dbPath) || existsSync(packagePathOf(dbPath));

const holdsGameTable = (dir: string): boolean =>
  hasCoreTable(path.join(dir, 'game_state.db'), SAVE_DB_CORE_TABLE['game_state.db']);

const isPresent = (saveDir: string): boolean =>
  holdsGameTable(saveDir) || SAVE_NAMES.some((name) => existsSync(packagePathOf(path.join(saveDir, name))));

/** Tells whether the save folder holds a game. This unseals the save, which has to be done anyway when the program starts. */
const findGame = ({ saveDir, ...options }: LegacyPlace): 'played' | 'empty' | 'unknown' => {
  const dbPath = path.join(saveDir, 'game_state.db');
  if (!holdsSave(dbPath)) return 'unknown';
  let db: Database | undefined;
  try {
    ensureSaveDirReady(saveDir, options);
    db = openSaveFileReadWrite(dbPath);
    return db.prepare('SELECT 1 FROM user_status').get() ? 'played' : 'empty';
  } catch {
    // If the save can't be opened, nothing may be deleted yet. The next opening reports what is wrong.
    return 'unknown';
  } finally {
    db?.close();
  }
};

const moveSlot1 = (place: LegacyPlace): LegacyMoveOutcome => {
  const { userData, saveDir, ...options } = place;
  const workingDir = `${saveDir}.migrating`;
  try {
    rmSync(workingDir, { recursive: true, force: true });
    mkdirSync(workingDir, { recursive: true });
    for (const name of SAVE_NAMES) {
      // After a crash, the newest changes are only in the `-wal` file.
      for (const file of [name, `${name}-wal`, packagePathOf(name)]) {
        const source = path.join(userData, 'slot1', file);
        if (existsSync(source))
          runOrThrowFileUnavailable(source, () => writeFileAtomicSync(path.join(workingDir, file), readFileSync(source)));
      }
    }
    ensureSaveDirReady(workingDir, options);
    if (!holdsGameTable(workingDir)) {
      throw new Error(`이관된 game_state.db에 핵심 테이블(user_status)이 없음: ${workingDir}`);
    }
    runOrThrowFileUnavailable(saveDir, () => {
      if (existsSync(saveDir)) moveFile(saveDir, unusedPathBeside(saveDir, 'replaced', Date.now()));
      moveFile(workingDir, saveDir);
    });
  } catch (error) {
    console.error('[migration] legacy Slot1 → canonical 이관 실패, Slot1 원본은 그대로 둡니다', error);
    try {
      rmSync(workingDir, { recursive: true, force: true });
    } catch {
      // If the folder can't be deleted now, the next attempt to move the save deletes it first.
    }
    // If a file can't be reached, the program's start has to fail. Otherwise the player could begin a new game, which would be
    // preferred to the old save from then on.
    if (error instanceof FileUnavailableError) throw error;
    return 'migrationFailed';
  }
  console.log('[migration] legacy Slot1 → canonical 세이브 이관 완료');
  removeLegacySlots(userData);
  return 'migrated';
};

const removeLegacySlots = (userData: string): void => {
  for (const [index, slot] of slots.entries()) {
    try {
      rmSync(path.join(userData, slot), { recursive: true, force: true });
    } catch (error) {
      console.error(`[migration] legacy slot${index + 1} 정리 실패`, error);
    }
  }
  try {
    rmSync(path.join(userData, slotPointer), { force: true });
  } catch {
    // If the file can't be deleted, it does no harm: it names a slot that is gone, and nothing reads it.
  }
};
