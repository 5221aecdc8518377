/**
 * Signs the player in through his own browser: he chooses his account there, and the game server sends the browser on
 * to a small server of ours, which listens on this machine alone and only for this one answer.
 */
import { randomBytes } from 'node:crypto';
import { readFileSync } from 'node:fs';
import http from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Desktop } from '../../../desktop/desktop.ts';
import { limitStrangers } from '../../../desktop/system/limitStrangers.ts';
import type { Language } from '../../../rules/records/columns.ts';
import type { Ground } from '../../ground/ground.ts';
import { buildCallbackPageHtml, CALLBACK_COUNTDOWN_SEC } from './callbackPage.ts';

interface GoogleIdentity {
  readonly google_sub: string;
  readonly email: string;
  readonly has_nickname: boolean;
  readonly save_token: string;
}

interface SignInAddresses {
  /** The page on which the player chooses his account. */
  readonly authorizationPage: string;
  /** Of the game server, to which that page sends the browser. */
  readonly redirectBase: string;
}

export interface GoogleLoginServices extends Pick<Ground, 'clock'> {
  readonly signInAddresses: SignInAddresses;
  readonly desktop: Pick<Desktop, 'openExternal'>;
  /** The file of the title picture. */
  readonly logoPath: string;
}

interface GoogleLogin {
  /** Fails with "timeout", "cancelled", or whatever kept the browser or our server from starting. */
  startGoogleLogin(language?: Language): Promise<GoogleIdentity>;
  cancelPendingLogin(): void;
}

/** Of the game, at the sign-in service. The local one takes any. */
const GOOGLE_CLIENT_ID = 'wingloom.invalid';

const CALLBACK_TIMEOUT_MS = 5 * 60_000;
/** Of the last page. The browser lists the callback itself, whose address holds the token, as no visited page. */
const LAST_PAGE = '/signed-in';
/** A busy browser may take its time to ask for the last page. */
const PAGE_AWAITED_MS = 30_000;
/** The browser still fetches the page's picture. */
const PAGE_SHOWN_MS = (CALLBACK_COUNTDOWN_SEC + 1) * 1000;

export const createGoogleLogin = ({ signInAddresses, desktop, logoPath, clock }: GoogleLoginServices): GoogleLogin => {
  let logo: Uint8Array | null | undefined;
  let cancelPendingLogin = (): void => undefined;

  const startGoogleLogin = (language: Language = 'ko'): Promise<GoogleIdentity> =>
    new Promise((resolve, reject) => {
      cancelPendingLogin();
      const deadline = clock.monotonicNow() + CALLBACK_TIMEOUT_MS;
      let hasEnded = false;
      let isSignedIn = false;
      /** Null until the browser has been sent off. */
      let state: string | null = null;

      const end = (settle: () => void): void => {
        if (hasEnded) return;
        hasEnded = true;
        state = null;
        stopTimer();
        if (cancelPendingLogin === cancel) cancelPendingLogin = () => undefined;
        settle();
      };
      const fail = (error: unknown): void =>
        end(() => {
          server.close();
          reject(error);
        });
      const cancel = (): void => fail(new Error('cancelled'));
      const stopTimer = clock.giveUpAfter(CALLBACK_TIMEOUT_MS, () => fail(new Error('timeout')));
      cancelPendingLogin = cancel;

      const answerCallback = (method: string | undefined, query: URLSearchParams): number | GoogleIdentity => {
        if (hasEnded) return 410;
        if (clock.monotonicNow() >= deadline) {
          fail(new Error('timeout'));
          return 410;
        }
        if (method !== 'GET') return 405;
        return state !== null && isOnly(query.getAll('state'), state) ? (readIdentity(query) ?? 400) : 403;
      };

      let keepServer = (): void => undefined;
      const closeServerAfter = (ms: number): void => {
        keepServer();
        keepServer = clock.giveUpAfter(ms, () => server.close());
      };

      const server = http.createServer((request, response) => {
        const refuse = (status: number) => void response.writeHead(status).end();
        const { url = '', method } = request;
        if (!URL.canParse(url, 'http://127.0.0.1')) return refuse(400);
        const { pathname, searchParams } = new URL(url, 'http://127.0.0.1');
        if (logo === undefined) logo = readPicture(logoPath);
        if (pathname === '/logo.png') {
          return logo ? void response.writeHead(200, { 'Content-Type': 'image/png' }).end(logo) : refuse(404);
        }
        if (pathname === LAST_PAGE && isSignedIn) {
          closeServerAfter(PAGE_SHOWN_MS);
          return void response.writeHead(200, pageHeaders).end(buildCallbackPageHtml(language, logo !== null));
        }
        if (pathname !== '/callback') return refuse(404);
        const answer = answerCallback(method, searchParams);
        if (typeof answer === 'number') return refuse(answer);
        response.writeHead(303, { ...pageHeaders, Location: LAST_PAGE }).end();
        end(() => {
          isSignedIn = true;
          closeServerAfter(PAGE_AWAITED_MS);
          resolve(answer);
        });
      });
      server.on('error', fail);
      limitStrangers(server, () => false);
      server.listen(0, '127.0.0.1', () => {
        if (hasEnded) return void server.close();
        const { port } = server.address() as AddressInfo;
        state = createState(port);
        desktop.openExternal(authorizationAddress(signInAddresses, state)).catch(fail);
      });
    });

  return { startGoogleLogin, cancelPendingLogin: () => cancelPendingLogin() };
};

const readPicture = (file: string): Uint8Array | null => {
  try {
    return readFileSync(file);
  } catch {
    // The page does without.
    return null;
  }
};

const pageHeaders = {
  'Content-Type': 'text/html; charset=utf-8',
  // The callback's address holds the token: nobody may keep it, and no other address may learn it.
  'Cache-Control': 'no-store',
  'Referrer-Policy': 'no-referrer',
};

/** The game server finds our port in it, and nobody else can guess the rest. */
const createState = (port: number): string =>
  Buffer.from(JSON.stringify({ port, nonce: randomBytes(12).toString('hex') })).toString('base64url');

const isOnly = (values: readonly string[], expected: string): boolean => values.length === 1 && values[0] === expected;

const readIdentity = (query: URLSearchParams): GoogleIdentity | null => {
  const [google_sub, email, save_token] = ['google_sub', 'email', 'save_token'].map((name) => query.get(name));
  if (!google_sub || !email || !save_token) return null;
  return { google_sub, email, has_nickname: query.get('has_nickname') === 'true', save_token };
};

const authorizationAddress = ({ authorizationPage, redirectBase }: SignInAddresses, state: string): string => {
  const address = new URL(authorizationPage);
  const parameters = {
    client_id: GOOGLE_CLIENT_ID,
    redirect_uri: `${redirectBase}/auth/google/callback`,
    response_type: 'code',
    scope: 'openid email',
    state,
    prompt: 'select_account',
  };
  for (const [name, value] of Object.entries(parameters)) address.searchParams.set(name, value);
  return address.href;
};
