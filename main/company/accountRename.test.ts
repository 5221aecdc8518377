import { describe, expect, test } from 'vitest';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { V1_MUTATIONS } from '../serverLink/serverCalls.ts';
import { openTestCompany } from '../sync/testSaveWithServer.ts';
import { createAccountRename } from './accountRename.ts';

const gameServer = await startTestGameServer();
const createCompany = async () => {
  const company = await openTestCompany(gameServer);
  return { ...company, changeName: createAccountRename(company) };
};

describe("the player can change their own name and the company's name", () => {
  const rename = (target: string, name: string) => ({ target, name }) as { target: 'nickname'; name: string };

  test.each([
    ['25 emoji are accepted', rename('nickname', '🛩'.repeat(25)), null],
    ['26 emoji are refused', rename('nickname', '🛩'.repeat(26)), 'INVALID_REQUEST'],
    ['one letter is refused', rename('nickname', 'A'), 'INVALID_REQUEST'],
    ['one letter is accepted for a company', rename('company_name', 'A'), null],
    ['blanks are refused', rename('company_name', '  '), 'INVALID_REQUEST'],
    ['a name for the hub is refused', rename('hub', 'Home'), 'INVALID_REQUEST'],
  ])('new names are checked: %s', async (_, wish, code) => {
    const { changeName, read } = await createCompany();
    const result = await changeName(wish);
    expect(result.ok ? null : result.code).toBe(code);
    if (code) return;
    expect(Object.values((read('SELECT player_name, company_name FROM user_status') as [object])[0])).toContain(wish.name);
  });

  test("a new name is refused while the server hasn't answered an earlier name change", async () => {
    const { changeName } = await createCompany();
    const first = () => changeName(rename('nickname', 'Ada'));
    await gameServer.loseAnswers(V1_MUTATIONS.accountRename, async () => {
      expect(await first()).toMatchObject({ code: 'NETWORK_ERROR' });
      expect(await changeName(rename('nickname', 'Ben'))).toMatchObject({ code: 'NAME_CHANGE_PENDING' });
    });
    expect(await first()).toMatchObject({ ok: true, replayed: true });
  });
});
