import { writeFileSync } from 'node:fs';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createMemoryMachine } from '../../../desktop/memory/memoryDesktop.ts';
import type { Language } from '../../../rules/records/columns.ts';
import { createManualClock } from '../../testClock.ts';
import { createGoogleLogin } from './googleLogin.ts';

const identity = { google_sub: 'g7', email: 'g7@example.com', save_token: 't7', has_nickname: 'true' };

/** A player who has clicked "Sign in", and what his browser then does. */
const startLogin = async (given: { openExternal?: () => Promise<void>; language?: Language } = {}) => {
  const machine = createMemoryMachine();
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

test('the browser is sent to the sign-in service, and whoever comes back with its state is signed in', async () => {
  const { authorization, outcome, visit, answerWith, clock } = await startLogin({ language: 'en' });
  expect(authorization.href).toMatch(
    /^http:\/\/sign-in\.test\/authorize\?client_id=.+&redirect_uri=http%3A%2F%2Fserver\.test%2Fauth%2Fgoogle%2Fcallback&response_type=code&scope=openid\+email&state=[\w-]+&prompt=select_account$/,
  );

  expect((await visit('/signed-in')).status).toBe(404);
  const page = await visit(answerWith());
  expect(await outcome).toEqual({ ...identity, has_nickname: true });
  expect(page.status).toBe(200);
  // The browser keeps the address of each page in its history, and that of the callback holds the token.
  expect(page.url).toMatch(/:\d+\/signed-in$/);
  expect(page.headers.get('cache-control')).toBe('no-store');
  expect(page.headers.get('referrer-policy')).toBe('no-referrer');
  expect(await page.text()).toContain('This window will close automatically in 5s...');
  expect(await (await visit('/logo.png')).text()).toBe('picture');
  expect((await visit(answerWith())).status).toBe(410);
  await clock.advance(6000);
  await expect(visit('/logo.png')).rejects.toThrow();
});

test('what does not fit is refused, and the player can still sign in', async () => {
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
])('a sign-in ends with "%s" %#', async (message, end) => {
  const login = await startLogin();
  await end(login);
  expect(await login.outcome).toBe(message);
  await expect(login.visit(login.answerWith())).rejects.toThrow();
  login.cancelPendingLogin();
});

test('without a browser there is no sign-in', async () => {
  const { outcome } = await startLogin({ openExternal: () => Promise.reject(new Error('NO_BROWSER')) });
  expect(await outcome).toBe('NO_BROWSER');
});
