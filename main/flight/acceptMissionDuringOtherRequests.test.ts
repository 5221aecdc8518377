import { expect, test, vi } from 'vitest';
import { addCaptainToAircraft, createTestCompany, employ } from '../../gameServer/testCompany.ts';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { startSharedProgram } from '../sync/testProgram.ts';
import { createFlyingPlayer } from './testFlyingPlayer.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;
const game = await startSharedProgram({ ...gameServer, haste: 100 });

/** These tests end before the player needs a simulator. */
const noSimulator = {} as Parameters<typeof createFlyingPlayer>[1];

test.each([
  ['gets no answer at first', () => switches.drop({ path: '/v1/employees/fire', count: 2 })],
  ['is refused', () => switches.refuse({ path: '/v1/employees/fire', inner_code: 'NOT_TODAY' })],
])(
  'if the player accepts a mission while an employee is being dismissed, the mission gets its crew after the server has answered (a dismissal that %s)',
  async (_, befall) => {
    const { googleSub } = await createTestCompany(gameServer, (turn) => {
      addCaptainToAircraft(turn);
      employ(turn, 'DSP001');
    });
    expect(await game.enter(googleSub)).toMatchObject({ phase: 'READY' });
    const player = createFlyingPlayer(game, noSimulator);
    const dispatcher = (await game.v1API.getMovementProjectionAsync()).employees.find(({ role }) => role === 'DISPATCHER');
    const offer = await player.signOffer();
    befall();
    switches.delay({ path: '/v1/employees/fire', ms: 200 });
    const dismissed = game.v1API.employeeFire(dispatcher?.hired_id ?? 0);
    expect(await player.accept(offer)).toMatchObject({ state: 'ACCEPTED' });
    const crewState = () => player.readFlight()?.mission.crewSnapshot?.state;
    expect(crewState()).toBe('SYNC_REQUIRED');
    await dismissed;
    await vi.waitFor(() => expect(crewState()).toBe('CONFIRMED'));
  },
);

test('no mission can be accepted for an aircraft that is being sold, or has been sold', async () => {
  const { googleSub } = await createTestCompany(gameServer, addCaptainToAircraft);
  expect(await game.enter(googleSub)).toMatchObject({ phase: 'READY' });
  const player = createFlyingPlayer(game, noSimulator);
  const [aircraft] = await game.gameStateAPI.getAircraft();
  const offer = await player.signOffer(aircraft?.id);
  switches.delay({ path: '/v1/aircraft/sell', ms: 300, after_apply: true });
  const sold = game.v1API.aircraftSell(aircraft?.server_instance_id ?? '');
  await vi.waitFor(async () => expect(await game.v1API.pendingRequests()).toHaveLength(1));
  const refusal = { state: 'FAILED', code: 'AIRCRAFT_NOT_AVAILABLE' };
  expect(await player.accept(offer)).toMatchObject(refusal);
  expect(await sold).toMatchObject({ ok: true });
  expect(await player.accept(offer)).toMatchObject(refusal);
  expect(player.readFlight()).toBeNull();
});
