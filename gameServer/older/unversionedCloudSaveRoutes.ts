/** Keeps a backup of each player's save, in packages that only the client can read. */
import type { Database } from 'better-sqlite3';
import { invalidRequest, Refusal } from '../refusals.ts';
import type { Account } from '../store/accounts.ts';
import { withChecksum } from '../store/databaseRowChecksums.ts';
import { createJsonResponse, readHeader } from '../transport/httpRequestAndResponse.ts';
import type { SignedInRoute } from './unversionedRoutes.ts';

const MEDIA_TYPE = 'application/vnd.wingloom.save-v1';
const HEAD_LENGTH = 8;
const SHORTEST_PACKAGE = 32;

/**
 * Whether the body begins with the lengths of two packages, followed by the packages themselves. The second package, the flight
 * log, can be missing.
 */
const isEnvelope = (body: Buffer): boolean => {
  if (body.length < HEAD_LENGTH) return false;
  const [game, log] = [body.readUInt32BE(0), body.readUInt32BE(4)];
  return game >= SHORTEST_PACKAGE && (log === 0 || log >= SHORTEST_PACKAGE) && body.length === HEAD_LENGTH + game + log;
};

export const createCloudSaveRoutes = (db: Database) => {
  type Row = { revision: number; updated_at: string };
  const readStatus = db.prepare<[number], Row>('SELECT revision, updated_at FROM cloud_saves WHERE owner = ?');
  const readPackages = db.prepare<[number], Row & { packages: Buffer }>('SELECT * FROM cloud_saves WHERE owner = ?');
  const write = db.prepare('REPLACE INTO cloud_saves VALUES (?, ?, ?, ?, ?)');
  const isOfThisGame = ({ resetCount, resetsAtBackup }: Account): boolean => resetCount === resetsAtBackup;

  return {
    'POST /save/upload': ({ account, game, time }, incoming) => {
      if (readHeader(incoming, 'x-wl-save-account') !== account.googleSub) throw new Refusal(403, 'FORBIDDEN');
      if (!isEnvelope(incoming.body)) throw invalidRequest('envelope');
      // Notes that the backup belongs to the current company. `game` is null when the company was given up, but the client
      // doesn't know that yet. Such a backup doesn't count.
      if (game) account.resetsAtBackup = account.resetCount;
      // The revision is at least the current time. So the newest save gets the highest revision even if the server has lost the
      // earlier revisions.
      const revision = Math.max((readStatus.get(account.userId)?.revision ?? 0) + 1, Date.parse(time));
      write.run(...withChecksum(account.userId, revision, time, incoming.body));
      return createJsonResponse({ success: true, revision });
    },
    'GET /save/status': ({ account }) => {
      const stored = isOfThisGame(account) ? readStatus.get(account.userId) : undefined;
      return createJsonResponse({
        exists: stored !== undefined,
        revision: stored?.revision ?? 0,
        updated_at: stored?.updated_at ?? null,
      });
    },
    'GET /save/download': ({ account }) => {
      const stored = isOfThisGame(account) ? readPackages.get(account.userId) : undefined;
      if (!stored) throw new Refusal(404, 'NOT_FOUND');
      const headers = { 'content-type': MEDIA_TYPE, 'x-wl-save-revision': String(stored.revision) };
      return { status: 200, headers, body: stored.packages };
    },
  } satisfies Readonly<Record<string, SignedInRoute>>;
};
