/*
 * Plays one session of the whole program against a test game server and a test simulator backend.
 * The listeners are registered before the company is founded, so that they also hear the first
 * connection state. After that, `switches` makes the server report things, and the test looks for
 * each where it should end up: in a page callback, in the save or in the maintenance state.
 */
import { randomUUID } from 'node:crypto';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestGameServer } from '../../../gameServer/testGameServer.ts';
import { exampleTelemetry as sample } from '../../../rules/flight/testTelemetry.ts';
import { replacePortFile, startTestBackend } from '../../simulator/testBackend.ts';
import { startTestProgram } from '../../sync/testProgram.ts';

const gameServer = await startTestGameServer();
const { switches } = gameServer;

test('over the event connection, a player sees others fly, is seen by them, gets mail, and learns of a shutdown', async () => {
  replacePortFile();
  const backend = await startTestBackend();
  const game = await startTestProgram(gameServer, undefined, /start the simulator/);
  onTestFinished(game.end);
  const states = vi.fn();
  const frames = vi.fn();
  const events = vi.fn();
  game.globalEventsAPI.onConnectionState(states);
  game.globalEventsAPI.onLiveFrame(frames);
  game.globalEventsAPI.onGlobalEvent(events);
  await game.foundCompany(randomUUID());
  await vi.waitFor(() => expect(states).toHaveBeenLastCalledWith(expect.objectContaining({ connected: true })));

  game.globalEventsAPI.setLiveUsersEnabled(true);
  switches.players({ count: 5 });
  await vi.waitFor(() => expect(frames).toHaveBeenCalledWith(expect.objectContaining({ kind: 'live_users_snapshot' })));
  const details = { source: 'general', captain_level: 1, mission_type: 'PAX', listed_reward: 9, copilot: null } as const;
  game.globalEventsAPI.setPlayerMissionActive(true, { dep_icao: 'RKSI', arr_icao: 'RKSS' }, details);
  // `vi.waitFor` repeats this whole function, so the telemetry is sent anew on each try until the
  // player's own flight comes back from the server.
  const seen = () => {
    backend.say({ type: 'simConnected' }, { type: 'flightData', data: { ...sample, title: 'Kestrel' } });
    expect(frames).toHaveBeenCalledWith(
      expect.objectContaining({ profiles: [expect.objectContaining({ aircraft_name: 'Kestrel', details })] }),
    );
  };
  await vi.waitFor(seen);
  switches.mail({ subject: 'Hello', special_amount: 3 });
  // Reads the save directly, because the mail is handled in the main process and not passed to the
  // page as an event.
  const subjects = () => game.readSave((db) => db.prepare('SELECT subject FROM emails').pluck().all());
  await vi.waitFor(() => expect(subjects()).toContain('Hello'));
  switches.event({ type: 'world_event_started', payload: { id: 1 } });
  switches.maintenance({ in_minutes: 31 });
  await vi.waitFor(async () => expect((await game.appAPI.getMaintenanceState()).notice).not.toBeNull());
  expect(events.mock.calls.map(([event]) => event.type)).toContain('world_event_started');
  // Maintenance is kept from the page's event callback. The check means something only because the
  // notice is known to have arrived by now.
  expect(events.mock.calls.map(([event]) => event.type)).not.toContain('server_maintenance_updated');

  await game.signOut();
  // Signing out closes the connection, and the page is told so.
  await vi.waitFor(() => expect(states).toHaveBeenLastCalledWith({ connected: false, reconnected: false }));
});
