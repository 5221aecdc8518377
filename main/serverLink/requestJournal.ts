/**
 * Which requests have been sent, or are about to be, and have no definite answer yet. Every one keeps its id until
 * then, also over a restart: the server books the same id only once.
 */
import { type NextStep, nextStep, type PlannedStep } from '../../rules/records/server/nextSteps.ts';
import type { OpenStep, RequestJournalEntry } from '../../rules/records/server/result.ts';
import { sound } from '../../rules/shapes.ts';
import { type Fields, isNumber } from '../untypedFields.ts';
import { planStep, stepOf, withoutSteps } from './plannedSteps.ts';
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
export type KeptRequest = Pick<RequestJournalEntry, 'body' | 'about'> & { readonly next?: PlannedStep };

export interface RequestJournal {
  /**
   * The entry of this wish: the one that is there, or a new one. Raises "PENDING_UUID_MISMATCH" if it has another id. What
   * was sent first is kept, whatever is given later.
   */
  begin(endpoint: string, fingerprint?: string | null, identity?: RequestIdentity, request?: KeptRequest): RequestJournalEntry;
  /** For a sender that repeats a request without beginning it anew. */
  markAttempt(requestId: string): void;
  /** The player has thought of something else that shall follow. */
  plan(requestId: string, next: PlannedStep): void;
  /** The server has booked it. Gives what is to follow: until `endSteps` that stays here. */
  answer(requestId: string): NextStep | null;
  /** Nothing is left to be done, whatever was to follow. */
  complete(requestId: string): void;
  /** The request never left: everything is as it was before, when there may have been no entry. */
  takeBack(requestId: string, before: RequestJournalEntry | null): void;
  /** Those that the server hasn't answered. Of every account. */
  pending(): readonly RequestJournalEntry[];
  /** Of requests that it has answered, the oldest first. */
  openSteps(accountId: string | null): readonly OpenStep[];
  /** They are done, can't be done, or the player wants something else by now: of requests without an answer too. */
  endSteps(accountId: string | null, isOver: (step: OpenStep) => boolean): void;
  findPending(endpoint: string, fingerprint?: string | null, accountId?: string | null): RequestJournalEntry | null;
}

const isPending = ({ isAnswered }: RequestJournalEntry): boolean => !isAnswered;

export const createRequestJournal = ({ storage, uuid, now }: RequestJournalServices): RequestJournal => {
  const stored = createStoredEntries(storage, readEntry);
  const find = (
    entries: readonly RequestJournalEntry[],
    endpoint: string,
    fingerprint: string | null,
    accountId: string | null,
  ) =>
    entries.find(
      (entry) =>
        isPending(entry) && entry.endpoint === endpoint && entry.fingerprint === fingerprint && entry.accountId === accountId,
    ) ?? null;
  const replace = (entries: readonly RequestJournalEntry[], changed: RequestJournalEntry) =>
    entries.map((entry) => (entry.requestId === changed.requestId ? changed : entry));

  return {
    begin: (endpoint, fingerprint = null, { accountId = null, requestId } = {}, { next, ...request } = {}) => {
      const entries = stored.read();
      const known = find(entries, endpoint, fingerprint, accountId);
      if (known) {
        if (requestId !== undefined && requestId !== known.requestId) throw new Error('PENDING_UUID_MISMATCH');
        const again = { ...known, ...(!known.body && request), attempts: known.attempts + 1 };
        stored.write(planStep(replace(entries, again), again, next));
        return again;
      }
      const id = requestId ?? uuid();
      const entry = { requestId: id, endpoint, fingerprint, createdAt: now(), attempts: 1, accountId, ...request };
      stored.write(planStep([...entries, entry], entry, next));
      return entry;
    },
    markAttempt: (requestId) => {
      const entries = stored.read();
      const entry = entries.find((each) => each.requestId === requestId);
      if (entry) stored.write(replace(entries, { ...entry, attempts: entry.attempts + 1 }));
    },
    plan: (requestId, next) => {
      const entries = stored.read();
      const entry = entries.find((each) => each.requestId === requestId);
      if (entry && next !== undefined) stored.write(planStep(entries, entry, next));
    },
    answer: (requestId) => {
      const entries = stored.read();
      const entry = entries.find((each) => each.requestId === requestId);
      if (!entry) return null;
      const isFollowed = entry.next !== undefined;
      stored.leave(isFollowed ? replace(entries, { ...entry, isAnswered: true }) : entries.filter((each) => each !== entry));
      return entry.next ?? null;
    },
    complete: (requestId) => {
      const entries = stored.read();
      const others = entries.filter((entry) => entry.requestId !== requestId);
      if (others.length < entries.length) stored.leave(others);
    },
    takeBack: (requestId, before) =>
      stored.leave(stored.read().flatMap((entry) => (entry.requestId === requestId ? (before ?? []) : entry))),
    pending: () => stored.read().filter(isPending),
    openSteps: (accountId) =>
      stored.read().flatMap((entry) => (isPending(entry) || entry.accountId !== accountId ? [] : (stepOf(entry) ?? []))),
    endSteps: (accountId, isOver) => stored.leave(withoutSteps(stored.read(), accountId, isOver)),
    findPending: (endpoint, fingerprint = null, accountId = null) => find(stored.read(), endpoint, fingerprint, accountId),
  };
};

const readEntry = (fields: Fields): RequestJournalEntry | null => {
  const { requestId, endpoint, createdAt, fingerprint, accountId, attempts, body, about } = fields;
  const next = sound(nextStep, fields.next);
  if (typeof requestId !== 'string' || typeof endpoint !== 'string' || typeof createdAt !== 'string') return null;
  // Booked, and nobody can tell any more what was to follow.
  if (fields.isAnswered === true && !next) return null;
  return {
    requestId,
    endpoint,
    fingerprint: textOrNull(fingerprint),
    createdAt,
    attempts: isNumber(attempts) ? attempts : 1,
    accountId: textOrNull(accountId),
    ...(body !== undefined && { body }),
    ...(typeof about === 'string' && { about }),
    ...(next && { next }),
    ...(fields.isAnswered === true && { isAnswered: true }),
  };
};

const textOrNull = (value: unknown): string | null => (typeof value === 'string' ? value : null);
