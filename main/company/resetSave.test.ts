import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createRequestContext } from '../accountAndSaveOfRequest.ts';
import { createAccountSaveOwnership, type SignedInAccount } from '../save/accountSaveOwnership.ts';
import { rememberLostDatabase } from '../save/restoreRowsLostByDamage.ts';
import { noteSaveSchemaVersion } from '../save/saveSchemaVersion.ts';
import { readSaveSummary } from '../save/saveSummary.ts';
import { createTemporarySave, type TemporarySave } from '../save/testSave.ts';
import { createManualClock } from '../testClock.ts';
import { createSaveReset, type OpenRequestBeforeReset } from './resetSave.ts';

const log = vi.spyOn(console, 'log');
const warn = vi.spyOn(console, 'warn');
const error = vi.spyOn(console, 'error');
let place: TemporarySave;
let account: SignedInAccount | null;

beforeEach(() => {
  for (const output of [log, warn, error]) output.mockReset().mockReturnValue(undefined);
  place = createTemporarySave();
  account = { google_sub: 'g7', account_id: 7 };
});
afterEach(() => place.remove());

const start = () => {
  const save = place.start();
  const ownership = createAccountSaveOwnership(place.userData, () => account);
  const requestContext = createRequestContext(ownership.currentAccountScope);
  const journal: OpenRequestBeforeReset[] = [
    { requestId: 'r1', endpoint: '/v1/migration/aircraft', accountId: 'account:7' },
    { requestId: 'r2', endpoint: '/v1/account/rename', accountId: 'account:7' },
    { requestId: 'r3', endpoint: '/v1/shop/buy', accountId: 'account:7' },
    { requestId: 'r4', endpoint: '/v1/account/rename', accountId: 'account:8' },
    { requestId: 'r5', endpoint: '/v1/account/new-game', accountId: 'account:7' },
    { requestId: 'r6', endpoint: '/v1/market/used/purchase', accountId: 'account:7' },
    { requestId: 'r7', endpoint: '/v1/feedback', accountId: 'account:7' },
  ];
  const completed: string[] = [];
  const calls = { discardForAccount: vi.fn(() => [{ requestId: 'r6' }, {}]), pushCount: vi.fn(), clearFailure: vi.fn() };
  const reset = createSaveReset({
    save,
    getMasterDbPath: place.getMasterDbPath,
    ownership,
    requestContext,
    clock: createManualClock(),
    pendingQueue: calls,
    pushPendingSettlementCount: calls.pushCount,
    requestJournal: { pending: () => journal, complete: (id) => completed.push(id), endSteps: () => undefined },
    clearProjectionFailure: calls.clearFailure,
  });
  const summary = () => readSaveSummary(save, { airports: { getByIcao: () => ({ iso_country: 'KR' }) } as never });
  return { save, ownership, requestContext, completed, calls, summary, ...reset };
};

const found = (program: ReturnType<typeof start>) => {
  const db = program.save.getGameStateDb();
  db.exec(
    "INSERT INTO user_status (id, company_name, level, balance, current_airport_icao) VALUES (1, 'Loom Air', 3, 900, 'RKSS')",
  );
  db.exec("INSERT INTO owned_aircraft (aircraft_id) VALUES ('SP002')");
  program.save.getFlightLogDb().exec("INSERT INTO flight_log (dep) VALUES ('RKSS')");
};

test('the title screen shows the company from an open save, and from an encrypted one', () => {
  const first = start();
  expect(first.summary()).toEqual({ isEmpty: true });
  expect(existsSync(place.saveDir)).toBe(false);
  found(first);
  const loomAir = { isEmpty: false, company_name: 'Loom Air', level: 3, balance: 900, aircraft_count: 1, iso_country: 'KR' };
  expect(first.summary()).toMatchObject(loomAir);
  first.save.finalizeAllSaves();
  expect(start().summary()).toMatchObject(loomAir);
});

test("a save that can't be opened is reported as unreadable, not as missing", () => {
  const program = start();
  found(program);
  program.save.getGameStateDb().exec('UPDATE user_status SET save_schema_version = 99');
  noteSaveSchemaVersion(program.save.getGameStateDb(), 99);
  program.save.finalizeAllSaves();
  expect(start().summary()).toEqual({ isEmpty: true, isUnreadable: true });
  expect(error).toHaveBeenCalledWith('[save:get-summary] 조회 실패', expect.any(Error));
});

test("a new game begins with an empty save, and the old game's unanswered requests are deleted", () => {
  const program = start();
  program.ownership.saveAccountOwner();
  found(program);
  // The save notes that the old game's flight log was lost. The new game must not restore those flights.
  rememberLostDatabase(place.saveDir, 'flight_log.db');
  const context = program.requestContext.current();
  expect(program.handlers['save:reset-local']()).toEqual({ ok: true });

  expect(readdirSync(place.saveDir).sort()).toEqual(['flight_log.db', 'game_state.db']);
  expect(program.summary()).toEqual({ isEmpty: true });
  expect(program.save.getFlightLogDb().prepare('SELECT * FROM flight_log').all()).toEqual([]);
  expect(program.requestContext.isCurrent(context)).toBe(false);
  expect(program.ownership.ownsCanonicalSave()).toBe(true);
  expect(program.calls.discardForAccount).toHaveBeenCalledWith('account:7');
  expect(log).toHaveBeenCalledWith('[pending-queue] NEW GAME — 이전 gameplay pending 2건 폐기', 'account:7');
  expect(program.calls.pushCount).toHaveBeenCalledTimes(1);
  expect(program.calls.clearFailure).toHaveBeenCalledTimes(1);
  expect(program.completed).toEqual(['r1', 'r2', 'r3', 'r5', 'r6']);
});

test('if a new game is started while nobody is signed in, the queued requests are kept', () => {
  account = null;
  const program = start();
  program.handlers['save:reset-local']();
  expect(program.calls.discardForAccount).not.toHaveBeenCalled();
  expect(program.completed).toEqual([]);
});

test.each([
  ['lost', undefined],
  ['damaged', '{"account_id":7,'],
])("if the file that names a save's owner is %s, the save is backed up before a new one replaces it", (_how, ownerFile) => {
  const program = start();
  if (ownerFile) writeFileSync(path.join(place.userData, 'account_owner.json'), ownerFile);
  found(program);
  program.resetCanonicalSave();
  // The second reset makes no copy, because there is no game to lose.
  program.resetCanonicalSave();

  // If the copies are renamed to `flight_log.wldb` and `game_state.wldb`, the program opens them as the save again.
  const copies = readdirSync(path.join(place.saveDir, 'backups')).sort();
  expect(copies).toEqual([expect.stringMatching(/^flight_log\./), expect.stringMatching(/^game_state\./)]);
  for (const copy of copies) {
    const name = copy.split('.')[0];
    renameSync(path.join(place.saveDir, 'backups', copy), path.join(place.saveDir, `${name}.wldb`));
    rmSync(path.join(place.saveDir, `${name}.db`));
  }
  const next = start();
  expect(next.summary()).toMatchObject({ company_name: 'Loom Air', aircraft_count: 1 });
  expect(next.save.getFlightLogDb().prepare('SELECT dep FROM flight_log').pluck().all()).toEqual(['RKSS']);
});

test("a save isn't replaced if its backup copy can't be written", () => {
  const program = start();
  found(program);
  writeFileSync(path.join(place.saveDir, 'backups'), 'in the way');
  expect(() => program.resetCanonicalSave()).toThrow('EEXIST');
  expect(program.summary()).toMatchObject({ company_name: 'Loom Air' });
});

test("if a new save for another account can't be created, the old save still belongs to its owner", () => {
  const program = start();
  program.ownership.saveAccountOwner();
  found(program);
  const template = place.getMasterDbPath('game_state.db');
  rmSync(template);
  mkdirSync(template);
  account = { google_sub: 'g8', account_id: 8 };
  expect(() => program.resetCanonicalSave()).toThrow('EISDIR');
  expect(program.ownership.loadAccountOwner()).toBe('account:7');
  expect(program.summary()).toMatchObject({ company_name: 'Loom Air' });
});

test('a new, empty save contains no changes from a write-ahead log that a crash has left behind', () => {
  const log = path.join(place.saveDir, 'flight_log.db-wal');
  const killed = start();
  killed.ownership.saveAccountOwner();
  found(killed);
  const changes = readFileSync(log);
  killed.save.finalizeAllSaves();
  writeFileSync(log, changes);

  const program = start();
  program.resetCanonicalSave();
  expect(program.save.getFlightLogDb().prepare('SELECT * FROM flight_log').all()).toEqual([]);
});
