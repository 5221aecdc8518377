/**
 * Lets the page use a few older routes of the server directly: for the names of players and companies, and for the leaderboard.
 */

import type { ServerReply } from '../../bridge/nameAndLeaderboardRequests.ts';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { HttpCaller } from './httpCaller.ts';
import type { Headers, JsonReply } from './v1RequestHeadersAndResponse.ts';

interface Route {
  readonly method: 'GET' | 'POST';
  readonly path: string;
  /** Whether the request carries the token of the player. */
  readonly withAuth: boolean;
}

/** The only routes of the server that the page can use directly. */
const WORKER_IPC_ROUTES: readonly Route[] = [
  { method: 'POST', path: '/check-nickname', withAuth: false },
  { method: 'POST', path: '/set-nickname', withAuth: true },
  { method: 'POST', path: '/set-company-name', withAuth: true },
  { method: 'POST', path: '/leaderboard/submit', withAuth: true },
  { method: 'GET', path: '/leaderboard', withAuth: false },
];

export interface AccountNameAndLeaderboardServices extends HttpCaller {
  readonly currentSaveToken: () => string | null;
}

export const createAccountNameAndLeaderboardHandlers = ({
  workerPostJson,
  workerGetJson,
  currentSaveToken,
}: AccountNameAndLeaderboardServices) => {
  const authorize = ({ withAuth }: Route): Headers => {
    const token = withAuth ? currentSaveToken() : null;
    return token ? { Authorization: `Bearer ${token}` } : {};
  };
  return {
    'worker:post-json': async (path, body) => {
      const route = findRoute('POST', path);
      return route
        ? withoutHeaders(await workerPostJson(route.path, body, authorize(route)))
        : forbidden('worker:post-json', path);
    },
    'worker:get-json': async (path, query) => {
      const route = findRoute('GET', path);
      return route
        ? withoutHeaders(await workerGetJson(route.path, { ...query }, authorize(route)))
        : forbidden('worker:get-json', path);
    },
  } satisfies Partial<PageCallHandlers>;
};

const findRoute = (method: Route['method'], path: unknown): Route | undefined =>
  WORKER_IPC_ROUTES.find((route) => route.method === method && route.path === path);

const withoutHeaders = ({ status, data }: JsonReply): ServerReply => ({ status, data });

const forbidden = (channel: string, path: unknown): ServerReply => {
  console.warn(`[${channel}] 허용되지 않은 경로 차단:`, path);
  return { status: 403, data: { success: false, reason: 'forbidden_path' } };
};
