/**
 * Serves the window's page on a local port: its files, other sources such as map tiles, and its messages. Each request needs a
 * cookie with the secret of this launch, which only the window has. Only the first page, which the browser loads before it has
 * the cookie, is open to every program.
 */
import { randomBytes } from 'node:crypto';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import { text } from 'node:stream/consumers';
import { pipeline } from 'node:stream/promises';
import type { ReadableStream } from 'node:stream/web';
import type { WebSocket, WebSocketServer } from 'ws';
import type { SchemeHandler } from '../desktop.ts';
import { pageAddressShownAsTitle, pageOrigin } from '../page/origin.ts';
import type { PageMessenger, TextConnection } from '../pageMessenger.ts';
import { limitConnectionsFromUnknownPrograms } from '../system/limitConnectionsFromUnknownPrograms.ts';
import { listenLocally } from '../system/listenLocally.ts';
import { serveFile } from '../system/serveFile.ts';

interface FirstPage {
  /** Returns the first page. Called only once. */
  readonly html: () => Promise<string>;
  /** The file with the window's icon. */
  readonly icon: string;
  /** Serves the page's files. Those that `html` mentions are open to any program. */
  readonly files?: SchemeHandler;
}

interface ServedPage {
  readonly schemes: ReadonlyMap<string, SchemeHandler>;
  readonly link: PageMessenger;
}

export interface PageServer {
  readonly port: number;
  readonly cookie: { readonly name: string; readonly value: string };
  /** Resolves when the browser has painted the first page. */
  readonly shown: Promise<void>;
  /** To be called when the main process can answer. Until then the window gets only its first page. */
  serve(page: ServedPage): void;
  /** To be called while the browser is starting. Prepares in advance what the first requests need, which takes 60 ms. */
  warmUp(): void;
  /** Stops answering requests. The connections for messages are closed by their `PageMessenger`. */
  close(): void;
}

const pageHost = new URL(pageOrigin).host;
const cookieName = 'launch';

// Allows the page everything except opening other windows, since those would look like a browser.
const pagePolicy = {
  'content-security-policy': 'sandbox allow-scripts allow-same-origin allow-forms allow-modals allow-downloads',
};

export const startPageServer = async (first: FirstPage): Promise<PageServer> => {
  const secret = randomBytes(32).toString('base64url');
  let served: ServedPage | undefined;
  let tellShown = (): void => undefined;
  const shown = new Promise<void>((resolve) => {
    tellShown = resolve;
  });
  let html: Promise<string> | undefined;
  const readFirstPage = () => {
    html ??= first.html();
    return html;
  };
  let sockets: Promise<WebSocketServer> | undefined;
  const openSockets = () => {
    sockets ??= import('ws').then((ws) => new ws.WebSocketServer({ noServer: true }));
    return sockets;
  };

  /** Answers a request that needs no secret. Returns false when it needs one. */
  const respondToAnybody = async (request: IncomingMessage, response: ServerResponse): Promise<boolean> => {
    const path = request.url;
    const asked = `${request.method} http://${request.headers.host}${path}`;
    if (asked === `GET ${pageAddressShownAsTitle}`) {
      response.writeHead(302, { location: `${pageOrigin}/` }).end();
    } else if (asked === `GET ${pageOrigin}/favicon.ico`) {
      await sendResponse(await serveFile(first.icon, toRequest(request, pageOrigin)), response);
    } else if (asked === `GET ${pageOrigin}/` && !served) {
      const headers = { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' };
      response.writeHead(200, { ...headers, ...pagePolicy }).end(await readFirstPage());
    } else if (asked === `POST ${pageOrigin}/-/shown`) {
      response.writeHead(204).end();
      tellShown();
    } else if (first.files && path && asked === `GET ${pageOrigin}${path}` && (await readFirstPage()).includes(`"${path}"`)) {
      await sendResponse(await first.files(toRequest(request, toSchemeAddress(path))), response);
    } else return false;
    return true;
  };

  const respond = async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    if (await respondToAnybody(request, response)) return;
    const refusal = findRefusal(request, secret);
    const path = request.url ?? '';
    if (refusal) {
      logRefusal(refusal, request);
      response.writeHead(403).end();
    } else if (!served) {
      response.writeHead(404).end();
    } else if (path === '/-/sync' && request.method === 'POST') {
      response.end(served.link.answerSync(await text(request)));
    } else if (request.method !== 'GET' && request.method !== 'HEAD') {
      response.writeHead(405).end();
    } else {
      const address = toSchemeAddress(path);
      const handler = served.schemes.get(new URL(address).protocol.slice(0, -1));
      if (handler) await sendResponse(await handler(toRequest(request, address)), response);
      else response.writeHead(404).end();
    }
  };

  const server = createServer(async (request, response) => {
    try {
      await respond(request, response);
    } catch (error) {
      // If the page is gone, for example by a reload, it no longer waits for this answer.
      if (request.destroyed && response.destroyed) return;
      console.error(`[window] ${request.method} ${request.url} failed:`, error);
      if (!response.headersSent) response.writeHead(500);
      response.end();
    }
  });
  limitConnectionsFromUnknownPrograms(server, (request) => findRefusal(request, secret) === null);
  // Idle connections stay open: a blocking call that arrives just when its connection is closed would fail.
  server.keepAliveTimeout = 0;
  server.on('upgrade', async (request, socket, head) => {
    // A broken connection ends by itself. But without this listener, its error would end the game.
    socket.on('error', () => undefined);
    const refusal = findRefusal(request, secret) ?? (request.url === '/-/messages' && served ? null : 'address');
    if (refusal) {
      logRefusal(refusal, request);
      socket.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n');
      return;
    }
    (await openSockets()).handleUpgrade(request, socket, head, (webSocket) => served?.link.attachLine(toLine(webSocket)));
  });
  const port = await listenLocally(server);

  return {
    port,
    cookie: { name: cookieName, value: secret },
    shown,
    serve: (page) => {
      served = page;
    },
    warmUp: () => {
      openSockets();
      readFirstPage();
    },
    close: () => {
      server.close();
      server.closeAllConnections();
    },
  };
};

/** Returns what is wrong with a request, or null when the request is allowed. */
const findRefusal = ({ headers, url }: IncomingMessage, secret: string): string | null => {
  if (headers.host !== pageHost) return 'host';
  if (headers.origin !== undefined && headers.origin !== pageOrigin) return 'origin';
  if (!headers.cookie?.split('; ').includes(`${cookieName}=${secret}`)) return 'secret';
  return url?.startsWith('/') ? null : 'address';
};

const logRefusal = (refusal: string, { method, url, headers }: IncomingMessage): void => {
  const asked = `${method} ${url} from ${headers.origin ?? 'no page'}`;
  // Control characters are removed: any program can send them, and a terminal would obey them.
  console.warn(`[window] Refused for its ${refusal}: ${asked.replace(/\p{Cc}/gu, '')}`);
};

/**
 * Turns a request's path into an address: "/-/NAME/HOST/PATH" stands for "NAME://HOST/PATH", and every other path for one of the
 * page's own files.
 */
const toSchemeAddress = (path: string): string => {
  const [, name, rest] = /^\/-\/([a-z][a-z0-9-]*)\/(.*)$/.exec(path) ?? [];
  return name === undefined ? `app://index.html${path}` : `${name}://${rest}`;
};

const toRequest = ({ method, headers }: IncomingMessage, address: string): Request => {
  // The cookie with the secret isn't passed on.
  const { cookie: _cookie, connection: _connection, host: _host, ...others } = headers;
  return new Request(address, { method, headers: others as Record<string, string> });
};

const sendResponse = async ({ status, headers, body }: Response, response: ServerResponse): Promise<void> => {
  response.setHeaders(headers).writeHead(status, pagePolicy);
  if (body) await pipeline(Readable.fromWeb(body as ReadableStream), response);
  else response.end();
};

const toLine = (socket: WebSocket): TextConnection => {
  socket.on('error', () => undefined);
  return {
    send: (message) => socket.send(message),
    close: () => socket.terminate(),
    onText: (listener) => socket.on('message', (data) => listener(data.toString())),
    onClose: (listener) => socket.on('close', listener),
  };
};
