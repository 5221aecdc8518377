import { randomUUID } from 'node:crypto';
import { rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createTestCompany, seatCaptain } from '../../gameServer/testCompany.ts';
import { exampleCandidate } from '../../gameServer/testFlight.ts';
import { startTestSandbox } from '../../gameServer/testSandbox.ts';
import { copyMachine } from './testKill.ts';
import { startSharedProgram, startTestProgram } from './testProgram.ts';

const sandbox = await startTestSandbox();
const world = { ...sandbox, haste: 30 };
const game = await startSharedProgram(world);

test('an answer that could not be written holds up the player for a moment, though nobody asks for it again', async () => {
  const { googleSub } = await createTestCompany(sandbox, (turn) => void seatCaptain(turn));
  expect(await game.enter(googleSub)).toMatchObject({ phase: 'READY' });
  const { id, ai_status: expectedState } = await game.readAircraft();
  game.v1API.applyLocalAircraftIntent({ id, event: 'RETURN_TO_IDLE', expectedState, expectedCountdown: null });

  game.readSave((db) => db.exec("CREATE TRIGGER full BEFORE INSERT ON ai_missions BEGIN SELECT RAISE(ABORT, 'DISK_FULL'); END"));
  expect(await game.v1API.aiStart(id, exampleCandidate)).toMatchObject({ code: 'LOCAL_PROJECTION_FAILED' });
  expect(await game.v1API.checkRidePay(1)).toMatchObject({ code: 'LOCAL_PROJECTION_PENDING' });
  game.readSave((db) => db.exec('DROP TRIGGER full'));
  await vi.waitFor(async () => expect(await game.v1API.loanBorrow(5000)).toMatchObject({ ok: true }));
});

test('a crew whose aircraft has lost its row lands and is paid all the same, and the player can go on', async () => {
  const { googleSub } = await createTestCompany(sandbox, (turn) => void seatCaptain(turn));
  expect(await game.enter(googleSub)).toMatchObject({ phase: 'READY' });
  const { id, ai_status: expectedState } = await game.readAircraft();
  game.v1API.applyLocalAircraftIntent({ id, event: 'RETURN_TO_IDLE', expectedState, expectedCountdown: null });
  expect(await game.v1API.aiStart(id, exampleCandidate)).toMatchObject({ ok: true });

  game.readSave((db) => db.exec('DELETE FROM owned_aircraft; DELETE FROM hired_employees'));
  expect(await game.v1API.authoritySync()).toMatchObject({ phase: 'READY' });
  const { saved, onServer } = await game.compare(googleSub);
  expect(saved).toEqual(onServer);
  const [mission] = (await game.v1API.getMovementProjectionAsync()).aiMissions;
  sandbox.switches.clock({ advance_sec: mission?.total_sec ?? 0 });
  expect(await game.v1API.aiCollect(mission?.server_session_id ?? '', mission?.total_sec ?? 0)).toMatchObject({ ok: true });
  expect(await game.v1API.loanBorrow(5000)).toMatchObject({ ok: true });
});

test.each<[string, (log: string) => void]>([
  ['emptied', (log) => writeFileSync(log, '')],
  ['deleted', (log) => rmSync(log)],
])('when the log is %s, ledger and flight list come from the copy on the game server', async (_, lose) => {
  const { googleSub, change } = await createTestCompany(sandbox);
  const first = await startTestProgram(world);
  onTestFinished(first.end);
  expect(await first.enter(googleSub)).toMatchObject({ phase: 'READY' });
  const amounts = [5000, 6000];
  for (const amount of amounts) expect(await first.v1API.loanBorrow(amount)).toMatchObject({ ok: true });
  await first.close();

  const machine = copyMachine(first.machine);
  lose(path.join(machine.folders.userData, 'save', 'flight_log.wldb'));
  const next = await startTestProgram(world, machine);
  onTestFinished(next.end);
  expect(await next.flightLogAPI.getTransactions(100)).toEqual([]);
  change(({ game, time }) => {
    const renewal = { aircraft_instance_id: randomUUID(), created_at: time, delta: -9000, balance_after: 1000 };
    game.leaseRenewals = [{ txn_id: randomUUID(), ...renewal }];
  });
  // The first answer tells of it, before anything is back.
  expect(await next.v1API.ping()).toMatchObject({ ok: true });
  await vi.waitFor(() => next.authAPI.reconcileAccount(googleSub, {}));
  await vi.waitFor(async () => expect(await next.v1API.authoritySync()).toMatchObject({ phase: 'READY' }));
  const ledger = (await next.flightLogAPI.getTransactions(100)).map(({ amount }) => amount);
  expect(ledger.filter((amount) => [-9000, ...amounts].includes(amount))).toEqual([-9000, 6000, 5000]);
});

test('whoever plays in between, the lost ledger comes back to its owner', async () => {
  const [anna, ben] = [await createTestCompany(sandbox), await createTestCompany(sandbox)];
  const first = await startTestProgram(world);
  onTestFinished(first.end);
  expect(await first.enter(anna.googleSub)).toMatchObject({ phase: 'READY' });
  expect(await first.v1API.loanBorrow(5000)).toMatchObject({ ok: true });
  await first.close();

  const machine = copyMachine(first.machine);
  rmSync(path.join(machine.folders.userData, 'save', 'flight_log.wldb'));
  const next = await startTestProgram(world, machine);
  onTestFinished(next.end);
  for (const { googleSub } of [ben, anna]) {
    await next.signOut();
    expect(await next.enter(googleSub)).toMatchObject({ phase: 'READY' });
  }
  expect((await next.flightLogAPI.getTransactions(100)).map(({ amount }) => amount)).toContain(5000);
});
