import { beforeAll, expect, test, vi } from 'vitest';
import { createTestCompany } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { createTestSaveWithServer } from '../sync/testSaveWithServer.ts';
import { createRewardMailHandlers } from './rewardMails.ts';

const gameServer = await startTestGameServer();
beforeAll(() => gameServer.switches.mail({ special_amount: 5, subject: 'Thank you' }));

const createCompany = async () => {
  const { token } = await createTestCompany(gameServer);
  const testSave = createTestSaveWithServer({ address: gameServer.address, token });
  testSave.gameState.exec('INSERT OR IGNORE INTO user_status (id) VALUES (1)');
  const mails = () => testSave.read('SELECT subject, server_reward_mail_id, claimed_at FROM emails') as readonly MailRow[];
  const handlers = createRewardMailHandlers(testSave);
  return { ...testSave, mails, handlers, list: handlers['v1:reward-mail-list'] };
};
interface MailRow {
  readonly subject: string;
  readonly server_reward_mail_id: string;
  readonly claimed_at: string | null;
}

test('a reward mail from the server is stored once, and its reward is paid once', async () => {
  const { list, mails, handlers, read, pushToWindow } = await createCompany();
  expect(await list()).toMatchObject({ ok: true });
  expect(pushToWindow).toHaveBeenCalledWith('emails:added');
  await list();
  expect(mails()).toMatchObject([{ subject: 'Thank you', claimed_at: null }]);
  const miles = () => (read('SELECT special_currency AS miles FROM user_status') as [{ miles: number }])[0].miles;
  const claim = () => handlers['v1:reward-mail-claim'](mails()[0]?.server_reward_mail_id ?? '');
  expect(await claim()).toMatchObject({ ok: true });
  // The company began with 10 miles.
  expect([miles(), mails()[0]?.claimed_at]).toEqual([15, expect.any(String)]);
  await claim();
  expect(miles()).toBe(15);
});

test.each(['', 7, 'a0000000-0000-1000-8000-000000000000'])('the invalid reward mail id %j is refused', async (id) => {
  const { handlers, requestJournal } = await createCompany();
  expect(await handlers['v1:reward-mail-claim'](id as string)).toMatchObject({ code: 'INVALID_REQUEST', status: 400 });
  expect(requestJournal.pending()).toEqual([]);
});

test("a mail list that is older than the save, or meant for another account, isn't stored", async () => {
  const { list, mails, raiseMovementCommitVersion, requestContext } = await createCompany();
  const whileAsked = async (change: () => void) => {
    const answer = list();
    change();
    return answer;
  };
  expect(await whileAsked(raiseMovementCommitVersion)).toMatchObject({ ok: true });
  expect(await whileAsked(requestContext.invalidate)).toMatchObject({ code: 'REQUEST_CONTEXT_CHANGED' });
  expect(mails()).toEqual([]);
});

test("a mail list that couldn't be stored can be requested again", async () => {
  const { list, mails, v1Caller } = await createCompany();
  const get = vi.spyOn(v1Caller, 'get').mockResolvedValueOnce({ ok: true, data: { mails: [{} as never] }, replayed: false });
  expect(await list()).toMatchObject({ code: 'LOCAL_PROJECTION_FAILED', retryable: true });
  get.mockRestore();
  await list();
  expect(mails()).toHaveLength(1);
});
