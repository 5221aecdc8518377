/** The two small files by which no request to the server is forgotten: a list of records, written whole each time. */
import { readFileSync } from 'node:fs';
import { moveFile } from '../../desktop/system/onceFree.ts';
import { fields, list, oneOf, readStored } from '../../rules/shapes.ts';
import type { Clock } from '../clock.ts';
import { errorText } from '../errorText.ts';
import { type Fields, fieldsOf } from '../untypedFields.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';

export interface TextStorage {
  /** Null when nothing has been stored yet. */
  read(): string | null;
  write(text: string): void;
  /**
   * For a text that only leaves out what is over. It counts at once, also while a full disk or a virus scanner keeps the file
   * from being written. The file is then written as soon as possible.
   */
  writeOrHold(text: string): void;
  /** Keeps a text that can't be understood under another name, so that the next one doesn't replace it. */
  setAside(): void;
}

/** Until a text that is held is written again: on Windows, each attempt may stop the game for a second. */
const RETRY_MS = 10_000;

interface FileStorage extends TextStorage {
  /** To be called at the end of the program: the next start would repeat whatever is over, but still in the file. */
  writeHeld(): void;
}

export const createFileStorage = (filePath: string, clock: Pick<Clock, 'after'>): FileStorage => {
  let held: string | null = null;
  let stopRetry = (): void => undefined;
  let isEnding = false;
  const write = (text: string): void => {
    writeFileAtomicSync(filePath, text);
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
        return readFileSync(filePath, 'utf8');
      } catch (error) {
        // Any other failure must stop the caller: he would write an empty list over a full one.
        if (error instanceof Error && 'code' in error && error.code === 'ENOENT') return null;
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

interface StoredEntries<Entry> {
  /** A list of its own for each caller. */
  read(): Entry[];
  write(entries: readonly Entry[]): void;
  /** What is missing in it is over, whatever becomes of the file. */
  leave(entries: readonly Entry[]): void;
}

/** `readEntry` gives null for what is no entry. */
export const createStoredEntries = <Entry>(
  storage: TextStorage,
  readEntry: (fields: Fields) => Entry | null,
): StoredEntries<Entry> => ({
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

const storedEntries = fields({ version: oneOf(1), entries: list });

const parseEntries = (text: string): readonly unknown[] | null => readStored(text, storedEntries)?.entries ?? null;
