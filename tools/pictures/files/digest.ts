/** Computes short hashes of files and strings, to find out whether they have changed. */
import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';

export const digest = (...contents: readonly (string | Uint8Array)[]): string => {
  const hash = createHash('sha256');
  for (const content of contents) hash.update(content);
  return hash.digest('base64url');
};

/** Returns the digest of all files in a folder, without the tests. */
export const digestOfFolder = (folder: string): string =>
  digest(...readdirSync(folder).flatMap((name) => (name.includes('.test.') ? [] : [readFileSync(path.join(folder, name))])));
