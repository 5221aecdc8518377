/** The loopback address on which everything is asked and answered. */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { isOwnRequest } from '../../rules/ownRequest.ts';
import type { Incoming, Outgoing } from './message.ts';

const HOST = '127.0.0.1';

interface HttpServer {
  readonly server: Server;
  /** Such as "http://127.0.0.1:4000", without a slash at its end. */
  readonly address: string;
  close(): Promise<void>;
}

const readBody = async (request: IncomingMessage): Promise<Buffer> => {
  const pieces: Buffer[] = [];
  for await (const piece of request) pieces.push(piece);
  return Buffer.concat(pieces);
};

const send = (response: ServerResponse, { status, headers, body }: Outgoing): void => {
  response.writeHead(status, { ...headers, 'content-length': Buffer.byteLength(body) }).end(body);
};

const listen = (): Promise<Server> =>
  new Promise((resolve, reject) => {
    const server = createServer();
    server.once('error', reject).listen(0, HOST, () => resolve(server));
  });

/** An answer of null cuts the connection. `given` listens already. */
export const startHttpServer = async (
  answer: (incoming: Incoming) => Promise<Outgoing | null>,
  given?: Server,
): Promise<HttpServer> => {
  const handle = async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    if (!isOwnRequest(request.headers)) return void response.writeHead(403).end();
    const { pathname, searchParams } = new URL(request.url ?? '/', `http://${HOST}`);
    const incoming = { method: request.method ?? '', path: pathname, query: searchParams, headers: request.headers };
    const outgoing = await answer({ ...incoming, body: await readBody(request) });
    if (outgoing) send(response, outgoing);
    else request.socket.destroy();
  };
  const server = given ?? (await listen());
  server.on('request', (request, response) => {
    handle(request, response).catch((error: unknown) => {
      // Mostly a client that went away in the middle of its own request.
      console.warn('[sandbox] request ended early:', error);
      request.socket.destroy();
    });
  });
  return {
    server,
    address: `http://${HOST}:${(server.address() as AddressInfo).port}`,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
};
