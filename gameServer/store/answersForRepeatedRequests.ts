/**
 * Keeps the reply to every mutation for good, so that a request that is sent again gets an answer without being applied a second
 * time.
 */
import { createHash } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import { withChecksum } from './databaseRowChecksums.ts';

interface StoredAnswer {
  readonly path: string;
  readonly bodyHash: string;
  /** The account's `resetCount` when the request was answered. */
  readonly resets: number;
  readonly reply: string;
}

export const hashRequestBody = (body: unknown): string =>
  createHash('sha256')
    .update(JSON.stringify(body) ?? '')
    .digest('base64url')
    .slice(0, 22);

export const createAnswerStore = (db: Database) => {
  const read = db.prepare<[number, string], StoredAnswer>(
    'SELECT path, body_hash AS bodyHash, resets, reply FROM answers WHERE owner = ? AND request_id = ?',
  );
  const write = db.prepare('REPLACE INTO answers VALUES (?, ?, ?, ?, ?, ?, ?)');
  return {
    get: (owner: number, requestId: string): StoredAnswer | null => read.get(owner, requestId) ?? null,
    put: (owner: number, requestId: string, { path, bodyHash, resets, reply }: StoredAnswer): void =>
      void write.run(...withChecksum(owner, requestId, path, bodyHash, resets, reply)),
  };
};
