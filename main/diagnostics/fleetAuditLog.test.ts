/*
 * Tests the aircraft audit log, the developers' audit of save changes and the shortening of logged
 * values, with real files in temporary folders and a simulated save. Most tests of the aircraft
 * log build their set-up with `createTrail`, send events through the log's own functions, then
 * read the files back as parsed JSON lines or compare the file names. A manual clock decides which
 * day's file is written. Repeat counts and the current file live inside each created log, so every
 * call of `createTrail` starts afresh.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { createManualClock } from '../testClock.ts';
import { createFleetAuditLog, workerOutcome } from './fleetAuditLog.ts';
import { createWlAudit } from './saveChangeAuditLog.ts';
import { safeValue } from './valuesWithoutSecrets.ts';

/**
 * The random suffix from `mkdtempSync` keeps tests apart. The folder is removed even after a
 * failed test, but `onTestFinished` requires that this is called while a test runs.
 */
const createFolder = () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'audit-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
};

const createTrail = () => {
  const directory = createFolder();
  // Noon on 1 January in local time. The log takes the day from local date parts, so the file name
  // contains 20240101 in every time zone.
  const clock = createManualClock(new Date(2024, 0, 1, 12).getTime());
  const db = createSaveWithSimulatedPage().gameState;
  // File numbers are padded to three digits, so alphabetical order is also the order of writing.
  const names = () => readdirSync(directory).sort();
  // Reads the files anew on each call. The filter drops the empty text after the last line break,
  // which `JSON.parse` would reject.
  const lines = () =>
    names().flatMap((name) =>
      readFileSync(path.join(directory, name), 'utf8')
        .split('\n')
        .filter(Boolean)
        .map((line) => JSON.parse(line)),
    );
  return { ...createFleetAuditLog({ directory, openGameState: () => db, clock }), directory, clock, db, names, lines };
};

test('when the server keeps refusing the same request, the audit log gets only the 1st, 2nd, 4th and 8th refusal', () => {
  const { recordAircraftOperation, lines } = createTrail();
  // With a null code the message is left out, so `domain_code` becomes null and `record` writes
  // the event without counting it.
  const reject = (code: string | null) => {
    const worker_result = workerOutcome({ ok: false, ...(code && { message: JSON.stringify({ code }) }) });
    recordAircraftOperation('LEASE_REJECTED', { aircraft_instance_id: 'a', worker_result });
  };
  // The counts run from 1 to 10, and only 1, 2, 4 and 8 have a whole base-2 logarithm. The other
  // six calls write nothing.
  for (let time = 0; time < 10; time += 1) reject('NO_MONEY');
  // The code is part of the counting key, so this rejection starts at 1 again and is logged in
  // full.
  reject('OTHER');
  reject(null);
  reject(null);
  // Repeat lines have a `repeat_count`; fully logged events lack it and show their name instead.
  expect(lines().map(({ event, repeat_count }) => repeat_count ?? event)).toEqual([
    'LEASE_REJECTED',
    2,
    4,
    8,
    'LEASE_REJECTED',
    'LEASE_REJECTED',
    'LEASE_REJECTED',
  ]);
});

test("the audit log shows an aircraft's state in the save, and which fields an operation has changed", () => {
  const { recordAircraftStateChange, aircraftLifecycleSnapshot, db, lines } = createTrail();
  db.exec("INSERT INTO owned_aircraft (id, aircraft_id, server_instance_id, parked_icao) VALUES (1, 'SP001', 'a-1', 'RKSI')");
  // Refers to the local row id 1, not to the server's id `a-1`, by which the snapshot finds the
  // aircraft.
  db.exec('INSERT OR REPLACE INTO user_status (id, assigned_aircraft_id) VALUES (1, 1)');
  const before = aircraftLifecycleSnapshot('a-1');
  expect(before).toMatchObject({ parked_icao: 'RKSI', player_assigned: true });
  // The first snapshot is already taken, so it keeps RKSI while the one taken next reads RKSS.
  db.exec("UPDATE owned_aircraft SET parked_icao = 'RKSS' WHERE id = 1");
  const change = { reason: 'MOVED', source: 'test', before, after: aircraftLifecycleSnapshot('a-1') };
  const amount = { authoritative_amount: { email: 'a@b.c' } };
  recordAircraftStateChange('LEASE_CONFIRMED', change, { aircraft_instance_id: 'a-1', ...amount });
  // The save has no such aircraft, so the line must contain just the passed fields, without
  // `parked_icao` or `delivery`.
  recordAircraftStateChange('AIRCRAFT_LOCAL_RESTORE', { ...change, before: null, after: null }, { aircraft_instance_id: 'gone' });
  const [changed, gone] = lines();
  expect(changed).toMatchObject({
    aircraft_instance_id: 'a-1',
    parked_icao: 'RKSS',
    authoritative_amount: { email: '[REDACTED]' },
    delivery: { transit_eta: null },
    changed_fields: { parked_icao: { before: 'RKSI', after: 'RKSS' } },
  });
  expect(gone).toEqual({
    timestamp: expect.any(String),
    event: 'AIRCRAFT_LOCAL_RESTORE',
    aircraft_instance_id: 'gone',
    reason: 'MOVED',
    source: 'test',
    before: null,
    after: null,
    changed_fields: {},
  });
});

test('the audit log begins a new file on each new day, and when a file is full', async () => {
  const { record, names, directory, clock } = createTrail();
  // Leaves 10 bytes free, less than any line needs. Event A therefore opens number 008, one above
  // the highest number found, and B still fits there.
  writeFileSync(path.join(directory, 'aircraft-20240101-007.log'), ' '.repeat(1024 * 1024 - 10));
  record({ event: 'A' });
  record({ event: 'B' });
  // Moves the clock to 2 January, where no file exists yet, so numbering restarts at 001.
  await clock.advance(24 * 3_600_000);
  record({ event: 'C' });
  expect(names()).toEqual(['aircraft-20240101-007.log', 'aircraft-20240101-008.log', 'aircraft-20240102-001.log']);
});

test("when the audit log can't be written, the console shows the error only once", () => {
  const error = vi.spyOn(console, 'error').mockReturnValue(undefined);
  const { record, directory, clock } = createTrail();
  // An ordinary file stands where the folder should be, so creating the folder fails on every
  // append.
  const file = path.join(directory, 'file');
  writeFileSync(file, '');
  const broken = createFleetAuditLog({ directory: file, openGameState: () => null, clock });
  broken.record({ event: 'A' });
  broken.record({ event: 'B' });
  // The intact log has its own failure flag and writes normally, so it adds no error to the count.
  record({ event: 'C' });
  expect(error).toHaveBeenCalledOnce();
});

test('long values are shortened before they are logged, and secrets are replaced', () => {
  const deep = { a: { b: { c: { d: { e: { f: 1 } } } } } };
  // 600 characters become 512 and an ellipsis, and 40 items become 32. The whole object under
  // `Save_Token` is replaced, and nesting is cut at `e`. `toEqual` ignores undefined fields, so
  // `none` needn't be listed.
  expect(safeValue({ text: 'x'.repeat(600), list: Array(40).fill(0), none: undefined, deep, Save_Token: { a: 1 } })).toEqual({
    text: `${'x'.repeat(512)}…`,
    list: Array(32).fill(0),
    Save_Token: '[REDACTED]',
    deep: { a: { b: { c: { d: { e: '[TRUNCATED_DEPTH]' } } } } },
  });
});

// Each row gives the message, the first code and the list of codes. In the third row the duplicate
// and the failure without a code drop out, leaving one code and hence no list.
test.each([
  [undefined, null, undefined],
  ['no JSON', null, undefined],
  ['{"code":"A","failures":[{"code":"A"},{}]}', 'A', undefined],
  ['{"code":"A","failures":[{"code":"B"}]}', 'A', ['A', 'B']],
])(
  "the audit log contains the error codes from the server's message about a refused request (message: %s)",
  (message, domain_code, domain_codes) => {
    const outcome = workerOutcome({ ok: false, status: 409, code: 'CONFLICT', ...(message && { message }) });
    expect(outcome).toEqual({
      ok: false,
      status: 409,
      transport_code: 'CONFLICT',
      domain_code,
      request_id: null,
      ...(domain_codes && { domain_codes }),
    });
  },
);

test('the audit for developers reports whether an operation has changed the save as expected', () => {
  const root = createFolder();
  const { gameState } = createSaveWithSimulatedPage();
  const audit = createWlAudit({ enabled: true, root, getGameStateDb: () => gameState });
  const file = audit.start() ?? '';
  audit.runAuditSelfCheck();
  const before = audit.auditSnapshot();
  const response = { nested: [{ offer_token: 'secret' }] };
  // Passes the same snapshot as before and after, so the result varies only with the verdicts
  // given.
  const judge = (...verdicts: readonly ('PASS' | 'OBSERVE' | 'FAIL')[]) =>
    audit.recordAuditEvent(
      'TEST',
      before,
      response,
      before,
      verdicts.map((verdict) => ({ field: 'x', verdict })),
    );
  // Without any checks the audit is invalid. Otherwise one OBSERVE or FAIL outweighs a PASS.
  expect([judge(), judge('PASS'), judge('PASS', 'OBSERVE'), judge('PASS', 'FAIL')]).toEqual([
    'INVALID_AUDIT',
    'PASS',
    'OBSERVE',
    'FAIL',
  ]);
  // With a table gone, the next snapshot can't be complete, and even a passing check must not
  // yield PASS.
  gameState.exec('DROP TABLE inventory');
  expect(audit.recordAuditEvent('TEST', before, {}, audit.auditSnapshot(), [{ field: 'x', verdict: 'PASS' }])).toBe(
    'INVALID_AUDIT',
  );
  const text = readFileSync(file, 'utf8');
  expect(text).toMatch(/"event":"SELF_CHECK","verdict":"PASS"/);
  expect(text).toMatch(/"event":"SMOKE_TEST","mode":"DRY_RUN","verdict":"PASS"/);
  expect(text).not.toContain('secret');
});

test('a packaged game writes no audit log for developers', () => {
  const root = createFolder();
  const getGameStateDb = vi.fn();
  const audit = createWlAudit({ enabled: false, root, getGameStateDb });
  audit.runAuditSelfCheck();
  expect([audit.start(), audit.auditSnapshot(), audit.recordAuditEvent('A', {}, {}, {}, [])]).toEqual([null, {}, 'OBSERVE']);
  // The save must not even be requested, and the folder must stay empty.
  expect([readdirSync(root), getGameStateDb.mock.calls]).toEqual([[], []]);
});
