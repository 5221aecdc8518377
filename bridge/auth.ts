/** Sign-in, the account's names, and the leaderboard: the last two speak over the same two channels. */
import { anything, optional, record, text } from './checks.ts';
import { answers, none, request, takes } from './table.ts';

type Row = Record<string, unknown>;

export interface WorkerAnswer {
  readonly status: number;
  readonly data: unknown;
}

const postJson = takes<[path: string, body: Row]>(text, record);

export const authAPI = {
  startGoogleLogin: request(
    'auth:start-google-login',
    takes<[lang?: string]>(optional(text)),
    answers<{ success: true; google_sub: string; email: string; has_nickname: boolean } | { success: false; error: string }>(),
  ),
  cancelLogin: request('auth:cancel-login', none, answers<void>()),
  getStatus: request(
    'auth:get-status',
    none,
    answers<{ loggedIn: true; google_sub: string; email: string; profileSynced: boolean } | { loggedIn: false }>(),
  ),
  logout: request('auth:logout', none, answers<{ success: boolean }>()),
  markProfileSynced: request('auth:mark-profile-synced', none, answers<{ success: boolean }>()),
  checkNickname: request('worker:post-json', postJson, answers<WorkerAnswer>(), (nickname: string) => [
    '/check-nickname',
    { nickname },
  ]),
  setNickname: request('worker:post-json', postJson, answers<WorkerAnswer>(), (google_sub: string, nickname: string) => [
    '/set-nickname',
    { google_sub, nickname },
  ]),
  setCompanyName: request('worker:post-json', postJson, answers<WorkerAnswer>(), (google_sub: string, company_name: string) => [
    '/set-company-name',
    { google_sub, company_name },
  ]),
  reconcileAccount: request(
    'auth:reconcile-account',
    takes<[googleSub: unknown, legacyProgress: unknown]>(anything, anything),
    answers<unknown>(),
  ),
} as const;

export const leaderboardAPI = {
  submit: request('worker:post-json', postJson, answers<WorkerAnswer>(), (payload: Row) => ['/leaderboard/submit', payload]),
  get: request(
    'worker:get-json',
    takes<[path: string, query: Row]>(text, record),
    answers<WorkerAnswer>(),
    (category: string, google_sub: string) => ['/leaderboard', { scope: 'global', category, google_sub }],
  ),
} as const;
