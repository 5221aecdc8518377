import { expect, test, vi } from 'vitest';
import { employ } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { openTestCompany } from '../sync/testSaveWithServer.ts';
import { createStaffTrainingHandlers } from './staffTraining.ts';
import { createStaffUploadHandlers } from './staffUpload.ts';

const gameServer = await startTestGameServer();

/** Opens a company with one pilot and three duplicate cards of this pilot. Recruiting the same pilot again brings such a card. */
const openOffice = async () => {
  let pilot = '';
  const company = await openTestCompany(gameServer, (turn) => {
    turn.game.company.training_manual = 50;
    pilot = employ(turn, 'PLT001', { dup_cards: 3, current_rating: 'Single' }).instance_id;
  });
  const hiredId = company.gameState
    .prepare<[string], number>('SELECT hired_id FROM hired_employees WHERE server_instance_id = ?')
    .pluck()
    .get(pilot);
  if (hiredId === undefined) throw new Error('NO_PILOT');
  return {
    ...company,
    pilot,
    hiredId,
    handlers: { ...createStaffTrainingHandlers(company), ...createStaffUploadHandlers(company) },
  };
};

test('the duplicate cards of an employee who was recruited more than once can be converted into training manuals, which can be spent on a promotion', async () => {
  const { handlers, pilot, compare } = await openOffice();
  expect(await handlers['v1:employee-convert-card'](pilot)).toMatchObject({ ok: true, data: { training_manual: 51 } });
  expect(await handlers['v1:employee-convert-card'](pilot, true)).toMatchObject({ ok: true, data: { training_manual: 53 } });

  const quote = await handlers['v1:employee-enhancement-quote'](pilot);
  if (!quote.ok) throw new Error(quote.code);
  const { money_cost, manual_cost, enhancement_tier: expected_tier } = quote.data;
  const dearer = { expected_money_cost: money_cost + 1, expected_tier };
  expect(await handlers['v1:employee-promote-manual'](pilot, dearer)).toMatchObject({ ok: false });
  const price = { expected_money_cost: money_cost, expected_tier };
  expect(await handlers['v1:employee-promote-manual'](pilot, price)).toMatchObject({
    ok: true,
    data: { training_manual: 53 - manual_cost, result: { money_cost } },
  });
  const { saved, onServer } = await compare();
  expect(saved).toEqual(onServer);
});

test("an employee can't be dismissed during a mission, or if they don't exist on the server", async () => {
  const { handlers, gameState, hiredId, pilot } = await openOffice();
  const fire = () => handlers['v1:employee-fire'](hiredId);
  gameState.exec(`INSERT INTO ai_missions (pilot_hired_id, copilot_hired_id, aircraft_own_id, aircraft_id, from_icao, to_icao,
    mission_type, distance_nm, reward, cruise_speed_kts, total_sec, started_at)
    VALUES (0, ${hiredId}, 1, 'SP002', 'RKSI', 'RKPC', 'CARGO', 200, 900, 110, 600, '2026-01-01')`);
  expect(await fire()).toMatchObject({ ok: false, status: 409, code: 'CREW_IN_FLIGHT' });
  gameState.exec("UPDATE ai_missions SET status = 'DONE'");
  expect(await fire()).toMatchObject({ ok: true, data: { instance_id: pilot } });
  expect(gameState.prepare('SELECT 1 FROM hired_employees WHERE hired_id = ?').get(hiredId)).toBeUndefined();
  expect(await fire()).toMatchObject({ ok: false, status: 409, code: 'EMPLOYEE_INSTANCE_NOT_LINKED' });
  expect(await handlers['v1:employee-bonus'](hiredId, 2)).toMatchObject({ ok: false, code: 'EMPLOYEE_NOT_MIGRATED' });
});

test('the server is asked for the price of a promotion only with a valid employee id', async () => {
  const { handlers } = await openOffice();
  for (const id of ['', 'x'.repeat(129), 7]) {
    expect(await handlers['v1:employee-enhancement-quote'](id)).toMatchObject({ ok: false, code: 'INVALID_REQUEST' });
  }
});

test("staff from an old save is copied to the game server once, and gets the server's ids", async () => {
  const { handlers, gameState, change, v1Caller } = await openOffice();
  const mutate = vi.spyOn(v1Caller, 'mutate');
  change(({ game }) => {
    game.missingImports = ['employees'];
  });
  gameState.exec(`INSERT INTO hired_employees (hired_id, employee_id, name, role, grade, current_rating, current_level, loyalty, dup_cards)
    VALUES (50, 'MEC001', 'Old', 'MECHANIC', 'SSR', 'Jet', 99, -4, 2), (51, 'MEC001', 'Twice', 'MECHANIC', 'SSR', '', 1, 80, 0)`);
  expect(await handlers['v1:employee-import']()).toMatchObject({ ok: true });
  expect(mutate.mock.calls).toMatchObject([['importEmployees', { employees: [{ local_id: 50 }] }, 'import-employees']]);
  const known = change(({ game }) => game.employees.filter(({ employee_type_id }) => employee_type_id === 'MEC001'));
  expect(known).toMatchObject([{ local_id: 50, current_level: 50, loyalty: 0, dup_cards: 2 }]);
  const links = gameState.prepare('SELECT server_instance_id FROM hired_employees WHERE hired_id >= 50').pluck().all();
  expect(links).toEqual([known[0]?.instance_id, null]);
});

test.each([
  [{ expected_money_cost: 900, expected_tier: 2 }, 'enhance:uuid:2:900'],
  [undefined, 'enhance:uuid'],
])('the same promotion at another price is another wish (price: %j)', async (price, wish) => {
  const { handlers, v1Caller } = await openOffice();
  const mutate = vi.spyOn(v1Caller, 'mutate');
  await handlers['v1:employee-enhance']('uuid', price);
  const body = { instance_id: 'uuid', action: 'PROMOTE_WITH_CARD', ...price };
  expect(mutate).toHaveBeenCalledExactlyOnceWith('enhanceEmployee', body, wish);
});
