/**
 * Signs the player in through their own browser, where they choose an account. The game server then redirects the browser to a
 * small server within this program, which only this computer can reach, and which is closed after the sign-in.
 */
import { randomBytes } from 'node:crypto';
import { readFileSync } from 'node:fs';
import http from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Desktop } from '../../../desktop/desktop.ts';
import { limitConnectionsFromUnknownPrograms } from '../../../desktop/system/limitConnectionsFromUnknownPrograms.ts';
import type { Language } from '../../../rules/records/columnTypes.ts';
import type { SharedServices } from '../../services/sharedServices.ts';
import { buildCallbackPageHtml, CALLBACK_COUNTDOWN_SEC } from './callbackPage.ts';

interface GoogleIdentity {
  readonly google_sub: string;
  readonly email: string;
  readonly has_nickname: boolean;
  readonly save_token: string;
}

interface SignInAddresses {
  /** The page on which the player chooses an account. */
  readonly authorizationPage: string;
  /** The address of the game server. The browser is sent there when the player has chosen an account. */
  readonly redirectBase: string;
}

export interface GoogleLoginServices extends Pick<SharedServices, 'clock'> {
  readonly signInAddresses: SignInAddresses;
  readonly desktop: Pick<Desktop, 'openExternal'>;
  /** The path of the logo for the page that ends the sign-in. */
  readonly logoPath: string;
}

interface GoogleLogin {
  /** Rejects with "timeout", "cancelled", or the error that kept the browser or this program's own small server from starting. */
  startGoogleLogin(language?: Language): Promise<GoogleIdentity>;
  cancelPendingLogin(): void;
}

/** The game's id at the sign-in service. The imitation of that service for developers accepts any id. */
const GOOGLE_CLIENT_ID = 'wingloom.invalid';

const CALLBACK_TIMEOUT_MS = 5 * 60_000;
/**
 * The path of the page that ends the sign-in. The callback redirects the browser to this page. Otherwise the callback's address,
 * which contains the token, would stay in the browser's history.
 */
const LAST_PAGE = '/signed-in';
/** How long this program's small server waits for the browser to request the last page. A busy browser can take a while. */
const PAGE_AWAITED_MS = 30_000;
/**
 * How long this program's small server stays open after it has sent the last page, because the browser still fetches the page's
 * picture.
 */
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
      /**
       * The string that proves that an answer belongs to this sign-in. Null until the browser is opened, and after the sign-in
       * has ended.
       */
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
      limitConnectionsFromUnknownPrograms(server);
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
    // If the logo can't be read, the page is shown without it.
    return null;
  }
};

const pageHeaders = {
  'Content-Type': 'text/html; charset=utf-8',
  // The callback's address contains the token, so the browser must neither store the page nor tell other sites its address.
  'Cache-Control': 'no-store',
  'Referrer-Policy': 'no-referrer',
};

/** Returns a string that nobody can guess. It also tells the game server the port to which the browser has to be redirected. */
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
