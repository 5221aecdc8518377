import { randomUUID } from 'node:crypto';
import { rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import Sqlite from 'better-sqlite3';
import { expect, onTestFinished, test, vi } from 'vitest';
import { addCaptainToAircraft, createTestCompany } from '../../gameServer/testCompany.ts';
import { exampleCrewFlight } from '../../gameServer/testFlightRequests.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { startSharedProgram, startTestProgram, type TestProgram } from './testProgram.ts';
import { copySimulatedComputer } from './testProgramKill.ts';
import { simulateDiskFailures } from './testSimulatedDiskFailures.ts';

const gameServer = await startTestGameServer();
const world = { ...gameServer, haste: 30 };
const game = await startSharedProgram(world);

test("after the server's answer couldn't be written into the save, the player can go on as soon as writing works again", async () => {
  const { googleSub } = await createTestCompany(gameServer, (turn) => void addCaptainToAircraft(turn));
  expect(await game.enter(googleSub)).toMatchObject({ phase: 'READY' });
  const { id, ai_status: expectedState } = await game.readAircraft();
  game.v1API.applyLocalAircraftIntent({ id, event: 'RETURN_TO_IDLE', expectedState, expectedCountdown: null });

  game.readSave((db) => db.exec("CREATE TRIGGER full BEFORE INSERT ON ai_missions BEGIN SELECT RAISE(ABORT, 'DISK_FULL'); END"));
  expect(await game.v1API.aiStart(id, exampleCrewFlight)).toMatchObject({ code: 'LOCAL_PROJECTION_FAILED' });
  expect(await game.v1API.checkRidePay(1)).toMatchObject({ code: 'LOCAL_PROJECTION_PENDING' });
  game.readSave((db) => db.exec('DROP TRIGGER full'));
  await vi.waitFor(async () => expect(await game.v1API.loanBorrow(5000)).toMatchObject({ ok: true }));
});

test('when the save has lost all aircraft and staff, a crew in the air can still land, and is paid', async () => {
  const { googleSub } = await createTestCompany(gameServer, (turn) => void addCaptainToAircraft(turn));
  expect(await game.enter(googleSub)).toMatchObject({ phase: 'READY' });
  const { id, ai_status: expectedState } = await game.readAircraft();
  game.v1API.applyLocalAircraftIntent({ id, event: 'RETURN_TO_IDLE', expectedState, expectedCountdown: null });
  expect(await game.v1API.aiStart(id, exampleCrewFlight)).toMatchObject({ ok: true });

  game.readSave((db) => db.exec('DELETE FROM owned_aircraft; DELETE FROM hired_employees'));
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved).toEqual(onServer);
  const [mission] = (await game.v1API.getMovementProjectionAsync()).aiMissions;
  gameServer.switches.clock({ advance_sec: mission?.total_sec ?? 0 });
  expect(await game.v1API.aiCollect(mission?.server_session_id ?? '', mission?.total_sec ?? 0)).toMatchObject({ ok: true });
  expect(await game.v1API.loanBorrow(5000)).toMatchObject({ ok: true });
});

const takeLoans = async (game: TestProgram, googleSub: string, amounts: readonly number[]) => {
  expect(await game.enter(googleSub)).toMatchObject({ phase: 'READY' });
  for (const amount of amounts) expect(await game.v1API.loanBorrow(amount)).toMatchObject({ ok: true });
};
const backUpAndCrash = async (game: TestProgram) => {
  expect(await game.cloudSaveAPI.triggerUpload()).toMatchObject({ success: true });
};

test.each<[string, (game: TestProgram) => Promise<void>, string, (log: string) => void, sessions?: number]>([
  ['is emptied', (game) => game.close(), 'flight_log.wldb', (log) => writeFileSync(log, '')],
  ['is deleted', (game) => game.close(), 'flight_log.wldb', (log) => rmSync(log)],
  ['is missing after a crash in the first session', backUpAndCrash, 'flight_log.db', (log) => rmSync(log)],
  ['is missing after a crash, but that of an earlier session is there', backUpAndCrash, 'flight_log.db', (log) => rmSync(log), 2],
])(
  'a lost flight log is restored from the backup on the game server (a flight log that %s)',
  async (_, end, file, lose, sessions = 1) => {
    const disk = simulateDiskFailures();
    const { googleSub, change } = await createTestCompany(gameServer);
    const amounts = [5000, 6000];
    let first = await startTestProgram(world);
    onTestFinished(() => first.end());
    if (sessions === 2) {
      await takeLoans(first, googleSub, amounts.splice(0, 1));
      await first.close();
      first = await startTestProgram(world, first.machine);
    }
    await takeLoans(first, googleSub, amounts);
    await end(first);

    const machine = copySimulatedComputer(first.machine);
    lose(path.join(machine.folders.userData, 'save', file));
    const next = await startTestProgram(world, machine);
    onTestFinished(next.end);
    const readLedger = async () => (await next.flightLogAPI.getTransactions(100)).map(({ amount }) => amount);
    expect(await readLedger()).not.toContain(6000);
    change(({ game, time }) => {
      const renewal = { aircraft_instance_id: randomUUID(), created_at: time, delta: -9000, balance_after: 1000 };
      game.leaseRenewals = [{ txn_id: randomUUID(), ...renewal }];
    });
    // This ping's answer reports the fee for a renewed lease before the lost ledger entries are restored. In the end, the ledger
    // must contain the fee and the restored entries.
    expect(await next.v1API.ping()).toMatchObject({ ok: true });
    await vi.waitFor(() => next.authAPI.reconcileAccount(googleSub, {}));
    // Neither a full disk nor a failed download of the backup may prevent the restoration of the ledger for good.
    disk.setFull(machine.folders.userData);
    expect(await next.v1API.authoritySync()).not.toMatchObject({ phase: 'READY' });
    disk.setFull(null);
    gameServer.switches.drop({ path: '/save/download', google_sub: googleSub });
    await vi.waitFor(async () => expect(await next.v1API.authoritySync()).toMatchObject({ phase: 'READY' }));
    expect((await readLedger()).filter((amount) => [-9000, 5000, 6000].includes(amount))).toEqual([-9000, 6000, 5000]);
  },
);

test.each<[string, boolean, (userData: string) => void]>([
  [
    'the file with the owner of the save is damaged',
    false,
    (userData) => writeFileSync(path.join(userData, 'account_owner.json'), '{"account_id":'),
  ],
  ['a crash has lost only the company', true, (userData) => rmSync(path.join(userData, 'save', 'game_state.db'))],
])(
  'after a crash, progress since the last backup is kept even if one file is lost or damaged (case: %s)',
  async (_, restored, damage) => {
    const { googleSub } = await createTestCompany(gameServer);
    const first = await startTestProgram(world);
    onTestFinished(first.end);
    await takeLoans(first, googleSub, [5000]);
    await backUpAndCrash(first);
    const since = { type: 'TEST', amount: 1, description: 'since', source_key: randomUUID() };
    expect(await first.flightLogAPI.addTransaction(since)).toBe(true);

    const machine = copySimulatedComputer(first.machine);
    damage(machine.folders.userData);
    const next = await startTestProgram(world, machine);
    onTestFinished(next.end);
    expect(await next.enter(googleSub)).toMatchObject({ restored, phase: 'READY' });
    const ledger = await next.flightLogAPI.getTransactions(100);
    expect(ledger.map(({ amount }) => amount).filter((amount) => [1, 5000].includes(amount))).toEqual([1, 5000]);
  },
);

test('if damage makes the save look newer than a backup from another computer, no entry of that backup is lost', async () => {
  const { googleSub } = await createTestCompany(gameServer);
  const [first, other] = [await startTestProgram(world), await startTestProgram(world)];
  for (const { end } of [first, other]) onTestFinished(end);
  await takeLoans(first, googleSub, [5000]);
  await backUpAndCrash(first);
  const machine = copySimulatedComputer(first.machine);
  await takeLoans(other, googleSub, [6000]);
  await backUpAndCrash(other);

  const db = new Sqlite(path.join(machine.folders.userData, 'save', 'game_state.db'));
  db.exec('UPDATE user_status SET cloud_synced_revision = 2 * cloud_synced_revision');
  db.close();
  const next = await startTestProgram(world, machine);
  onTestFinished(next.end);
  expect(await next.enter(googleSub)).toMatchObject({ restored: false, phase: 'READY' });
  expect((await next.flightLogAPI.getTransactions(100)).map(({ amount }) => amount)).toEqual(
    expect.arrayContaining([5000, 6000]),
  );
});

test('a lost ledger is restored to its owner, even if another player signs in first', async () => {
  const [anna, ben] = [await createTestCompany(gameServer), await createTestCompany(gameServer)];
  const first = await startTestProgram(world);
  onTestFinished(first.end);
  expect(await first.enter(anna.googleSub)).toMatchObject({ phase: 'READY' });
  expect(await first.v1API.loanBorrow(5000)).toMatchObject({ ok: true });
  await first.close();

  const machine = copySimulatedComputer(first.machine);
  rmSync(path.join(machine.folders.userData, 'save', 'flight_log.wldb'));
  const next = await startTestProgram(world, machine);
  onTestFinished(next.end);
  for (const { googleSub } of [ben, anna]) {
    await next.signOut();
    expect(await next.enter(googleSub)).toMatchObject({ phase: 'READY' });
  }
  expect((await next.flightLogAPI.getTransactions(100)).map(({ amount }) => amount)).toContain(5000);
});
