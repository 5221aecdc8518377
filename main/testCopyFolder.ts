/** For tests. */
import { cpSync } from 'node:fs';

/** Without a filter Node.js 22 on Windows breaks off where a path has letters beyond ASCII. */
export const copyFolder = (from: string, to: string): void => cpSync(from, to, { recursive: true, filter: () => true });
