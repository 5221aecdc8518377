import { expect, onTestFinished, test, vi } from 'vitest';
import { createTestCompany } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { startTestProgram } from './testProgram.ts';
import { copySimulatedComputer } from './testProgramKill.ts';
import { simulateDiskFailures } from './testSimulatedDiskFailures.ts';

const world = { ...(await startTestGameServer()), haste: 30 };

test('after a power cut, the ledger still contains every loan that the server had confirmed before', async () => {
  const disk = simulateDiskFailures();
  const { googleSub } = await createTestCompany(world);
  const game = await startTestProgram(world);
  onTestFinished(game.end);
  expect(await game.enter(googleSub)).toMatchObject({ phase: 'READY' });
  // SQLite empties its `-wal` file like this from time to time.
  game.readSave((db) => db.pragma('wal_checkpoint(TRUNCATE)'));
  for (const amount of [5000, 6000]) expect(await game.v1API.loanBorrow(amount)).toMatchObject({ ok: true });
  const readLoans = async ({ flightLogAPI }: typeof game) =>
    (await flightLogAPI.getTransactions(100)).map(({ amount }) => amount).filter((amount) => amount > 0);
  expect(await readLoans(game)).toEqual([6000, 5000]);

  const machine = copySimulatedComputer(game.machine);
  disk.forgetUnflushed(game.machine.folders.userData, machine.folders.userData);
  const next = await startTestProgram(world, machine);
  onTestFinished(next.end);
  await vi.waitFor(() => next.authAPI.reconcileAccount(googleSub, {}));
  await vi.waitFor(async () => expect(await next.v1API.authoritySync()).toMatchObject({ phase: 'READY' }));
  expect(await readLoans(next)).toEqual([6000, 5000]);
});
