/** Where the shipped databases lie: the catalogues of the world, and the empty saves. */
import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { Desktop } from '../../desktop/desktop.ts';
import type { ReferenceFiles } from '../../reference/databases.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';

export const createDatabaseFiles = ({ packaged, folders }: Pick<Desktop, 'packaged' | 'folders'>): ReferenceFiles => {
  // The order is the order of search. The working folder is read once, when the finder is created.
  const places = packaged ? [folders.resources] : [folders.application, process.cwd()];

  const getMasterDbPath = (name: string): string => {
    const candidates = places.map((place) => path.join(place, 'DB', name));
    const found = candidates.find((candidate) => existsSync(candidate));
    if (!found) {
      const searched = candidates.map((candidate) => `\n  ${candidate}`).join('');
      console.error(`[DB] "${name}" not found (packaged=${packaged}). Searched:${searched}`);
    }
    // A missing file still gets a path, the one in the first place searched, so callers can't take
    // a returned path as proof that the file exists.
    return found ?? path.join(places[0] ?? '', 'DB', name);
  };

  /** An installed program may not write beside itself: it learns in a copy, which no update replaces. */
  const getWritableMatchingDbPath = (): string => {
    const shipped = getMasterDbPath('aircraft_matching.db');
    if (!packaged) return shipped;
    const copy = path.join(folders.userData, 'aircraft_matching.db');
    // An existing copy ends the search at once, which is why a newer shipped file doesn't reach
    // it.
    if (existsSync(copy)) return copy;
    if (!existsSync(shipped)) {
      console.error('[DB] aircraft_matching.db 원본을 찾지 못해 사본을 만들 수 없습니다');
      return shipped;
    }
    try {
      // Only the first successful call gets here. If reading or writing fails, the shipped path is
      // returned instead and the next call tries again.
      writeFileAtomicSync(copy, readFileSync(shipped));
      return copy;
    } catch (error) {
      console.error('[DB] aircraft_matching.db를 userData로 복사하지 못했습니다', error);
      return shipped;
    }
  };

  return { getMasterDbPath, getWritableMatchingDbPath };
};
