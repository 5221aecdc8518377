/** For tests: kills a program that runs within the test. Its connection is cut, and the next program gets a copy of its disk. */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { buffer } from 'node:stream/consumers';
import { onTestFinished } from 'vitest';
import { createSimulatedComputer, type SimulatedComputer } from '../../desktop/simulated/simulatedDesktop.ts';
import { keepAliveTimeoutBuffer } from '../../gameServer/transport/httpServer.ts';
import { copyFolder } from '../testFolderCopier.ts';

/** Copies the disk as it is at this moment, which is all that a killed program leaves. */
export const copySimulatedComputer = (from: SimulatedComputer): SimulatedComputer => {
  const copy = createSimulatedComputer();
  copyFolder(from.folders.userData, copy.folders.userData);
  return { ...copy, credentialStore: from.credentialStore };
};

/** Starts a server that passes on the program's calls to the game server. `onMoment` is called before and after each answer. */
export const startProxyServer = async (serverAddress: string, onMoment: (path: string) => void) => {
  const underWay = new Set<Promise<unknown>>();
  const server = createServer({ keepAliveTimeoutBuffer }, async (request, response) => {
    const { method = 'GET', url = '', headers } = request;
    const body = await buffer(request).catch(() => null);
    // If the program has broken off its request, there is nothing to pass on.
    if (!body) return;
    onMoment(url);
    const answering = fetch(serverAddress + url, {
      method,
      redirect: 'manual',
      headers: Object.entries(headers).filter(
        (one): one is [string, string] => !/^(host|connection|content-length)$/.test(one[0]),
      ),
      ...(method === 'POST' && { body: new Uint8Array(body) }),
    })
      .then(async (answer) => ({ answer, bytes: new Uint8Array(await answer.arrayBuffer()) }))
      .catch(() => null);
    underWay.add(answering);
    const answered = await answering;
    underWay.delete(answering);
    // If the game server has cut the connection, the one to the program is cut as well.
    if (!answered) return void request.socket.destroy();
    const { answer, bytes } = answered;
    onMoment(url);
    const passed = [...answer.headers].filter(
      ([name]) => !/^(content-encoding|content-length|transfer-encoding|connection)$/.test(name),
    );
    response.writeHead(answer.status, Object.fromEntries(passed)).end(bytes);
  });
  // Refuses web sockets. They only bring news, which no test of this kind needs.
  server.on('upgrade', (_, socket) => socket.destroy());
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const cut = () => {
    server.close();
    server.closeAllConnections();
  };
  onTestFinished(cut);
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    cut,
    /**
     * The promise resolves when the game server has processed all requests that have reached it, even if nobody awaits the
     * answers.
     */
    whenDone: () => Promise.all(underWay),
  };
};
