import { once } from 'node:events';
import { Agent, createServer, get } from 'node:http';
import { connect } from 'node:net';
import { expect, onTestFinished, test } from 'vitest';
import { limitConnectionsFromUnknownPrograms } from './limitConnectionsFromUnknownPrograms.ts';
import { listenLocally } from './listenLocally.ts';

test("when unknown programs open too many connections, the oldest ones are closed, but a known program's connection stays open", async () => {
  const server = createServer((_, response) => response.end());
  limitConnectionsFromUnknownPrograms(server, ({ headers }) => headers.authorization === 'known');
  const port = await listenLocally(server);
  const agent = new Agent({ keepAlive: true, maxSockets: 1 });
  const ask = async () => {
    const request = get({ port, agent, headers: { authorization: 'known' } });
    (await once(request, 'response'))[0].resume();
    return request.reusedSocket;
  };
  await ask();
  const strangers = Array.from({ length: 600 }, () => connect(port, '127.0.0.1').on('error', () => undefined));
  onTestFinished(() => {
    for (const one of [agent, ...strangers]) one.destroy();
    server.close();
  });
  await once(strangers[0] as (typeof strangers)[0], 'close');
  await expect.poll(() => strangers.filter(({ closed }) => closed).length).toBe(100);
  expect(await ask()).toBe(true);
});

test('a server that knows no program also answers a request for another protocol', async () => {
  const server = createServer((_, response) => response.end());
  limitConnectionsFromUnknownPrograms(server);
  const request = get({ port: await listenLocally(server), headers: { connection: 'upgrade', upgrade: 'websocket' } });
  onTestFinished(() => void server.close());
  (await once(request, 'response'))[0].resume();
});
