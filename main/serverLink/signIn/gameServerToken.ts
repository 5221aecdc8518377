/** Provides the token that is sent with every call to the game server. */
import { createHmac } from 'node:crypto';
import type { Clock } from '../../clock.ts';
import type { AccountSaveOwnership } from '../../save/accountSaveOwnership.ts';
import { readTokenClaims } from '../tokenClaims.ts';
import type { AuthData } from './authStorage.ts';

export interface GameServerTokenServices {
  readonly clock: Pick<Clock, 'now'>;
  readonly loadAuthData: () => AuthData | null;
  readonly ownership: Pick<AccountSaveOwnership, 'findOwnersId'>;
  /**
   * A developer's game signs its own tokens with this secret, which the developer's server has as well. Without the secret, the
   * token from the sign-in is used.
   */
  readonly devSecret: string | undefined;
}

const DEV_TOKEN_LIFE_SEC = 3600;

export const createGameServerTokenReader =
  ({ loadAuthData, ownership, devSecret, clock }: GameServerTokenServices) =>
  (): string | null => {
    const record = loadAuthData();
    if (!record) return null;
    if (!devSecret) return record.save_token;
    // The token contains the account's id. Otherwise a developer's server that has lost its accounts would give the player a new
    // id, and the save would belong to nobody.
    const account_id = record.account_id ?? ownership.findOwnersId(record.google_sub) ?? accountOf(record.save_token);
    return signDevToken({ google_sub: record.google_sub, account_id }, devSecret, Math.floor(clock.now() / 1000));
  };

const signDevToken = (account: object, secret: string, iat: number): string => {
  const claims = { ...account, iat, exp: iat + DEV_TOKEN_LIFE_SEC };
  const text = Buffer.from(JSON.stringify(claims)).toString('base64url');
  return `${text}.${createHmac('sha256', secret).update(text).digest('base64url')}`;
};

/** Returns the account's id from the token, or 0 when the token has none. */
const accountOf = (token: string): number => {
  const { account_id } = readTokenClaims(token);
  return typeof account_id === 'number' ? account_id : 0;
};
