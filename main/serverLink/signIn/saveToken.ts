/** The token that goes with every call to the game server. */
import { createHmac } from 'node:crypto';
import type { Clock } from '../../clock.ts';
import { readTokenClaims } from '../tokenClaims.ts';
import type { AuthData } from './authStorage.ts';

export interface SaveTokenServices {
  readonly clock: Pick<Clock, 'now'>;
  readonly loadAuthData: () => AuthData | null;
  /** A developer's server and his game share it. Without it the server's own token counts. */
  readonly devSecret: string | undefined;
}

const DEV_TOKEN_LIFE_SEC = 3600;

export const createCurrentSaveToken =
  ({ loadAuthData, devSecret, clock }: SaveTokenServices) =>
  (): string | null => {
    const record = loadAuthData();
    if (!record) return null;
    return devSecret ? signDevToken(record, devSecret, Math.floor(clock.now() / 1000)) : record.save_token;
  };

const signDevToken = ({ google_sub, account_id, save_token }: AuthData, secret: string, iat: number): string => {
  const claims = { google_sub, account_id: account_id ?? accountOf(save_token), iat, exp: iat + DEV_TOKEN_LIFE_SEC };
  const text = Buffer.from(JSON.stringify(claims)).toString('base64url');
  return `${text}.${createHmac('sha256', secret).update(text).digest('base64url')}`;
};

/** 0 when the token doesn't say. */
const accountOf = (token: string): number => {
  const { account_id } = readTokenClaims(token);
  return typeof account_id === 'number' ? account_id : 0;
};
