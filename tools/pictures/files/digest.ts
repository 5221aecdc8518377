/** Short names for long contents: equal ones have the same, and any difference changes it. */
import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';

export const digest = (...contents: readonly (string | Uint8Array)[]): string => {
  const hash = createHash('sha256');
  for (const content of contents) hash.update(content);
  return hash.digest('base64url');
};

/** Of a program, without its tests. */
export const digestOfFolder = (folder: string): string =>
  digest(...readdirSync(folder).flatMap((name) => (name.includes('.test.') ? [] : [readFileSync(path.join(folder, name))])));
