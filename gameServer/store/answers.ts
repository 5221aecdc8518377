/** What each mutation was answered, for ever: a request that comes again is not applied again. */
import { createHash } from 'node:crypto';
import type { Database } from 'better-sqlite3';

interface StoredAnswer {
  readonly path: string;
  readonly bodyHash: string;
  /** How often the account had begun anew by then. */
  readonly resets: number;
  readonly reply: string;
}

export const hashBody = (body: unknown): string =>
  createHash('sha256')
    .update(JSON.stringify(body) ?? '')
    .digest('base64url')
    .slice(0, 22);

export const createAnswers = (db: Database) => {
  const read = db.prepare<[number, string], StoredAnswer>(
    'SELECT path, body_hash AS bodyHash, resets, reply FROM answers WHERE owner = ? AND request_id = ?',
  );
  const write = db.prepare(
    'REPLACE INTO answers (owner, request_id, path, body_hash, resets, reply) VALUES (?, ?, @path, @bodyHash, @resets, @reply)',
  );
  return {
    get: (owner: number, requestId: string): StoredAnswer | null => read.get(owner, requestId) ?? null,
    put: (owner: number, requestId: string, answer: StoredAnswer): void => void write.run(owner, requestId, answer),
  };
};
