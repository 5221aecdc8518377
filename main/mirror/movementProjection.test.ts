/*
 * Checks that projections pushed after a change and projections read on demand draw on one
 * counter: a read, a journey to RKPC and another read get the numbers n, n + 1 and n + 2.
 */
import { expect, test, vi } from 'vitest';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { openTestCompany } from '../sync/testSaveWithServer.ts';

const gameServer = await startTestGameServer();

test('each new projection has a higher sequence number than the last one, even if the page did not ask for the projection', async () => {
  const { currentMovementProjection, v1Caller, pushToWindow } = await openTestCompany(gameServer);
  const first = currentMovementProjection();
  const result = await v1Caller.mutate('travel', { from_icao: null, to_icao: 'RKPC', aircraft_instance_id: null }, 'travel');
  const pushed = vi.mocked(pushToWindow).mock.calls.find(([channel]) => channel === 'v1:movement-projected')?.[1];
  // Exactly one more than before: the journey builds a single projection, which is both pushed and
  // returned.
  expect(pushed).toMatchObject({ epoch: first.epoch, sequence: first.sequence + 1, currentAirportIcao: 'RKPC' });
  expect(result).toMatchObject({ projection: pushed });
  expect(currentMovementProjection()).toMatchObject({ sequence: first.sequence + 2 });
});
