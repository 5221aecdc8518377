import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { createManualClock } from '../testClock.ts';
import { createPendingQueue } from './pendingQueue.ts';
import { bindPendingMutationIdentity, reserveLeaseConfirmation } from './requestIdentity.ts';
import { createRequestJournal } from './requestJournal.ts';
import { createFileStorage } from './storedEntries.ts';
import { createMemoryStorage } from './testMemoryStorage.ts';

const now = () => '2024-01-01T00:00:00.000Z';
const createRecords = (journalText: string | null = null) => {
  const storage = createMemoryStorage(journalText);
  let ids = 0;
  const uuid = () => {
    ids += 1;
    return `id-${ids}`;
  };
  return {
    storage,
    journal: createRequestJournal({ storage, uuid, now }),
    queue: createPendingQueue({ storage: createMemoryStorage(), now }),
  };
};
const me = { accountId: 'account:7' };

test('the same wish of the same account is the same request until it has been answered', () => {
  const { journal, storage } = createRecords();
  expect(journal.begin('/loan', 'borrow:5', me)).toMatchObject({ requestId: 'id-1', attempts: 1 });
  expect(journal.begin('/loan', 'borrow:5', me)).toMatchObject({ requestId: 'id-1', attempts: 2 });
  expect(journal.begin('/loan', 'borrow:5', { accountId: 'account:8' }).requestId).toBe('id-2');
  expect(journal.begin('/loan', 'borrow:6', me).requestId).toBe('id-3');

  const before = storage.text;
  expect(() => journal.begin('/loan', 'borrow:5', { ...me, requestId: 'other' })).toThrow('PENDING_UUID_MISMATCH');
  journal.complete('unknown');
  expect(storage.text).toBe(before);

  journal.complete('id-1');
  expect(journal.findPending('/loan', 'borrow:5', 'account:7')).toBeNull();
  expect(journal.begin('/loan', 'borrow:5', me).requestId).toBe('id-4');
});

test.each(['{"version":1,"entries":[', '{"version":2,"entries":[]}', '{"version":1}', '\0\0\0'])(
  'a journal that reads %j is set aside, not written over',
  (text) => {
    const { journal, storage } = createRecords(text);
    journal.begin('/loan', 'borrow:5', me);
    expect(journal.pending()).toHaveLength(1);
    expect(storage.aside).toEqual([text]);
  },
);

test('a file that can not be read stops the request: an empty one would be written over it', () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'journal-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = path.join(folder, 'request-journal.json');
  const storage = createFileStorage(file, createManualClock());
  expect(storage.read()).toBeNull();

  writeFileSync(file, 'damaged');
  storage.setAside();
  const kept = readdirSync(folder);
  expect(kept.map((name) => readFileSync(path.join(folder, name), 'utf8'))).toEqual(['damaged']);

  mkdirSync(file);
  expect(storage.read).toThrow('EISDIR');
});

test('what can not be written now is written later or at the end, and never over anything newer', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'journal-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  onTestFinished(vi.spyOn(console, 'error').mockReturnValue(undefined).mockRestore);
  const place = path.join(folder, 'full');
  const file = path.join(place, 'request-journal.json');
  const clock = createManualClock();
  const storage = createFileStorage(file, clock);
  const hold = (...texts: readonly string[]) => {
    rmSync(place, { recursive: true, force: true });
    for (const text of texts) storage.writeOrHold(text);
    expect(storage.read()).toBe(texts.at(-1));
  };
  const findLater = async () => {
    await clock.advance(60_000);
    expect(clock.waiting).toEqual([]);
    return readFileSync(file, 'utf8');
  };

  hold('one', 'two', 'one');
  await clock.advance(60_000);
  mkdirSync(place);
  expect(await findLater()).toBe('one');

  hold('two');
  mkdirSync(place);
  storage.write('three');
  expect(await findLater()).toBe('three');

  hold('four');
  mkdirSync(place);
  storage.writeHeld();
  expect(readFileSync(file, 'utf8')).toBe('four');
  hold('five');
  expect(clock.waiting).toEqual([]);
});

const operation = {
  id: 'complete:abc',
  type: 'PLAYER_FLIGHT_SETTLEMENT',
  accountId: 'account:7',
  payload: { flown: 1 },
} as const;

test('a queued operation is sent as it was first sent, whatever a newer version would say', () => {
  const { journal, queue } = createRecords();
  queue.enqueue({ ...operation, mutationBody: { offer: 'first' } });
  const bind = (accountId = 'account:7') => bindPendingMutationIdentity(journal, queue, '/complete', operation.id, accountId);
  expect(bind()).toEqual({ requestId: 'id-1', body: { offer: 'first' } });

  // The answer came, and the program was killed before the operation had left the queue.
  journal.complete('id-1');
  expect(queue.enqueue({ ...operation, payload: { flown: 2 }, mutationBody: { offer: 'second' } })).toMatchObject({
    payload: { flown: 1 },
  });
  expect(bind()).toEqual({ requestId: 'id-1', body: { offer: 'first' } });
  expect(() => bind('account:8')).toThrow('REQUEST_CONTEXT_CHANGED');
  expect(() => queue.bindRequest(operation.id, 'account:7', '/complete', 'id-9')).toThrow('PENDING_UUID_MISMATCH');

  queue.remove(operation.id);
  queue.enqueue(operation);
  journal.complete('id-1');
  expect(bind()).toEqual({ requestId: 'id-2', body: { flown: 1 } });
});

test('a request that an old version sent keeps its id, and gets its account', () => {
  const legacy = { requestId: 'old', endpoint: '/complete', fingerprint: operation.id, createdAt: now(), attempts: 3 };
  const { journal, queue } = createRecords(JSON.stringify({ version: 1, entries: [legacy] }));
  queue.enqueue(operation);
  expect(bindPendingMutationIdentity(journal, queue, '/complete', operation.id, 'account:7').requestId).toBe('old');
  expect(journal.pending()).toMatchObject([{ requestId: 'old', accountId: 'account:7' }]);
  expect(queue.find(operation.id)).toMatchObject({ requestId: 'old', endpoint: '/complete' });
});

test('one confirmation of a lease is one lease, with the registration that was reserved first', () => {
  const { journal } = createRecords();
  const reserve = (registration: string, pickup = 'RKSI') =>
    reserveLeaseConfirmation(journal, 'account:7', 'SP002', pickup, registration);
  const first = { requestId: 'id-1', registration: 'HL1111' };
  expect(reserve('HL1111')).toEqual(first);
  expect(reserve('HL2222')).toEqual(first);
  expect(reserve('HL2222', 'RJTT').registration).toBe('HL2222');
  journal.complete('id-1');
  expect(reserve('HL3333').registration).toBe('HL3333');
  const isInFleet = (registration: string) => registration === 'HL3333';
  expect(reserveLeaseConfirmation(journal, 'account:7', 'SP002', 'RKSI', 'HL4444', isInFleet).registration).toBe('HL4444');
});

describe('what is to follow a request', () => {
  const seat = (aircraft: string) => ({ kind: 'TAKE_SEAT', aircraft }) as const;
  const { accountId } = me;

  test('stays after its answer until it is done, and the same wish is a new one', () => {
    const { journal } = createRecords();
    journal.begin('/assign', 'x', me, { body: {}, next: { kind: 'POST_AT_HUB', employee: 'e1', seat: 0 } });
    // Asked for again, by somebody who knows of nothing more.
    journal.begin('/assign', 'x', me, { body: {} });
    expect(journal.openSteps(accountId)).toEqual([]);
    expect(journal.answer('id-1')).toMatchObject({ employee: 'e1' });
    expect([journal.pending(), journal.findPending('/assign', 'x', accountId)]).toEqual([[], null]);
    expect(journal.begin('/assign', 'x', me).requestId).toBe('id-2');
    expect(journal.answer('id-2')).toBeNull();
    expect(journal.openSteps(accountId)).toMatchObject([{ requestId: 'id-1', endpoint: '/assign', next: { employee: 'e1' } }]);
    expect(journal.openSteps('account:8')).toEqual([]);
    journal.endSteps(accountId, ({ requestId }) => requestId === 'id-1');
    expect(journal.openSteps(accountId)).toEqual([]);
  });

  test('gives way to a later wish for a seat, and that to another way of sitting down', () => {
    const { journal } = createRecords();
    journal.begin('/assign', 'a', me, { next: seat('a1') });
    journal.begin('/assign', 'b', me, { next: seat('a2') });
    expect(journal.pending().map(({ next }) => next)).toEqual([undefined, seat('a2')]);
    journal.endSteps(accountId, ({ next }) => next.kind === 'TAKE_SEAT');
    expect(journal.pending().map(({ next }) => next)).toEqual([undefined, undefined]);
  });

  test.each([
    ['of a newer version', { kind: 'FLY_TO_THE_MOON' }],
    ['that lacks something', { kind: 'POST_AT_HUB', employee: 'e1' }],
    ['that is none', 'later'],
  ])('is dropped where it is one %s, and the request stays', (_, next) => {
    const entry = { requestId: 'old', endpoint: '/assign', fingerprint: 'x', createdAt: now(), attempts: 1, accountId, next };
    const entries = [entry, { ...entry, requestId: 'answered', isAnswered: true }];
    const { journal } = createRecords(JSON.stringify({ version: 1, entries }));
    expect(journal.pending()).toEqual([{ ...entry, next: undefined }]);
    expect(journal.openSteps(accountId)).toEqual([]);
  });
});
