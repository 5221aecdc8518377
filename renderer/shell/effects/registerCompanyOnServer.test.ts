import { randomUUID } from 'node:crypto';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestGameServer } from '../../../gameServer/testGameServer.ts';
import { startTestProgram, type TestProgram } from '../../../main/sync/testProgram.ts';
import { stubVisiblePage } from '../../testSimulatedPageVisibility.ts';

const gameServer = await startTestGameServer();

const start = async (): Promise<TestProgram> => {
  const game = await startTestProgram(gameServer);
  onTestFinished(game.end);
  return game;
};

/**
 * Founds a company in the save, but not on the server. Such companies come from before there were accounts, or were founded just
 * before the program ended.
 */
const foundAlone = (game: TestProgram): void => {
  expect(game.gameStateAPI.newGame({ hubIcao: 'RKSI' })).toEqual({ ok: true });
  game.readSave((db) =>
    db.exec(`UPDATE user_status SET company_name = 'Old Air', balance = 5000000;
      INSERT INTO hired_employees (employee_id, name, name_kr, role, grade, current_rating, status, assigned_aircraft_id, pilot_slot)
      SELECT 'PLT001', 'Old', '', 'PILOT', 'R', 'Single', 'ASSIGNED', id, 'CAPTAIN' FROM owned_aircraft`),
  );
};

const openPage = async (game: TestProgram) => {
  vi.resetModules();
  stubVisiblePage(game);
  const { keepCompanySynced } = await import('../../company/useCompanySync.ts');
  const { registerCompanyOnServer } = await import('./registerCompanyOnServer.ts');
  onTestFinished(keepCompanySynced());
  return registerCompanyOnServer;
};

test.each([
  [
    'from before there were accounts',
    async (game: TestProgram, account: string) => {
      foundAlone(game);
      return game.enter(account);
    },
  ],
  [
    'founded just before the program ended',
    async (game: TestProgram, account: string) => {
      await game.enter(account);
      foundAlone(game);
      return game.v1API.authoritySync();
    },
  ],
])('a company that exists only in the save keeps its money when the server imports the company (%s)', async (_which, begin) => {
  const [game, account] = [await start(), randomUUID()];
  expect(await begin(game, account)).toMatchObject({ errorCode: 'AUTHORITATIVE_STATE_MISSING' });
  const registerCompanyOnServer = await openPage(game);
  await registerCompanyOnServer();
  expect(await game.v1API.authorityStatus()).toMatchObject({ phase: 'READY' });
  expect(await game.v1API.loanBorrow(1000)).toMatchObject({ ok: true, data: { economy: { balance: 5_001_000 } } });
  const { saved, onServer } = await game.compare(account);
  expect(saved).toEqual(onServer);
  // The crew still has its seats.
  expect(saved.staff).toContainEqual(expect.objectContaining({ type: 'PLT001', pilot_slot: 'CAPTAIN' }));
});

test("a company that exists only in the save neither replaces an account's company nor passes to another account", async () => {
  const [elsewhere, game] = [await start(), await start()];
  const [anna, ben] = [randomUUID(), randomUUID()];
  await elsewhere.foundCompany(anna);
  foundAlone(game);
  expect(await game.enter(anna)).toMatchObject({ restored: true, phase: 'READY' });

  await game.saveAPI.resetLocal();
  foundAlone(game);
  await game.signOut();
  expect(await game.enter(ben)).toMatchObject({ restored: true, phase: 'OFFLINE' });
  expect(await game.saveAPI.getSummary()).toMatchObject({ isEmpty: true });
});
