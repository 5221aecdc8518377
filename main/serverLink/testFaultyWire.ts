/** For tests: stands between the program and the server, and loses, damages or refuses some requests and replies. */
import http from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';

/** For each kind of fault, turns the server's reply into what the program receives. Null means that the connection is cut. */
const spoiled = {
  'the whole reply': (reply: string) => reply,
  'no reply': () => null,
  'no JSON': () => '<html>Welcome to our hotel. Please log in.</html>',
  'another shape': (reply: string) => reply.replace('"economy"', '"weather"'),
  'half a reply': (reply: string) => reply.slice(0, reply.length / 2),
} as const;

export type RequestFate = keyof typeof spoiled | 'never sent' | 'refused for now' | 'silence';

interface FaultyWire {
  readonly address: string;
  close(): Promise<void>;
}

/** `decide` chooses what happens to a request before the server sees it. `watch` is called when the server has answered it. */
export const startFaultyWire = async (
  server: string,
  decide: (request: http.IncomingMessage) => RequestFate,
  watch: (request: http.IncomingMessage) => void = () => undefined,
): Promise<FaultyWire> => {
  const wire = http.createServer(async (request, response) => {
    const body = await text(request);
    const fate = decide(request);
    if (fate === 'silence') return;
    if (fate === 'never sent') return void request.socket.destroy();
    if (fate === 'refused for now') {
      const error = { code: 'UNAVAILABLE', message: 'later', retryable: true };
      return void response.writeHead(503).end(JSON.stringify({ success: false, error }));
    }
    const { authorization = '', 'x-request-id': requestId = '' } = request.headers;
    const answered = await fetch(server + request.url, {
      method: request.method,
      headers: { authorization, 'x-request-id': String(requestId), 'content-type': 'application/json' },
      ...(request.method === 'POST' && { body }),
    });
    const reply = await answered.text();
    watch(request);
    const sent = spoiled[fate](reply);
    if (sent === null) return void request.socket.destroy();
    const replayed = answered.headers.get('x-idempotent-replay');
    response.writeHead(answered.status, {
      'content-length': Buffer.byteLength(fate === 'half a reply' ? reply : sent),
      ...(replayed && { 'x-idempotent-replay': replayed }),
    });
    response.write(sent, () => (fate === 'half a reply' ? request.socket.destroy() : response.end()));
  });
  await new Promise<void>((resolve) => wire.listen(0, '127.0.0.1', resolve));
  return {
    address: `http://127.0.0.1:${(wire.address() as AddressInfo).port}`,
    close: () => {
      wire.closeAllConnections();
      return new Promise((resolve) => wire.close(() => resolve()));
    },
  };
};
