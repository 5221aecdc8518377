/** Stands in for the outside service that signs players in: shows a page with test accounts, which leads back to the client. */
import { fits, wholeNumberWithin } from '../../rules/valueShapes.ts';
import { invalidRequest } from '../refusals.ts';
import { emailOf } from '../store/accounts.ts';
import { createHtmlResponse } from '../transport/httpRequestAndResponse.ts';
import type { RouteWithoutSignIn } from './unversionedRoutes.ts';

const testAccounts = ['pilot-one', 'pilot-two', 'pilot-three'] as const;

const redirect = (address: string) => ({ status: 302, headers: { location: address }, body: '' });

const escapeHtml = (text: string): string => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

const page = (links: readonly { readonly name: string; readonly address: string }[]): string => `<!doctype html>
<html lang="en"><head><meta charset="utf-8"><title>Sign in</title><style>
  body { font: 18px system-ui; background: #10151d; color: #e8edf4; display: grid; place-content: center; min-height: 100vh; margin: 0 }
  a { display: block; margin: 12px 0; padding: 16px 32px; border-radius: 12px; background: #1e2a3a; color: inherit; text-decoration: none }
  a:hover, a:focus { background: #2c6be0 }
</style></head><body><h1>Who's playing?</h1>
${links.map(({ name, address }) => `<a href="${escapeHtml(address)}">${escapeHtml(name)}</a>`).join('\n')}
</body></html>`;

/** Returns the port on which the client waits for the end of the sign-in. */
const readPort = (state: string): number => {
  let port: unknown;
  try {
    port = JSON.parse(Buffer.from(state, 'base64url').toString())?.port;
  } catch {
    throw invalidRequest('state');
  }
  if (!fits(wholeNumberWithin(1, 65_535), port)) throw invalidRequest('state');
  return port;
};

/**
 * Any program on this computer and any web page can open these pages, so they give out no token and create no account. The
 * player's game signs its own tokens, and the server creates the account when it gets the first of them. `auto` picks the first
 * test account without asking.
 */
export const createSignInRoutes = (auto: boolean): Readonly<Record<string, RouteWithoutSignIn>> => ({
  'GET /auth/google/authorize': ({ accounts }, { query }) => {
    const state = query.get('state') ?? '';
    readPort(state);
    const links = testAccounts.map((name) => ({
      name: accounts.find(name)?.nickname ?? name,
      address: `/auth/google/callback?${new URLSearchParams({ code: name, state })}`,
    }));
    return auto && links[0] ? redirect(links[0].address) : createHtmlResponse(page(links));
  },

  'GET /auth/google/callback': ({ accounts }, { query }) => {
    const state = query.get('state') ?? '';
    const port = readPort(state);
    const googleSub = query.get('code');
    if (!googleSub) throw invalidRequest('code');
    const answer = new URLSearchParams({
      state,
      google_sub: googleSub,
      email: emailOf(googleSub),
      save_token: 'none',
      has_nickname: String(Boolean(accounts.find(googleSub)?.nickname)),
    });
    return redirect(`http://127.0.0.1:${port}/callback?${answer}`);
  },
});
