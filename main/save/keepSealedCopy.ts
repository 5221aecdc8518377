/**
 * Keeps sealed copies of damaged and replaced databases among the backups. The program never opens them, and deletes all but the
 * newest few.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';
import type { SaveCipher } from './saveCipher.ts';
import { unusedPathBeside } from './saveFiles.ts';

const MAX_COPIES = 5;

interface SavePlace {
  readonly saveDir: string;
  readonly cipher: SaveCipher;
}

/** Puts a sealed copy of the database among the backups, and returns its path. `filePath` can also lead to a sealed package. */
export const keepSealedCopy = (
  { saveDir, cipher }: SavePlace,
  filePath: string,
  why: 'damaged' | 'replaced',
  now: number,
): string => {
  const backups = path.join(saveDir, 'backups');
  mkdirSync(backups, { recursive: true });
  const { name, ext } = path.parse(filePath);
  const copyPath = unusedPathBeside(path.join(backups, `${name}.wldb`), why, now);
  if (ext === '.db') {
    cipher.encryptFile(filePath, copyPath);
    // After a crash, the `-wal` file still holds the newest changes.
    if (existsSync(`${filePath}-wal`)) cipher.encryptFile(`${filePath}-wal`, `${copyPath}-wal`);
  } else writeFileAtomicSync(copyPath, readFileSync(filePath));
  removeOldCopies(backups, `${name}.${why}-`, path.basename(copyPath));
  return copyPath;
};

/**
 * Deletes all but the newest copies. Always keeps `newest`, which was just made: if the clock was wrong before, older copies
 * might have later dates.
 */
const removeOldCopies = (backups: string, kind: string, newest: string): void => {
  const copies = readdirSync(backups).filter((name) => name.startsWith(kind) && name.endsWith('.wldb') && name !== newest);
  for (const copy of copies
    .sort()
    .reverse()
    .slice(MAX_COPIES - 1)) {
    for (const ending of ['', '-wal']) rmSync(path.join(backups, copy + ending), { force: true });
  }
};
