import { writeFileSync } from 'node:fs';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createSimulatedComputer } from '../../../desktop/simulated/simulatedDesktop.ts';
import type { Language } from '../../../rules/records/columnTypes.ts';
import { createManualClock } from '../../testClock.ts';
import { createGoogleLogin } from './googleLogin.ts';

const identity = { google_sub: 'g7', email: 'g7@example.com', save_token: 't7', has_nickname: 'true' };

/** Starts a sign-in, and returns what the player's browser can do next. */
const startLogin = async (given: { openExternal?: () => Promise<void>; language?: Language } = {}) => {
  const machine = createSimulatedComputer();
  onTestFinished(machine.remove);
  const logoPath = `${machine.folders.resources}/name.png`;
  writeFileSync(logoPath, 'picture');
  const clock = createManualClock();
  const openExternal = vi.fn<(url: string) => Promise<void>>(given.openExternal ?? (async () => undefined));
  const login = createGoogleLogin({
    signInAddresses: { authorizationPage: 'http://sign-in.test/authorize', redirectBase: 'http://server.test' },
    desktop: { openExternal },
    logoPath,
    clock,
  });
  const outcome = login.startGoogleLogin(given.language).catch((error: Error) => error.message);
  await vi.waitFor(() => expect(openExternal).toHaveBeenCalled());
  const authorization = new URL(openExternal.mock.calls[0]?.[0] ?? '');
  const state = authorization.searchParams.get('state') ?? '';
  const { port } = JSON.parse(Buffer.from(state, 'base64url').toString());
  const address = `http://127.0.0.1:${port}`;
  const answerWith = (parameters: Readonly<Record<string, string>> = {}) =>
    `/callback?${new URLSearchParams({ state, ...identity, ...parameters })}`;
  return {
    ...login,
    clock,
    outcome,
    authorization,
    state,
    answerWith,
    visit: (path: string, init?: RequestInit) => fetch(address + path, init),
  };
};

test('the player is signed in when the browser returns to the program with the `state` value of this sign-in', async () => {
  const { authorization, outcome, visit, answerWith, clock } = await startLogin({ language: 'en' });
  expect(authorization.href).toMatch(
    /^http:\/\/sign-in\.test\/authorize\?client_id=.+&redirect_uri=http%3A%2F%2Fserver\.test%2Fauth%2Fgoogle%2Fcallback&response_type=code&scope=openid\+email&state=[\w-]+&prompt=select_account$/,
  );

  expect((await visit('/signed-in')).status).toBe(404);
  const page = await visit(answerWith());
  expect(await outcome).toEqual({ ...identity, has_nickname: true });
  expect(page.status).toBe(200);
  // The browser keeps the page's address in its history. The callback's address must not be there, because it contains the token.
  expect(page.url).toMatch(/:\d+\/signed-in$/);
  expect(page.headers.get('cache-control')).toBe('no-store');
  expect(page.headers.get('referrer-policy')).toBe('no-referrer');
  expect(await page.text()).toContain('This window will close automatically in 5s...');
  expect(await (await visit('/logo.png')).text()).toBe('picture');
  expect((await visit(answerWith())).status).toBe(410);
  await clock.advance(6000);
  await expect(visit('/logo.png')).rejects.toThrow();
});

test("invalid requests to the program's local sign-in server are refused, and the player can still sign in", async () => {
  const { outcome, visit, answerWith, state } = await startLogin();
  const statusOf = async (path: string, init?: RequestInit) => (await visit(path, init)).status;
  expect(await statusOf('/')).toBe(404);
  expect(await statusOf(answerWith(), { method: 'POST' })).toBe(405);
  expect(await statusOf(answerWith({ state: 'other' }))).toBe(403);
  expect(await statusOf(`${answerWith()}&state=${state}`)).toBe(403);
  expect(await statusOf(answerWith({ save_token: '' }))).toBe(400);
  expect(await statusOf(answerWith({ has_nickname: 'TRUE' }))).toBe(200);
  expect(await outcome).toMatchObject({ has_nickname: false });
});

test.each<[string, (login: Awaited<ReturnType<typeof startLogin>>) => unknown]>([
  ['timeout', ({ clock }) => clock.advance(300_000)],
  ['cancelled', ({ cancelPendingLogin }) => cancelPendingLogin()],
  ['cancelled', ({ startGoogleLogin }) => void startGoogleLogin().catch(() => undefined)],
])('an unfinished sign-in fails with the reason "%s" (case %#)', async (message, end) => {
  const login = await startLogin();
  await end(login);
  expect(await login.outcome).toBe(message);
  await expect(login.visit(login.answerWith())).rejects.toThrow();
  login.cancelPendingLogin();
});

test('a sign-in fails when no browser can be opened', async () => {
  const { outcome } = await startLogin({ openExternal: () => Promise.reject(new Error('NO_BROWSER')) });
  expect(await outcome).toBe('NO_BROWSER');
});
