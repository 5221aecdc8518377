import type { TextStorage } from './storedEntries.ts';

interface MemoryStorage extends TextStorage {
  text: string | null;
  /** What was set aside. */
  readonly aside: (string | null)[];
  writes: number;
}

/** For tests: a file that lasts as long as the test. */
export const createMemoryStorage = (text: string | null = null): MemoryStorage => {
  const storage: MemoryStorage = {
    text,
    aside: [],
    writes: 0,
    read: () => storage.text,
    write: (written) => {
      storage.text = written;
      storage.writes += 1;
    },
    writeOrHold: (written) => storage.write(written),
    setAside: () => {
      storage.aside.push(storage.text);
      storage.text = null;
    },
  };
  return storage;
};
