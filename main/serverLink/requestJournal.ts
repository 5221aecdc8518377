/**
 * Remembers the requests that have been sent, or are about to be, and have no definite answer yet. Each keeps its id until it is
 * answered, even after a restart, because the server books the same id only once.
 */

import type { OpenStepAfterAnswer, RequestJournalEntry } from '../../rules/records/server/callResult.ts';
import { type PlannedStep, type StepAfterAnswer, stepAfterAnswerShape } from '../../rules/records/server/stepsAfterAnswer.ts';
import { fittingOrNull } from '../../rules/valueShapes.ts';
import { type Fields, isNumber } from '../readUntypedValues.ts';
import { createPendingRequestStorage, type TextStorage } from './pendingRequestStorage.ts';
import { planStepAfterRequest, readStepAfterRequest, removeFinishedSteps } from './stepsAfterRequests.ts';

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

/** What the journal stores about a request, besides its id, path and account. */
export type KeptRequest = Pick<RequestJournalEntry, 'body' | 'about'> & { readonly next?: PlannedStep };

export interface RequestJournal {
  /**
   * Returns the entry of this wish, and adds it if there is none. Throws "PENDING_UUID_MISMATCH" if the entry has another id. The
   * entry keeps the body that was sent first, even if a later call passes another one.
   */
  begin(endpoint: string, fingerprint?: string | null, identity?: RequestIdentity, request?: KeptRequest): RequestJournalEntry;
  /** Counts another attempt to send the request. Only for senders that don't call `begin` for each attempt. */
  markAttempt(requestId: string): void;
  /** Sets the step that is to follow the request, in place of an earlier step. */
  plan(requestId: string, next: PlannedStep): void;
  /** Notes that the server has answered. Returns the step that is to follow, which stays until `endSteps` removes it. */
  answer(requestId: string): StepAfterAnswer | null;
  /** Removes the request, and the step that was to follow. */
  complete(requestId: string): void;
  /** For a request that never left the computer: restores its entry from `before`, or removes the entry if `before` is null. */
  takeBack(requestId: string, before: RequestJournalEntry | null): void;
  /** Returns the unanswered requests of all accounts. */
  pending(): readonly RequestJournalEntry[];
  /** Returns the steps that are to follow answered requests, the oldest first. */
  openSteps(accountId: string | null): readonly OpenStepAfterAnswer[];
  /** Removes planned steps that are done, impossible or no longer wanted, even before their requests have an answer. */
  endSteps(accountId: string | null, isOver: (step: OpenStepAfterAnswer) => boolean): void;
  findPending(endpoint: string, fingerprint?: string | null, accountId?: string | null): RequestJournalEntry | null;
}

const isPending = ({ isAnswered }: RequestJournalEntry): boolean => !isAnswered;

export const createRequestJournal = ({ storage, uuid, now }: RequestJournalServices): RequestJournal => {
  const stored = createPendingRequestStorage(storage, readEntry);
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
        stored.write(planStepAfterRequest(replace(entries, again), again, next));
        return again;
      }
      const id = requestId ?? uuid();
      const entry = { requestId: id, endpoint, fingerprint, createdAt: now(), attempts: 1, accountId, ...request };
      stored.write(planStepAfterRequest([...entries, entry], entry, next));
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
      if (entry && next !== undefined) stored.write(planStepAfterRequest(entries, entry, next));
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
      stored
        .read()
        .flatMap((entry) => (isPending(entry) || entry.accountId !== accountId ? [] : (readStepAfterRequest(entry) ?? []))),
    endSteps: (accountId, isOver) => stored.leave(removeFinishedSteps(stored.read(), accountId, isOver)),
    findPending: (endpoint, fingerprint = null, accountId = null) => find(stored.read(), endpoint, fingerprint, accountId),
  };
};

const readEntry = (fields: Fields): RequestJournalEntry | null => {
  const { requestId, endpoint, createdAt, fingerprint, accountId, attempts, body, about } = fields;
  const next = fittingOrNull(stepAfterAnswerShape, fields.next);
  if (typeof requestId !== 'string' || typeof endpoint !== 'string' || typeof createdAt !== 'string') return null;
  // If the request was answered, but the step that was to follow can't be read any more, there is nothing left to do.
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
