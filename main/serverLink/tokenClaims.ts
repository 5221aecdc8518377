/** The server's tokens are signed texts: what one says stands before the dot. Nothing of a token of another make. */
import { type Fields, readStored, record } from '../../rules/shapes.ts';

export const readTokenClaims = (token: string): Fields =>
  readStored(Buffer.from(token.split('.')[0] ?? '', 'base64url').toString(), record) ?? {};
