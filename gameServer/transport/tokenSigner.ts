/**
 * Signs and checks the tokens that clients send with their requests. Each token lets its holder act for one account. The
 * computer's own time decides whether a token has expired, and not the server's clock, because clients sign some tokens
 * themselves.
 */
import { createHmac, timingSafeEqual } from 'node:crypto';

const YEAR_SEC = 365 * 86_400;

interface TokenClaims {
  readonly google_sub: string;
  /** 0 while the client doesn't know its account's id. */
  readonly account_id: number;
  /** Seconds since the epoch, like `exp`. */
  readonly iat: number;
  readonly exp: number;
}

const toText = (claims: object): string => Buffer.from(JSON.stringify(claims)).toString('base64url');

export const createTokenSigner = (secret: string) => {
  const sign = (text: string): string => createHmac('sha256', secret).update(text).digest('base64url');

  /** Returns what the token says, or null when its signature is wrong. */
  const open = (token: string): unknown => {
    const [text = '', signature = ''] = token.split('.');
    const [given, right] = [Buffer.from(signature), Buffer.from(sign(text))];
    if (given.length !== right.length || !timingSafeEqual(given, right)) return null;
    return JSON.parse(Buffer.from(text, 'base64url').toString());
  };

  return {
    /** Signs any record, such as an offer. The record is written as JSON without blanks, its fields in the given order. */
    seal: (claims: object): string => {
      const text = toText(claims);
      return `${text}.${sign(text)}`;
    },
    open,
    issue: (googleSub: string, accountId: number): string => {
      const iat = Math.floor(Date.now() / 1000);
      const text = toText({ google_sub: googleSub, account_id: accountId, iat, exp: iat + YEAR_SEC } satisfies TokenClaims);
      return `${text}.${sign(text)}`;
    },
    /** Returns what the token says, or null when it is forged or has expired. */
    verify: (token: string): TokenClaims | null => {
      const claims = open(token) as TokenClaims | null;
      return claims?.google_sub && claims.exp * 1000 > Date.now() ? claims : null;
    },
  };
};

export type TokenSigner = ReturnType<typeof createTokenSigner>;
