/** Lets the page sign the player in, name the player and the company, and replace a save that belongs to another account. */
import { type Language, languages } from '../rules/records/columnTypes.ts';
import { absentOr, anything, oneOf } from '../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  noArguments,
  requestChannel,
  type UncheckedArgument,
} from './channelDeclarations.ts';
import { declarePostRequestToServer } from './nameAndLeaderboardRequests.ts';

type LoginResult =
  | { readonly success: true; readonly google_sub: string; readonly email: string; readonly has_nickname: boolean }
  | { readonly success: false; readonly error: string };

type LoginStatus =
  | { readonly loggedIn: true; readonly google_sub: string; readonly email: string; readonly profileSynced: boolean }
  | { readonly loggedIn: false };

export interface AccountReconcileResult {
  /** Whether the save belonged to another account until now, or to none. */
  readonly switched: boolean;
  /** Whether the save was replaced, so that the page has to load again. */
  readonly restored: boolean;
  /** The entries that the page keeps in the save, such as maintenance under way and unread notices, as strings by key. */
  readonly progress: Readonly<Record<string, string>>;
  /**
   * Identifies the current save. The page sends it with each write of game progress, and a write for an earlier save is refused.
   */
  readonly progressEpoch: string;
}

export const authAPI = {
  startGoogleLogin: requestChannel(
    'auth:start-google-login',
    declareArguments<[lang?: Language]>(absentOr(oneOf(...languages))),
    declareAnswerType<LoginResult>(),
  ),
  cancelLogin: requestChannel('auth:cancel-login', noArguments, declareAnswerType<void>()),
  getStatus: requestChannel('auth:get-status', noArguments, declareAnswerType<LoginStatus>()),
  logout: requestChannel('auth:logout', noArguments, declareAnswerType<{ success: boolean }>()),
  markProfileSynced: requestChannel('auth:mark-profile-synced', noArguments, declareAnswerType<{ success: boolean }>()),
  checkNickname: declarePostRequestToServer((nickname: string) => ['/check-nickname', { nickname }]),
  setNickname: declarePostRequestToServer((google_sub: string, nickname: string) => ['/set-nickname', { google_sub, nickname }]),
  setCompanyName: declarePostRequestToServer((google_sub: string, company_name: string) => [
    '/set-company-name',
    { google_sub, company_name },
  ]),
  /**
   * Replaces the save if it belongs to another account. The main process takes the account from the stored sign-in, and ignores
   * `googleSub`.
   */
  reconcileAccount: requestChannel(
    'auth:reconcile-account',
    declareArguments<[googleSub: UncheckedArgument<string>, legacyProgress: UncheckedArgument<Readonly<Record<string, string>>>]>(
      anything,
      anything,
    ),
    declareAnswerType<AccountReconcileResult>(),
  ),
} as const;
