import { randomUUID } from 'node:crypto';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestSandbox } from '../../../sandbox/testSandbox.ts';
import { startTestProgram } from '../../authority/testProgram.ts';

for (const output of ['log', 'warn', 'error'] as const) vi.spyOn(console, output).mockReturnValue(undefined);
const sandbox = await startTestSandbox();
const { switches } = sandbox;

test('a player in the game sees others fly, gets mail, and hears of a shutdown without asking', async () => {
  const game = await startTestProgram(sandbox);
  onTestFinished(async () => {
    await game.close();
    game.machine.remove();
  });
  const states = vi.fn();
  const frames = vi.fn();
  const events = vi.fn();
  game.globalEventsAPI.onConnectionState(states);
  game.globalEventsAPI.onLiveFrame(frames);
  game.globalEventsAPI.onGlobalEvent(events);
  await game.enter(randomUUID());
  game.gameStateAPI.newGame({ hubIcao: 'RKSI' });
  await game.v1API.accountNewGame();
  await game.v1API.authoritySync();
  await vi.waitFor(() => expect(states).toHaveBeenLastCalledWith(expect.objectContaining({ connected: true })));

  game.globalEventsAPI.setLiveUsersEnabled(true);
  switches.players({ count: 5 });
  await vi.waitFor(() => expect(frames).toHaveBeenCalledWith(expect.objectContaining({ kind: 'live_users_snapshot' })));
  switches.mail({ subject: 'Hello', special_amount: 3 });
  const subjects = () => game.readSave((db) => db.prepare('SELECT subject FROM emails').pluck().all());
  await vi.waitFor(() => expect(subjects()).toContain('Hello'));
  switches.event({ type: 'world_event_started', payload: { id: 1 } });
  switches.maintenance({ in_minutes: 31 });
  await vi.waitFor(async () => expect((await game.appAPI.getMaintenanceState()).notice).not.toBeNull());
  expect(events.mock.calls.map(([event]) => event.type)).toContain('world_event_started');
  expect(events.mock.calls.map(([event]) => event.type)).not.toContain('server_maintenance_updated');

  await game.signOut();
  await vi.waitFor(() => expect(states).toHaveBeenLastCalledWith({ connected: false, reconnected: false }));
});
