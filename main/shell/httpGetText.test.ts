import { createServer, type RequestListener, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, expect, test } from 'vitest';
import { httpGetText } from './httpGetText.ts';

let server: Server | undefined;

const serve = async (answer: RequestListener): Promise<string> => {
  const started = createServer(answer);
  server = started;
  await new Promise<void>((listening) => started.listen(0, '127.0.0.1', listening));
  return `http://127.0.0.1:${(started.address() as AddressInfo).port}/`;
};

afterEach(() => {
  server?.closeAllConnections();
  server?.close();
});

test('a character that arrives in two pieces is whole in the downloaded text', async () => {
  const text = Buffer.from('김포공항 RKSS 27010KT');
  const address = await serve((_request, reply) => {
    reply.write(text.subarray(0, 4));
    setTimeout(() => reply.end(text.subarray(4)), 20);
  });
  expect(await httpGetText(address)).toBe('김포공항 RKSS 27010KT');
});

// A time limit that no test reaches, in milliseconds.
const hours = 10_000_000;
const moment = 150;
test.each<[string, RequestListener, string, timeLimitMs?: number]>([
  ['a redirection', (_request, reply) => reply.writeHead(301, { Location: '/elsewhere' }).end(), 'HTTP_STATUS:301'],
  ['a missing page', (_request, reply) => reply.writeHead(404).end('gone'), 'HTTP_STATUS:404'],
  ['a server that sends nothing', () => undefined, 'HTTP_REQUEST_TIMEOUT', moment],
  ['a server that stops in the middle', (_request, reply) => reply.write('half'), 'HTTP_REQUEST_TIMEOUT', moment],
  [
    'a connection that ends in the middle',
    (_request, reply) => {
      reply.writeHead(200, { 'Content-Length': 100 }).write('half', () => reply.destroy());
    },
    'HTTP_RESPONSE_ABORTED',
  ],
])(
  "the download of a text fails if the text doesn't arrive completely (cause: %s)",
  async (_name, answer, message, timeLimitMs = hours) => {
    await expect(httpGetText(await serve(answer), timeLimitMs)).rejects.toThrow(message);
  },
);

test('the download of an endless text fails as soon as the text is too long', async () => {
  const piece = Buffer.alloc(1024 * 1024, ' ');
  const address = await serve((_request, reply) => {
    const send = (): void => {
      if (!reply.destroyed) reply.write(piece, () => setImmediate(send));
    };
    send();
  });
  await expect(httpGetText(address, hours)).rejects.toThrow('HTTP_RESPONSE_ABORTED');
});

test('a refused connection and an invalid address make a download fail with different error codes', async () => {
  const address = await serve(() => undefined);
  await new Promise((closed) => server?.close(closed));
  await expect(httpGetText(address)).rejects.toMatchObject({ code: 'ECONNREFUSED' });
  await expect(httpGetText('no address')).rejects.toMatchObject({ code: 'ERR_INVALID_URL' });
});

test('the connection is closed when a download takes too long', async () => {
  let closed: Promise<void> | undefined;
  const address = await serve((request) => {
    closed = new Promise((resolve) => request.socket.on('close', () => resolve()));
  });
  await expect(httpGetText(address, 50)).rejects.toMatchObject({ code: 'ETIMEDOUT' });
  await closed;
});
