/** Signs the player in and out, as the page asks for it. */
import type { PageCallHandlers } from '../../../bridge/pageApis.ts';
import { errorText } from '../../errorText.ts';
import type { SharedServices } from '../../services/sharedServices.ts';
import type { AuthData, AuthStorage } from './authStorage.ts';
import { createGameServerTokenReader, type GameServerTokenServices } from './gameServerToken.ts';
import { createGoogleLogin, type GoogleLoginServices } from './googleLogin.ts';

interface SignInServices
  extends GoogleLoginServices,
    Pick<GameServerTokenServices, 'devSecret' | 'ownership'>,
    Pick<SharedServices, 'requestContext' | 'clock'> {
  readonly authStorage: AuthStorage;
  /** Checks for an update again. To be called after a sign-in, because an update might be meant for this account alone. */
  readonly recheckUpdate: () => Promise<unknown>;
  readonly disconnectEvents: () => void;
}

type SignInChannel =
  'auth:start-google-login' | 'auth:cancel-login' | 'auth:get-status' | 'auth:mark-profile-synced' | 'auth:logout';

export interface SignIn {
  loadAuthData(): AuthData | null;
  /** Stores who is signed in now. Answers that still come for an earlier account are dropped. */
  saveAuthData(record: AuthData): void;
  /** Null when nobody is signed in. */
  currentSaveToken(): string | null;
  readonly handlers: Pick<PageCallHandlers, SignInChannel>;
}

export const createSignIn = (services: SignInServices): SignIn => {
  const { authStorage, requestContext } = services;
  const loadAuthData = authStorage.load;
  const { startGoogleLogin, cancelPendingLogin } = createGoogleLogin(services);

  const saveAuthData = (record: AuthData): void => {
    const stored = loadAuthData();
    if (stored?.google_sub !== record.google_sub || stored.account_id !== record.account_id) requestContext.invalidate();
    authStorage.save(record);
  };

  return {
    loadAuthData,
    saveAuthData,
    currentSaveToken: createGameServerTokenReader({ ...services, loadAuthData }),
    handlers: {
      'auth:start-google-login': async (language) => {
        try {
          const { google_sub, email, save_token, has_nickname } = await startGoogleLogin(language);
          // The account's id is still missing. The reply to the next ping contains it.
          saveAuthData({ google_sub, email, save_token });
          services.recheckUpdate().catch((error) => console.error('[update] login recheck failed', error));
          return { success: true, google_sub, email, has_nickname };
        } catch (error) {
          console.error('[auth:start-google-login]', error);
          return { success: false, error: errorText(error) };
        }
      },
      'auth:cancel-login': cancelPendingLogin,
      'auth:get-status': () => {
        const record = loadAuthData();
        if (!record) return { loggedIn: false };
        const { google_sub, email, profileSynced = false } = record;
        return { loggedIn: true, google_sub, email, profileSynced };
      },
      'auth:mark-profile-synced': () => {
        const record = loadAuthData();
        if (record) saveAuthData({ ...record, profileSynced: true });
        return { success: record !== null };
      },
      'auth:logout': () => {
        try {
          requestContext.invalidate();
          services.disconnectEvents();
          authStorage.remove();
          return { success: true };
        } catch (error) {
          console.error('[auth:logout]', error);
          return { success: false };
        }
      },
    },
  };
};
