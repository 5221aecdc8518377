/** Stores the requests to the server that are still open, as lists in small files. Each file is always written as a whole. */
import { readFileSync } from 'node:fs';
import { moveFile } from '../../desktop/system/retryWhileInUse.ts';
import { list, oneOf, parseAndCheckJson, shapeWithFields } from '../../rules/valueShapes.ts';
import type { Clock } from '../clock.ts';
import { errorText } from '../errorText.ts';
import { type Fields, fieldsOf } from '../readUntypedValues.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';

export interface TextStorage {
  /** Null when nothing has been stored yet. */
  read(): string | null;
  write(text: string): void;
  /**
   * Does the same as `write`, but if a full disk or a virus scanner blocks the file, the text is kept in memory and written
   * later. `read` returns it at once. Only for removing finished entries, because a crash would lose the text in memory.
   */
  writeOrHold(text: string): void;
  /** Renames the file. To be called if its text is invalid, so that the next text doesn't overwrite it. */
  setAside(): void;
}

/** The pause before another attempt to write the file. On Windows, each attempt can stop the game for a second. */
const RETRY_MS = 10_000;

interface FileStorage extends TextStorage {
  /**
   * Writes the text that couldn't be written so far. To be called when the program ends: otherwise the next run would repeat
   * finished requests.
   */
  writeHeld(): void;
}

export const createFileStorage = (filePath: string, clock: Pick<Clock, 'after'>): FileStorage => {
  let held: string | null = null;
  // What the file held when it was last read or written.
  let known: string | null = null;
  let stopRetry = (): void => undefined;
  let isEnding = false;
  const write = (text: string): void => {
    writeFileAtomicSync(filePath, text);
    known = text;
    held = null;
    stopRetry();
  };
  const writeOrHold = (text: string): void => {
    try {
      write(text);
    } catch (error) {
      if (held === null) console.error('[server] A list of open requests can not be written yet:', errorText(error));
      held = text;
      stopRetry();
      if (!isEnding) stopRetry = clock.after(RETRY_MS, () => writeOrHold(text));
    }
  };
  return {
    read: () => {
      if (held !== null) return held;
      try {
        known = readFileSync(filePath, 'utf8');
        return known;
      } catch (error) {
        // Only a missing file counts as an empty list. If an unreadable file did, too, the caller would overwrite the list.
        if (error instanceof Error && 'code' in error && error.code === 'ENOENT') return null;
        // A virus scanner that blocks the file for a moment must not keep the player from buying something.
        if (known !== null) return known;
        throw error;
      }
    },
    write,
    writeOrHold,
    setAside: () => moveFile(filePath, `${filePath}.damaged-${Date.now()}`),
    writeHeld: () => {
      isEnding = true;
      if (held !== null) writeOrHold(held);
    },
  };
};

interface ListStorage<Entry> {
  /** Returns a new list each time, so the caller is allowed to change it. */
  read(): Entry[];
  write(entries: readonly Entry[]): void;
  /** Writes the list after finished entries were removed. `read` returns the new list even if the file can't be written yet. */
  leave(entries: readonly Entry[]): void;
}

/** `readEntry` returns null for anything that isn't a valid entry. */
export const createPendingRequestStorage = <Entry>(
  storage: TextStorage,
  readEntry: (fields: Fields) => Entry | null,
): ListStorage<Entry> => ({
  read: () => {
    const text = storage.read();
    if (!text) return [];
    const entries = parseEntries(text);
    if (!entries) {
      console.error('[server] A list of open requests can not be read and is set aside');
      storage.setAside();
      return [];
    }
    return entries.flatMap((entry) => readEntry(fieldsOf(entry)) ?? []);
  },
  write: (entries) => storage.write(toText(entries)),
  leave: (entries) => storage.writeOrHold(toText(entries)),
});

const toText = (entries: readonly unknown[]): string => JSON.stringify({ version: 1, entries });

const storedEntries = shapeWithFields({ version: oneOf(1), entries: list });

const parseEntries = (text: string): readonly unknown[] | null => parseAndCheckJson(text, storedEntries)?.entries ?? null;
