/** Receives all requests over HTTP, at an address that only this computer can reach. */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo, Socket } from 'node:net';
import { isSameOriginRequest } from '../../rules/sameOriginRequest.ts';
import type { IncomingRequest, OutgoingResponse } from './httpRequestAndResponse.ts';

const HOST = '127.0.0.1';

/** An HTTP server, and the address at which clients reach it. */
export interface ServerWithAddress {
  readonly server: Server;
  /** Such as "http://127.0.0.1:4000", without a slash at its end. */
  readonly address: string;
}

/**
 * A quiet connection stays open this many milliseconds longer than the client is told. Otherwise a busy server could close it
 * just when a request arrives.
 */
export const keepAliveTimeoutBuffer = 60_000;

interface HttpServer extends ServerWithAddress {
  close(): Promise<void>;
}

/** Bytes. Signed-in players can send larger requests than strangers, because they upload backups of their saves. */
const LARGEST_BODY = 256 * 2 ** 20;
const LARGEST_BODY_OF_STRANGERS = 64 * 2 ** 10;

/**
 * The highest number of open connections that no signed-in player has used yet. If there are more, the oldest is closed. Anybody
 * on this computer can connect, and thousands of connections would use up the files that the system lets the server open.
 */
const MOST_STRANGERS = 500;

/**
 * Returns null as soon as the body is longer than `longest`. Otherwise any program on this computer could fill the server's
 * memory.
 */
const readBody = async (request: IncomingMessage, longest: number): Promise<Buffer | null> => {
  const pieces: Buffer[] = [];
  let length = 0;
  for await (const piece of request) {
    length += piece.length;
    if (length > longest) return null;
    pieces.push(piece);
  }
  return Buffer.concat(pieces);
};

const send = (response: ServerResponse, { status, headers, body }: OutgoingResponse): void => {
  response.writeHead(status, { ...headers, 'content-length': Buffer.byteLength(body) }).end(body);
};

const openListener = (): Promise<ServerWithAddress> =>
  new Promise((resolve, reject) => {
    const server = createServer();
    const tell = () => resolve({ server, address: `http://${HOST}:${(server.address() as AddressInfo).port}` });
    server.once('error', reject).listen(0, HOST, tell);
  });

interface HttpServices {
  /** Returns the answer, or null to cut the connection. */
  answer(incoming: IncomingRequest): Promise<OutgoingResponse | null>;
  /** Whether the sender is signed in, which means that the `authorization` header contains a valid token. */
  isKnown(authorization: string | undefined): boolean;
}

export const startHttpServer = async ({ answer, isKnown }: HttpServices, listener?: ServerWithAddress): Promise<HttpServer> => {
  const handle = async (request: IncomingMessage, response: ServerResponse, socket: Socket): Promise<void> => {
    if (!isSameOriginRequest(request.headers)) return void response.writeHead(403).end();
    const { pathname, searchParams } = new URL(request.url ?? '/', `http://${HOST}`);
    const incoming = { method: request.method ?? '', path: pathname, query: searchParams, headers: request.headers };
    const longest = isKnown(request.headers.authorization) ? LARGEST_BODY : LARGEST_BODY_OF_STRANGERS;
    const body = await readBody(request, longest);
    const outgoing = body && (await answer({ ...incoming, body }));
    if (outgoing) send(response, outgoing);
    else socket.destroy();
  };
  const { server, address } = listener ?? (await openListener());
  server.keepAliveTimeoutBuffer = keepAliveTimeoutBuffer;
  const strangers = new Set<Socket>();
  server.on('connection', (socket) => {
    socket.once('close', () => strangers.delete(socket));
    strangers.add(socket);
    const [oldest] = strangers;
    if (oldest && strangers.size > MOST_STRANGERS) strangers.delete(oldest.destroy());
  });
  for (const event of ['request', 'upgrade']) {
    server.on(event, ({ headers, socket }: IncomingMessage) => {
      if (isKnown(headers.authorization)) strangers.delete(socket);
    });
  }
  server.on('request', (request, response) => {
    // The socket is kept here, because a request that is broken off loses its `socket`.
    const { socket } = request;
    handle(request, response, socket).catch((error: unknown) => {
      // In most cases, the client has gone away in the middle of its request.
      console.warn('[sandbox] request ended early:', error);
      socket.destroy();
    });
  });
  return {
    server,
    address,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
};
