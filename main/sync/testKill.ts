/** For tests: what kills a program that runs within the test. Its line is cut, and the next one starts on a copy of its disk. */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { buffer } from 'node:stream/consumers';
import { onTestFinished } from 'vitest';
import { createMemoryMachine, type MemoryMachine } from '../../desktop/memory/memoryDesktop.ts';
import { keepAliveTimeoutBuffer } from '../../gameServer/transport/httpServer.ts';
import { copyFolder } from '../testCopyFolder.ts';

/** What is on the disk at this moment: all that a killed program leaves. */
export const copyMachine = (from: MemoryMachine): MemoryMachine => {
  const copy = createMemoryMachine();
  copyFolder(from.folders.userData, copy.folders.userData);
  return { ...copy, credentialStore: from.credentialStore };
};

/** Stands between the program and the game server, and tells of each call before and after it is answered. */
export const startLine = async (serverAddress: string, onMoment: (path: string) => void) => {
  const underWay = new Set<Promise<unknown>>();
  const server = createServer({ keepAliveTimeoutBuffer }, async (request, response) => {
    const { method = 'GET', url = '', headers } = request;
    const body = await buffer(request).catch(() => null);
    // The program has broken off.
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
    // The server has cut the connection, and so does the line.
    if (!answered) return void request.socket.destroy();
    const { answer, bytes } = answered;
    onMoment(url);
    const passed = [...answer.headers].filter(
      ([name]) => !/^(content-encoding|content-length|transfer-encoding|connection)$/.test(name),
    );
    response.writeHead(answer.status, Object.fromEntries(passed)).end(bytes);
  });
  // No test with a line depends on the news of other players.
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
    /** Ends when the server has done all that has reached it by now, whether somebody still waits for the answer or not. */
    whenDone: () => Promise.all(underWay),
  };
};
