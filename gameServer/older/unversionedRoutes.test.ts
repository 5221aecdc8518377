import { expect, test } from 'vitest';
import { startTestGameServer } from '../testGameServer.ts';
import { createTestPlayer } from '../testPlayer.ts';

const gameServer = await startTestGameServer();
const sender = (googleSub: string) => ({ googleSub, authorization: `Bearer ${gameServer.signIn(googleSub)}` });
const [ann, ben] = [sender('ann'), sender('ben')];

const ask = async <Reply>(path: string, headers: Record<string, string> = {}, body?: object): Promise<Reply> => {
  const response = await fetch(gameServer.address + path, {
    ...(body && { method: 'POST', body: JSON.stringify(body) }),
    headers: { ...headers, 'content-type': 'application/json' },
  });
  return (await response.json()) as Reply;
};

test("the sign-in sends the browser back to the client's port, without a token and without creating an account", async () => {
  const state = Buffer.from(JSON.stringify({ port: 5555, nonce: '0a' })).toString('base64url');
  const page = await (await fetch(`${gameServer.address}/auth/google/authorize?state=${state}`)).text();
  const link = /href="([^"]+)"/.exec(page)?.[1]?.replaceAll('&#38;', '&') ?? '';
  const { headers } = await fetch(gameServer.address + link, { redirect: 'manual' });
  const callback = new URL(headers.get('location') ?? '');
  expect(callback.origin + callback.pathname).toBe('http://127.0.0.1:5555/callback');
  expect(Object.fromEntries(callback.searchParams)).toMatchObject({ state, google_sub: 'pilot-one', has_nickname: 'false' });
  const authorization = `Bearer ${callback.searchParams.get('save_token')}`;
  expect(await ask('/v1/state/ping', { authorization })).toMatchObject({ error: { code: 'UNAUTHORIZED' } });
  expect(() => gameServer.switches.grant({ google_sub: 'pilot-one' })).toThrow('USER_NOT_FOUND');
});

test.each(['0', '65536', '1.5', '"80"', '"evil.example:80"', 'null'])(
  'a sign-in that would return to an invalid port is refused (port: %s)',
  async (port) => {
    const state = Buffer.from(`{"port":${port}}`).toString('base64url');
    const { status } = await fetch(`${gameServer.address}/auth/google/callback?code=x&state=${state}`, { redirect: 'manual' });
    expect(status).toBe(400);
  },
);

test("two players can't have names that differ only in capital letters", async () => {
  expect(await ask('/set-nickname', ann, { nickname: 'Ann' })).toEqual({ success: true });
  expect(await ask('/set-nickname', ben, { nickname: 'ann' })).toEqual({ success: false, reason: 'duplicate' });
  const first = await ask<{ company_tag: string }>('/set-company-name', ann, { company_name: 'Blue' });
  expect(first.company_tag).toMatch(/^\w{4}$/);
  expect(await ask('/set-company-name', ann, { company_name: 'Red' })).toEqual(first);
});

type Rank = { readonly rank: number; readonly value: number };
type Ranking = { readonly rankings: readonly Rank[]; readonly my_rank?: Rank };

test("invisible characters that would reverse the ranking's text are removed from players' names", async () => {
  expect(await ask('/set-nickname', ann, { nickname: 'Ann\u202Enimda' })).toEqual({ success: true });
  await ask('/leaderboard/submit', ann, { global_records: [{ category: 'total_assets', value: 1 }] });
  const { rankings } = await ask<Ranking>('/leaderboard?category=total_assets');
  expect(rankings).toMatchObject([{ nickname: 'Annnimda' }]);
  expect(await ask('/set-nickname', ann, { nickname: '\u202E\n' })).toMatchObject({ success: false });
});

test('the ranking lists the highest values first, and players with equal values share a rank', async () => {
  const submit = (player: typeof ann, value: number) =>
    ask('/leaderboard/submit', player, { global_records: [{ category: 'total_distance', value }] });
  for (const [player, value] of [
    [ann, 10],
    [ben, 30],
    [sender('cid'), 10],
  ] as const)
    await submit(player, value);
  const { rankings, my_rank } = await ask<Ranking>('/leaderboard?scope=global&category=total_distance&google_sub=cid');
  expect(rankings.map(({ rank, value }) => [rank, value])).toEqual([
    [1, 30],
    [2, 10],
    [2, 10],
  ]);
  expect(my_rank).toEqual({ rank: 2, value: 10 });
});

test('a company that the player has given up is no longer ranked', async () => {
  const dan = createTestPlayer(gameServer, 'dan');
  await ask('/leaderboard/submit', sender('dan'), { global_records: [{ category: 'total_flight_time', value: 1 }] });
  await dan.call('POST /v1/account/reset-game', {});
  expect((await ask<Ranking>('/leaderboard?category=total_flight_time')).rankings).toEqual([]);
});

test('a cloud save is downloaded exactly as it was uploaded', async () => {
  expect(await ask('/save/status', ann)).toEqual({ exists: false, revision: 0, updated_at: null });
  const packages = Buffer.alloc(8 + 32 + 40, 7);
  packages.writeUInt32BE(32, 0);
  packages.writeUInt32BE(40, 4);
  const upload = async (body: Buffer) => {
    const answer = await fetch(`${gameServer.address}/save/upload`, {
      method: 'POST',
      headers: { ...ann, 'content-type': 'application/vnd.wingloom.save-v1', 'x-wl-save-account': 'ann', 'x-wl-save-slot': '1' },
      body: new Uint8Array(body),
    });
    return { status: answer.status, ...((await answer.json()) as { readonly revision: number }) };
  };
  const first = await upload(packages);
  expect((await upload(packages.subarray(1))).status).toBe(400);
  const { revision } = await upload(packages);
  expect(revision).toBeGreaterThan(first.revision);
  const download = await fetch(`${gameServer.address}/save/download?google_sub=ann&slot=1`, { headers: ann });
  expect(download.headers.get('x-wl-save-revision')).toBe(String(revision));
  expect(Buffer.from(await download.arrayBuffer())).toEqual(packages);
});
