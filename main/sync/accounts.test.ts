import { randomUUID } from 'node:crypto';
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterEach, expect, test } from 'vitest';
import { startTestSandbox } from '../../gameServer/testSandbox.ts';
import { packagePathOf, SAVE_NAMES } from '../save/saveFiles.ts';
import { startTestProgram, type TestProgram } from './testProgram.ts';

const sandbox = await startTestSandbox();
const { switches } = sandbox;
const running: TestProgram[] = [];
const start = async (machine?: TestProgram['machine']): Promise<TestProgram> => {
  const game = await startTestProgram(sandbox, machine);
  running.push(game);
  return game;
};
afterEach(async () => {
  switches.calm({});
  for (const game of running.splice(0)) await game.end();
});

const companyName = (game: TestProgram) =>
  game.readSave((db) => db.prepare('SELECT company_name FROM user_status').pluck().get()) ?? null;
const nameOf = (account: string) => `Air ${account.slice(0, 8)}`;
const found = async (game: TestProgram, account: string) => {
  expect(game.gameStateAPI.newGame({ hubIcao: 'RKSI' })).toEqual({ ok: true });
  expect(await game.v1API.accountNewGame()).toMatchObject({ ok: true });
  await game.authAPI.setCompanyName(account, nameOf(account));
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
};
test('who founds a company may spend its money, and a second account gets a company of its own', async () => {
  const [anna, ben] = [randomUUID(), randomUUID()];
  const game = await start();
  const phases: string[] = [];
  game.v1API.onAuthorityState(({ phase }) => phases.push(phase));
  expect(await game.enter(anna)).toMatchObject({ phase: 'OFFLINE', syncedAt: null });
  expect(await game.v1API.checkExistingServerSave()).toEqual({ found: false });
  await found(game, anna);
  expect(phases).toContain('READY');
  expect(await game.v1API.checkExistingServerSave()).toEqual({ found: true, company_name: nameOf(anna) });

  await game.signOut();
  expect(await game.enter(ben)).toMatchObject({ switched: true, restored: true, phase: 'OFFLINE' });
  expect(companyName(game)).toBeNull();
  await found(game, ben);

  await game.signOut();
  expect(await game.enter(anna)).toMatchObject({ switched: true, restored: true, phase: 'READY' });
  expect(companyName(game)).toBe(nameOf(anna));
  const { saved, onServer } = await game.compare(anna);
  expect(saved).toEqual(onServer);
  // Asked again, it has nothing left to do.
  expect(await game.authAPI.reconcileAccount(anna, {})).toMatchObject({ switched: false, restored: false });
});

test('a company whose old save was taken over comes back without it, whoever was hired first', async () => {
  const [anna, ben] = [randomUUID(), randomUUID()];
  const game = await start();
  await game.enter(anna);
  expect(game.gameStateAPI.newGame({ hubIcao: 'RKSI' })).toEqual({ ok: true });
  // The empty save has the same person for its staff, as number 1.
  game.readSave((db) =>
    db.exec(`UPDATE hired_employees SET hired_id = 7;
      INSERT INTO hired_employees (hired_id, employee_id, name, name_kr, role, grade, current_rating, current_level, current_xp, skills)
      VALUES (1, 'PLT001', '', '', 'PILOT', 'R', 'Single', 5, 0, '[]')`),
  );
  expect(await game.v1API.importEconomy()).toMatchObject({ ok: true });
  await game.signOut();
  await game.enter(ben);
  await game.signOut();
  expect(await game.enter(anna)).toMatchObject({ restored: true, phase: 'READY' });
  const staff = game.readSave((db) => db.prepare('SELECT employee_id, role FROM hired_employees ORDER BY 1').raw().all());
  expect(staff).toEqual([
    ['HRM005', 'HR'],
    ['PLT001', 'PILOT'],
  ]);
});

test.each(SAVE_NAMES)(
  'an older %s, from when somebody else played, shows nobody his ledger, and each goes on with his own save',
  async (name) => {
    const [anna, ben] = [randomUUID(), randomUUID()];
    let game = await start();
    const file = path.join(game.machine.folders.userData, 'save', packagePathOf(name));
    let older: Buffer | undefined;
    for (const account of [anna, ben]) {
      await game.signOut();
      await game.enter(account);
      await found(game, account);
      const entry = { type: 'TEST', amount: 1, description: nameOf(account), source_key: randomUUID() };
      expect(await game.flightLogAPI.addTransaction(entry)).toBe(true);
      await game.close();
      older ??= readFileSync(file);
      if (account === ben) writeFileSync(file, older);
      game = await start(game.machine);
    }
    for (const account of [ben, anna]) {
      await game.signOut();
      expect(await game.enter(account)).toMatchObject({ phase: 'READY' });
      expect(companyName(game)).toBe(nameOf(account));
      const ledger = await game.flightLogAPI.getTransactions(100);
      expect(ledger.flatMap(({ type, description }) => (type === 'TEST' ? description : []))).toEqual([nameOf(account)]);
    }
  },
);

/** He comes from another computer, so that his save has to be made here. */
const playElsewhere = async (account: string): Promise<TestProgram> => {
  const elsewhere = await start();
  await elsewhere.enter(account);
  await found(elsewhere, account);
  return elsewhere;
};

test.each(['with a backup', 'without one'])(
  'a change of account that breaks off leaves a save that nobody owns: %s',
  async (how) => {
    const [anna, ben] = [randomUUID(), randomUUID()];
    const elsewhere = await playElsewhere(ben);
    if (how === 'with a backup') expect(await elsewhere.cloudSaveAPI.triggerUpload()).toMatchObject({ success: true });
    const game = await start();
    await game.enter(anna);
    await found(game, anna);
    await game.signOut();

    await game.signIn(ben);
    switches.refuse({ path: '/v1/state/sync', google_sub: ben, status: 500, code: 'INTERNAL' });
    await expect(game.authAPI.reconcileAccount(ben, {})).rejects.toThrow('AUTHORITY_SYNC_FAILED');
    expect(readFileSync(path.join(game.machine.folders.userData, 'account_owner.json'), 'utf8')).toBe('{}');
    await game.signOut();
    expect(await game.enter(anna)).toMatchObject({ switched: true, phase: 'READY' });
    expect(companyName(game)).toBe(nameOf(anna));
  },
);

test('an older save, which does not say itself whose it is, goes to nobody else when the file beside it is lost', async () => {
  const game = await start();
  await game.foundCompany(randomUUID());
  game.readSave((db) => db.exec("DELETE FROM game_progress WHERE key = '@owner'"));
  await game.close();
  rmSync(path.join(game.machine.folders.userData, 'account_owner.json'));
  const next = await start(game.machine);
  await next.signOut();
  await next.enter(randomUUID());
  expect(companyName(next)).toBeNull();
});

test('a backup that does not arrive leaves the old save and its owner as they were', async () => {
  const [anna, ben] = [randomUUID(), randomUUID()];
  const elsewhere = await playElsewhere(ben);
  expect(await elsewhere.cloudSaveAPI.triggerUpload()).toMatchObject({ success: true });
  const game = await start();
  await game.enter(anna);
  await found(game, anna);
  await game.signOut();

  await game.signIn(ben);
  switches.drop({ path: '/save/download', google_sub: ben });
  await expect(game.authAPI.reconcileAccount(ben, {})).rejects.toThrow('CLOUD_SAVE_RESTORE_FAILED');
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'SYNC_ERROR', errorCode: 'ACCOUNT_ID_UNCONFIRMED' });
  expect(companyName(game)).toBe(nameOf(anna));
  await game.signOut();
  expect(await game.enter(anna)).toMatchObject({ switched: false, restored: false, phase: 'READY' });
  expect(companyName(game)).toBe(nameOf(anna));
});

test('a backup whose answer was lost does not take the place of what was played since', async () => {
  const anna = randomUUID();
  const game = await start();
  await game.foundCompany(anna);
  expect(await game.cloudSaveAPI.triggerUpload()).toMatchObject({ success: true });
  switches.drop({ path: '/save/upload', google_sub: anna });
  expect(await game.cloudSaveAPI.triggerUpload()).toEqual({ success: false });
  await game.gameStateAPI.saveUser({ simbrief_id: 'later' });
  // The last one, at the end of the program.
  switches.refuse({ path: '/save/upload', google_sub: anna, status: 500, code: 'INTERNAL' });
  await game.close();

  const next = await start(game.machine);
  expect(await next.enter(anna)).toMatchObject({ phase: 'READY' });
  expect(next.gameStateAPI.loadSync()?.user?.simbrief_id).toBe('later');
});

test('nothing takes the place of a save that cannot be read for a moment, or while nobody knows of a newer backup', async () => {
  const anna = randomUUID();
  const game = await start();
  await game.foundCompany(anna);
  expect(await game.cloudSaveAPI.triggerUpload()).toMatchObject({ success: true });
  await game.gameStateAPI.saveUser({ simbrief_id: 'later' });
  await game.signOut();
  await game.signIn(anna);
  switches.drop({ path: '/save/status', google_sub: anna });
  await expect(game.authAPI.reconcileAccount(anna, {})).rejects.toThrow('CLOUD_SAVE_STATUS_UNAVAILABLE');
  game.readSave((db) => db.exec('ALTER TABLE user_status RENAME TO hidden'));
  await expect(game.authAPI.reconcileAccount(anna, {})).rejects.toThrow('SAVE_UNREADABLE');
  game.readSave((db) => db.exec('ALTER TABLE hidden RENAME TO user_status'));
  expect(await game.enter(anna)).toMatchObject({ phase: 'READY' });
  expect(game.gameStateAPI.loadSync()?.user?.simbrief_id).toBe('later');
});

test('who gives up his company founds another one, even when the first answer is lost', async () => {
  const anna = randomUUID();
  const game = await start();
  await game.enter(anna);
  await found(game, anna);
  expect(await game.cloudSaveAPI.triggerUpload()).toMatchObject({ success: true });
  switches.drop({ path: '/v1/account/reset-game', google_sub: anna });
  expect(await game.v1API.accountResetGame()).toMatchObject({ code: 'NETWORK_ERROR', retryable: true });
  expect(companyName(game)).toBe(nameOf(anna));

  for (const reset_count of [1, 2]) {
    expect(await game.v1API.accountResetGame()).toMatchObject({ ok: true, data: { reset_count } });
    expect(await game.saveAPI.resetLocal()).toEqual({ ok: true });
    expect(companyName(game)).toBeNull();
    // He may stop here, and come back another day: the old company stays gone.
    expect(await game.v1API.checkExistingServerSave()).toEqual({ found: false });
    expect(await game.authAPI.reconcileAccount(anna, {})).toMatchObject({ restored: false });
    await found(game, anna);
    const { saved, onServer } = await game.compare(anna);
    expect(saved).toEqual(onServer);
    // The backup of the old company doesn't come back in its place, and is replaced by the next one.
    expect(await game.authAPI.reconcileAccount(anna, {})).toMatchObject({ restored: false });
    expect(await game.cloudSaveAPI.triggerUpload()).toMatchObject({ success: true });
  }
});

test('who has a company on another computer only may give it up too', async () => {
  const anna = randomUUID();
  await playElsewhere(anna);
  const game = await start();
  await game.signIn(anna);
  await game.authAPI.reconcileAccount(anna, {});
  expect(await game.v1API.accountResetGame()).toMatchObject({ ok: true });
  expect(await game.saveAPI.resetLocal()).toEqual({ ok: true });
  await found(game, anna);
});

test('an aircraft on its way to the company arrives when the server says, wherever the player looks', async () => {
  const anna = randomUUID();
  const elsewhere = await playElsewhere(anna);
  sandbox.change(anna, ({ book, game }) => {
    book(1_000_000, 'GRANT');
    game.company.pilot_rating_index = 4;
  });
  const options = { pickupIcao: 'KLAX', registration: 'HL1001' };
  expect(await elsewhere.v1API.aircraftPurchase('SP001', options)).toMatchObject({ ok: true });
  // Halfway.
  switches.clock({ advance_sec: 3600 });
  const game = await start();
  await game.enter(anna);
  const { aircraft } = await game.v1API.getMovementProjectionAsync();
  const bought = aircraft.find(({ registration }) => registration === 'HL1001');
  expect(bought?.transit_to_icao).toBe('RKSI');
  expect(bought?.transit_eta).toBe(bought?.transit_server_arrives_at);
});

test('what the server has taken from one player stands in no ledger of another, whose save is still here', async () => {
  const [anna, ben] = [randomUUID(), randomUUID()];
  await playElsewhere(ben);
  sandbox.change(ben, ({ game, time }) => {
    const renewal = { aircraft_instance_id: randomUUID(), created_at: time, delta: -9000, balance_after: 1000 };
    game.leaseRenewals = [{ txn_id: randomUUID(), ...renewal }];
  });
  const game = await start();
  await game.enter(anna);
  await found(game, anna);
  await game.signOut();
  await game.signIn(ben);
  expect(await game.v1API.checkExistingServerSave()).toMatchObject({ found: true });
  const readFees = async () => (await game.flightLogAPI.getTransactions(100)).filter(({ amount }) => amount === -9000);
  expect(await readFees()).toEqual([]);
  await game.authAPI.reconcileAccount(ben, {});
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  expect(await readFees()).toHaveLength(1);
});
