import { randomUUID } from 'node:crypto';
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterEach, expect, test } from 'vitest';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { packagePathOf, SAVE_NAMES } from '../save/saveFiles.ts';
import { startTestProgram, type TestProgram } from './testProgram.ts';
import { simulateDiskFailures } from './testSimulatedDiskFailures.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
const running: TestProgram[] = [];
const start = async (machine?: TestProgram['machine']): Promise<TestProgram> => {
  const game = await startTestProgram(gameServer, machine);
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

test('a page that is reloaded while the company is being founded gets the same company', async () => {
  const game = await start();
  await game.enter(randomUUID());
  expect(game.gameStateAPI.newGame({ hubIcao: 'RKSI' })).toEqual({ ok: true });
  const answers = await Promise.all([game.v1API.accountNewGame(), game.v1API.accountNewGame()]);
  expect(answers).toEqual([expect.objectContaining({ ok: true }), answers[0]]);
});

test('when accounts share a computer, each gets its own company back after another account has played', async () => {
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
  // Reconciling the same account once more changes nothing.
  expect(await game.authAPI.reconcileAccount(anna, {})).toMatchObject({ switched: false, restored: false });
});

test('a company that the server has imported from a save keeps its staff after another account has played', async () => {
  const [anna, ben] = [randomUUID(), randomUUID()];
  const game = await start();
  await game.enter(anna);
  expect(game.gameStateAPI.newGame({ hubIcao: 'RKSI' })).toEqual({ ok: true });
  // In a new save, the employee HRM005 has the id 1. Here a pilot gets the id 1, so that the test fails if the two are mixed up.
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
  "when the file %s is replaced by another player's older file, each player still gets their own company and ledger",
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

/** Founds the account's company on another computer, so that there is no save of it here. */
const playElsewhere = async (account: string): Promise<TestProgram> => {
  const elsewhere = await start();
  await elsewhere.enter(account);
  await found(elsewhere, account);
  return elsewhere;
};

test.each(['with a backup', 'without a backup'])(
  "if a second player's company can't be loaded, the first player still gets their own company back (second company %s)",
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

test("if `account_owner.json` is lost and the save names no owner either, a new account doesn't get the save", async () => {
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

test("if another player's backup can't be downloaded, the present save keeps its content and its owner", async () => {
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

test('a player who signs in while the disk is full learns why that fails, and every company on the computer is kept', async () => {
  const disk = simulateDiskFailures();
  const accounts = [randomUUID(), randomUUID()];
  const game = await start();
  for (const account of accounts) {
    await game.signOut();
    await game.enter(account);
    await found(game, account);
  }
  for (const account of accounts) {
    await game.signOut();
    await game.signIn(account);
    // The save that was kept for this account needs more room than the first step of its return.
    for (const place of ['', 'save/.game_state.db.restore']) {
      disk.setFull(path.join(game.machine.folders.userData, place));
      await expect(game.authAPI.reconcileAccount(account, {})).rejects.toThrow('ENOSPC');
    }
    disk.setFull(null);
    expect(await game.authAPI.reconcileAccount(account, {})).toMatchObject({ switched: true });
    expect(companyName(game)).toBe(nameOf(account));
  }
});

test("if the upload of a backup got no answer, the backup doesn't replace newer progress in the save", async () => {
  const anna = randomUUID();
  const game = await start();
  await game.foundCompany(anna);
  expect(await game.cloudSaveAPI.triggerUpload()).toMatchObject({ success: true });
  switches.drop({ path: '/save/upload', google_sub: anna });
  expect(await game.cloudSaveAPI.triggerUpload()).toEqual({ success: false });
  await game.gameStateAPI.saveUser({ simbrief_id: 'later' });
  // Makes the server refuse the backup that the program uploads when it closes.
  switches.refuse({ path: '/save/upload', google_sub: anna, status: 500, code: 'INTERNAL' });
  await game.close();

  const next = await start(game.machine);
  expect(await next.enter(anna)).toMatchObject({ phase: 'READY' });
  expect(next.gameStateAPI.loadSync()?.user?.simbrief_id).toBe('later');
});

test("no backup replaces the save while the save can't be read, or while the backup's age is unknown", async () => {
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

test("a player can give up a company and found another one, even if the server's first answer gets lost", async () => {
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
    // If the player signs in again before founding a new company, the old company doesn't come back.
    expect(await game.v1API.checkExistingServerSave()).toEqual({ found: false });
    expect(await game.authAPI.reconcileAccount(anna, {})).toMatchObject({ restored: false });
    await found(game, anna);
    const { saved, onServer } = await game.compare(anna);
    expect(saved).toEqual(onServer);
    // The old company's backup doesn't replace the new company, and the next upload replaces that backup.
    expect(await game.authAPI.reconcileAccount(anna, {})).toMatchObject({ restored: false });
    expect(await game.cloudSaveAPI.triggerUpload()).toMatchObject({ success: true });
  }
});

test('a player can give up a company that exists only on another computer', async () => {
  const anna = randomUUID();
  await playElsewhere(anna);
  const game = await start();
  await game.signIn(anna);
  await game.authAPI.reconcileAccount(anna, {});
  expect(await game.v1API.accountResetGame()).toMatchObject({ ok: true });
  expect(await game.saveAPI.resetLocal()).toEqual({ ok: true });
  await found(game, anna);
});

test("the arrival time that the server has set for a bought aircraft is the same on each of the player's computers", async () => {
  const anna = randomUUID();
  const elsewhere = await playElsewhere(anna);
  gameServer.change(anna, ({ book, game }) => {
    book(1_000_000, 'GRANT');
    game.company.pilot_rating_index = 4;
  });
  const options = { pickupIcao: 'KLAX', registration: 'HL1001' };
  expect(await elsewhere.v1API.aircraftPurchase('SP001', options)).toMatchObject({ ok: true });
  // The aircraft is still on its way after this hour.
  switches.clock({ advance_sec: 3600 });
  const game = await start();
  await game.enter(anna);
  const { aircraft } = await game.v1API.getMovementProjectionAsync();
  const bought = aircraft.find(({ registration }) => registration === 'HL1001');
  expect(bought?.transit_to_icao).toBe('RKSI');
  expect(bought?.transit_eta).toBe(bought?.transit_server_arrives_at);
});

test("a fee that the server has charged one player doesn't appear in another player's ledger on the same computer", async () => {
  const [anna, ben] = [randomUUID(), randomUUID()];
  await playElsewhere(ben);
  gameServer.change(ben, ({ game, time }) => {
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
