/**
 * Reads the data that a token from the game server contains before its dot. Returns an empty object for a string that isn't such
 * a token.
 */
import { anyObject, type Fields, parseAndCheckJson } from '../../rules/valueShapes.ts';

export const readTokenClaims = (token: string): Fields =>
  parseAndCheckJson(Buffer.from(token.split('.')[0] ?? '', 'base64url').toString(), anyObject) ?? {};
