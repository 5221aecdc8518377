import { randomBytes } from 'node:crypto';
import http from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestGameServer } from '../../../gameServer/testGameServer.ts';
import { systemClock } from '../../clock.ts';
import { createCloudClient } from './saveBackupHttpClient.ts';
import { packSaveForUpload, SAVE_MEDIA_TYPE } from './uploadedSaveFormat.ts';

const error = vi.spyOn(console, 'error').mockReturnValue(undefined);
const gameServer = await startTestGameServer();
const client = createCloudClient(systemClock, false);
const authFor = (baseUrl: string) => ({ google_sub: 'tester', save_token: gameServer.signIn('tester'), baseUrl });
const [game, log] = [randomBytes(5000), randomBytes(32)];

test('the server returns an uploaded save byte for byte', async () => {
  const auth = authFor(gameServer.address);
  expect(await client.getCloudSaveStatus(auth, 1)).toEqual({ exists: false, revision: 0, updated_at: null });
  let newest = 0;
  for (const flightLog of [null, log]) {
    const uploaded = await client.uploadSaveToCloud(auth, 1, game, flightLog);
    const revision = uploaded.success ? uploaded.revision : 0;
    expect(revision).toBeGreaterThan(newest);
    newest = revision;
    expect(await client.downloadSaveFromCloud(auth, 1)).toEqual({ success: true, revision, gameState: game, flightLog });
    expect(await client.getCloudSaveStatus(auth, 1)).toEqual({ exists: true, revision, updated_at: expect.any(String) });
  }
  expect(await client.getMapTileKey(auth)).toBe('local');
});

test('a file that is too short to be a save is not uploaded', async () => {
  const auth = authFor(gameServer.address);
  const before = await client.getCloudSaveStatus(auth, 1);
  expect(await client.uploadSaveToCloud(auth, 1, game.subarray(0, 31), null)).toEqual({ success: false });
  expect(await client.getCloudSaveStatus(auth, 1)).toEqual(before);
});

interface Reply {
  readonly status?: number;
  readonly type?: string;
  readonly revision?: string;
  readonly body?: string | Buffer;
}

const startServer = async ({ status = 200, type = SAVE_MEDIA_TYPE, revision = '12', body = '' }: Reply): Promise<string> => {
  const server = http.createServer((_, response) => {
    response.writeHead(status, { 'content-type': type, 'x-wl-save-revision': revision }).end(body);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => void server.close());
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
};

const json = 'application/json; charset=utf-8';
const whole = packSaveForUpload(game, log);
const older = { success: true, revision: 4, game_state: game.toString('base64') };

test.each<[string, Reply, object]>([
  ['whole', { body: whole }, { success: true, revision: 12, gameState: game, flightLog: log }],
  ['of an older server', { type: json, body: JSON.stringify({ ...older, flight_log: '' }) }, { revision: 4, gameState: game }],
  ['refused', { status: 404, type: json, body: '{"success":false}' }, { success: false }],
  ['a web page', { type: 'text/html', body: '<html>' }, { success: false }],
  ['no JSON', { type: json, body: '<html>' }, { success: false }],
  ['without a revision', { revision: '0', body: whole }, { success: false }],
  ['of a strange revision', { revision: '007', body: whole }, { success: false }],
  ['empty', { body: '' }, { success: false }],
  ['too long by one byte', { body: Buffer.concat([whole, Buffer.alloc(1)]) }, { success: false }],
  ['cut short', { body: whole.subarray(0, -1) }, { success: false }],
  ['with a log of 16 bytes', { body: packSaveForUpload(game, log.subarray(16)) }, { success: false }],
  ['with a game of 31 bytes', { body: packSaveForUpload(game.subarray(0, 31), null) }, { success: false }],
])('a downloaded save is accepted only if it is complete and has a valid revision (reply: %s)', async (_how, reply, result) => {
  expect(await client.downloadSaveFromCloud(authFor(await startServer(reply)), 1)).toMatchObject(result);
});

test("if the server doesn't answer, an upload returns a failure instead of rejecting its promise", async () => {
  error.mockClear();
  const auth = authFor('http://127.0.0.1:9');
  expect(await client.uploadSaveToCloud(auth, 1, game, log)).toEqual({ success: false });
  expect(await client.getCloudSaveStatus(auth, 1)).toBeNull();
  expect(await client.getMapTileKey(auth)).toBeNull();
  const texts = ['[cloudSave] upload failed', '[cloudSave] status check failed', '[map-key] status=error host=127.0.0.1:9'];
  expect(error.mock.calls.map(([text]) => text)).toEqual(texts);
});
