import type { TextStorage } from './pendingRequestStorage.ts';

interface MemoryStorage extends TextStorage {
  text: string | null;
  /** The texts for which `setAside` was called. */
  readonly aside: (string | null)[];
  writes: number;
}

/** For tests: a storage in memory, in place of a file. */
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
