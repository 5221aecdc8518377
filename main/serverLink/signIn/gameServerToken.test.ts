import { expect, test } from 'vitest';
import { startTestGameServer } from '../../../gameServer/testGameServer.ts';
import { createTestPlayer } from '../../../gameServer/testPlayer.ts';
import { systemClock } from '../../clock.ts';
import { createGameServerTokenReader } from './gameServerToken.ts';

const gameServer = await startTestGameServer({ saveSecret: 'shared' });
const { googleSub: google_sub } = createTestPlayer(gameServer);

test.each([
  ['shared', 200],
  ['other', 401],
  [undefined, 401],
])('the server accepts only tokens that were signed with its own secret (secret: %s, status: %i)', async (devSecret, status) => {
  const record = { google_sub, email: '', save_token: 'of another server' };
  const ownership = { findOwnersId: () => undefined };
  const token = createGameServerTokenReader({ loadAuthData: () => record, ownership, devSecret, clock: systemClock })();
  const answer = await fetch(`${gameServer.address}/v1/state/ping`, { headers: { authorization: `Bearer ${token}` } });
  expect(answer.status).toBe(status);
});
