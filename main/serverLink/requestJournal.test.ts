import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { createManualClock } from '../testClock.ts';
import { createPendingQueue } from './pendingQueue.ts';
import { createFileStorage } from './pendingRequestStorage.ts';
import { bindPendingMutationIdentity, reserveLeaseConfirmation } from './requestIdOfWish.ts';
import { createRequestJournal } from './requestJournal.ts';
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

test('a repeated wish keeps its request id until the server has answered the request', () => {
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
  'a damaged journal of requests is renamed and kept, not overwritten (content: %j)',
  (text) => {
    const { journal, storage } = createRecords(text);
    journal.begin('/loan', 'borrow:5', me);
    expect(journal.pending()).toHaveLength(1);
    expect(storage.aside).toEqual([text]);
  },
);

test("a journal file that can't be read causes an error, instead of counting as empty", () => {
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

test('while another program blocks the journal file, the requests in it are still known', () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'journal-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = path.join(folder, 'request-journal.json');
  writeFileSync(file, 'read');
  const storage = createFileStorage(file, createManualClock());
  const block = () => {
    rmSync(file);
    mkdirSync(file);
  };
  expect(storage.read()).toBe('read');
  block();
  expect(storage.read()).toBe('read');
  rmdirSync(file);
  storage.write('written');
  block();
  expect(storage.read()).toBe('written');
});

test("if the list of requests can't be written, the program writes it later, but never over a newer list", async () => {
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

test('a queued operation is always repeated with its original body and request id', () => {
  const { journal, queue } = createRecords();
  queue.enqueue({ ...operation, mutationBody: { offer: 'first' } });
  const bind = (accountId = 'account:7') => bindPendingMutationIdentity(journal, queue, '/complete', operation.id, accountId);
  expect(bind()).toEqual({ requestId: 'id-1', body: { offer: 'first' } });

  // Simulates a program that was killed after the answer, but before the operation had left the queue.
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

test('a request that an old version has stored without an account keeps its id, and the missing account is added', () => {
  const legacy = { requestId: 'old', endpoint: '/complete', fingerprint: operation.id, createdAt: now(), attempts: 3 };
  const { journal, queue } = createRecords(JSON.stringify({ version: 1, entries: [legacy] }));
  queue.enqueue(operation);
  expect(bindPendingMutationIdentity(journal, queue, '/complete', operation.id, 'account:7').requestId).toBe('old');
  expect(journal.pending()).toMatchObject([{ requestId: 'old', accountId: 'account:7' }]);
  expect(queue.find(operation.id)).toMatchObject({ requestId: 'old', endpoint: '/complete' });
});

test('when the player confirms the same lease again, the first request is repeated with its original registration', () => {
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

describe('a request can be stored together with the next step that the program takes after the answer', () => {
  const seat = (aircraft: string) => ({ kind: 'TAKE_SEAT', aircraft }) as const;
  const { accountId } = me;

  test('a stored next step is kept until it is done, even after its request has been answered', () => {
    const { journal } = createRecords();
    journal.begin('/assign', 'x', me, { body: {}, next: { kind: 'POST_AT_HUB', employee: 'e1', seat: 0 } });
    // The same wish is sent again without a next step. The first step stays, but isn't due before the request has been answered.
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

  test('if the player chooses a seat in another aircraft, this seat replaces the one in the stored next step', () => {
    const { journal } = createRecords();
    journal.begin('/assign', 'a', me, { next: seat('a1') });
    journal.begin('/assign', 'b', me, { next: seat('a2') });
    expect(journal.pending().map(({ next }) => next)).toEqual([undefined, seat('a2')]);
    journal.endSteps(accountId, ({ next }) => next.kind === 'TAKE_SEAT');
    expect(journal.pending().map(({ next }) => next)).toEqual([undefined, undefined]);
  });

  test.each([
    ['from a newer version', { kind: 'FLY_TO_THE_MOON' }],
    ['with a missing field', { kind: 'POST_AT_HUB', employee: 'e1' }],
    ['without any fields', 'later'],
  ])("a next step that can't be read is dropped, but its request is kept (a step %s)", (_, next) => {
    const entry = { requestId: 'old', endpoint: '/assign', fingerprint: 'x', createdAt: now(), attempts: 1, accountId, next };
    const entries = [entry, { ...entry, requestId: 'answered', isAnswered: true }];
    const { journal } = createRecords(JSON.stringify({ version: 1, entries }));
    expect(journal.pending()).toEqual([{ ...entry, next: undefined }]);
    expect(journal.openSteps(accountId)).toEqual([]);
  });
});
