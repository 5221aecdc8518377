/** For tests: copies a folder. */
import { cpSync } from 'node:fs';

/** Without a filter, `cpSync` of Node.js 22 on Windows stops at the first path with letters beyond ASCII. */
export const copyFolder = (from: string, to: string): void => cpSync(from, to, { recursive: true, filter: () => true });
