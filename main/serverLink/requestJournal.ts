/**
 * Which requests have been sent, or are about to be, and have no definite answer yet. Every one keeps its id until
 * then, also over a restart: the server books the same id only once.
 */
import type { RequestJournalEntry } from '../../rules/records/server/result.ts';
import { type Fields, isNumber } from '../untypedFields.ts';
import { createStoredEntries, type TextStorage } from './storedEntries.ts';

interface RequestJournalServices {
  readonly storage: TextStorage;
  readonly uuid: () => string;
  /** ISO time in UTC. */
  readonly now: () => string;
}

interface RequestIdentity {
  readonly accountId?: string | null;
  readonly requestId?: string;
}

/** What an entry keeps of its request. */
export type KeptRequest = Pick<RequestJournalEntry, 'body' | 'about'>;

export interface RequestJournal {
  /**
   * The entry of this wish: the one that is there, or a new one. Raises "PENDING_UUID_MISMATCH" if it has another id. What
   * was sent first is kept, whatever is given later.
   */
  begin(endpoint: string, fingerprint?: string | null, identity?: RequestIdentity, request?: KeptRequest): RequestJournalEntry;
  /** For a sender that repeats a request without beginning it anew. */
  markAttempt(requestId: string): void;
  /** There was a definite answer. */
  complete(requestId: string): void;
  /** The request never left: everything is as it was before, when there may have been no entry. */
  takeBack(requestId: string, before: RequestJournalEntry | null): void;
  /** Of every account. */
  pending(): readonly RequestJournalEntry[];
  findPending(endpoint: string, fingerprint?: string | null, accountId?: string | null): RequestJournalEntry | null;
}

export const createRequestJournal = ({ storage, uuid, now }: RequestJournalServices): RequestJournal => {
  const stored = createStoredEntries(storage, readEntry);
  const find = (
    entries: readonly RequestJournalEntry[],
    endpoint: string,
    fingerprint: string | null,
    accountId: string | null,
  ) =>
    entries.find((entry) => entry.endpoint === endpoint && entry.fingerprint === fingerprint && entry.accountId === accountId) ??
    null;
  const replace = (entries: readonly RequestJournalEntry[], changed: RequestJournalEntry) => {
    stored.write(entries.map((entry) => (entry.requestId === changed.requestId ? changed : entry)));
    return changed;
  };

  return {
    begin: (endpoint, fingerprint = null, { accountId = null, requestId } = {}, request = {}) => {
      const entries = stored.read();
      const known = find(entries, endpoint, fingerprint, accountId);
      if (known) {
        if (requestId !== undefined && requestId !== known.requestId) throw new Error('PENDING_UUID_MISMATCH');
        return replace(entries, { ...known, ...(!known.body && request), attempts: known.attempts + 1 });
      }
      const id = requestId ?? uuid();
      const entry = { requestId: id, endpoint, fingerprint, createdAt: now(), attempts: 1, accountId, ...request };
      stored.write([...entries, entry]);
      return entry;
    },
    markAttempt: (requestId) => {
      const entries = stored.read();
      const entry = entries.find((each) => each.requestId === requestId);
      if (entry) replace(entries, { ...entry, attempts: entry.attempts + 1 });
    },
    complete: (requestId) => {
      const entries = stored.read();
      const others = entries.filter((entry) => entry.requestId !== requestId);
      if (others.length < entries.length) stored.write(others);
    },
    takeBack: (requestId, before) =>
      stored.write(stored.read().flatMap((entry) => (entry.requestId === requestId ? (before ?? []) : entry))),
    pending: stored.read,
    findPending: (endpoint, fingerprint = null, accountId = null) => find(stored.read(), endpoint, fingerprint, accountId),
  };
};

const readEntry = (fields: Fields): RequestJournalEntry | null => {
  const { requestId, endpoint, createdAt, fingerprint, accountId, attempts, body, about } = fields;
  if (typeof requestId !== 'string' || typeof endpoint !== 'string' || typeof createdAt !== 'string') return null;
  return {
    requestId,
    endpoint,
    fingerprint: textOrNull(fingerprint),
    createdAt,
    attempts: isNumber(attempts) ? attempts : 1,
    accountId: textOrNull(accountId),
    ...(body !== undefined && { body }),
    ...(typeof about === 'string' && { about }),
  };
};

const textOrNull = (value: unknown): string | null => (typeof value === 'string' ? value : null);
