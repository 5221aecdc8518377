/**
 * Serves the window's page on a loopback port: its files, the other schemes and its messages. Only the
 * window itself gets them: it alone has the secret of this launch, in a cookie. The page that the browser
 * begins with, before it has the secret, is for anybody.
 */
import { randomBytes } from 'node:crypto';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import { text } from 'node:stream/consumers';
import { pipeline } from 'node:stream/promises';
import type { ReadableStream } from 'node:stream/web';
import type { WebSocket, WebSocketServer } from 'ws';
import type { SchemeHandler } from '../desktop.ts';
import { frontDoor, pageOrigin } from '../page/origin.ts';
import type { PageLink, TextLine } from '../pageLink.ts';
import { fileResponse } from '../system/fileResponse.ts';
import { limitStrangers } from '../system/limitStrangers.ts';
import { listenLocally } from '../system/listenLocally.ts';

interface FirstPage {
  /** Asked once. */
  readonly html: () => Promise<string>;
  /** The file with the window's icon. */
  readonly icon: string;
  /** Those that its markup names are for anybody too. */
  readonly files?: SchemeHandler;
}

interface ServedPage {
  readonly schemes: ReadonlyMap<string, SchemeHandler>;
  readonly link: PageLink;
}

export interface PageServer {
  readonly port: number;
  readonly cookie: { readonly name: string; readonly value: string };
  /** The browser has painted the first page. */
  readonly shown: Promise<void>;
  /** From here on the window gets its own page when it loads again. */
  serve(page: ServedPage): void;
  /** Loads what the first requests need. Node.js takes 60 ms for it, which the browser's own start leaves free. */
  warmUp(): void;
  /** The lines for messages end with their link. */
  close(): void;
}

const pageHost = new URL(pageOrigin).host;
const cookieName = 'launch';

// The page may do everything but open windows, which would show the browser.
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

  /** False when the request is for nothing that anybody may have. */
  const respondToAnybody = async (request: IncomingMessage, response: ServerResponse): Promise<boolean> => {
    const path = request.url;
    const asked = `${request.method} http://${request.headers.host}${path}`;
    if (asked === `GET ${frontDoor}`) {
      response.writeHead(302, { location: `${pageOrigin}/` }).end();
    } else if (asked === `GET ${pageOrigin}/favicon.ico`) {
      await sendResponse(await fileResponse(first.icon, toRequest(request, pageOrigin)), response);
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
      // The page went away in the middle, by a reload for one: nobody waits for this answer.
      if (request.destroyed && response.destroyed) return;
      console.error(`[window] ${request.method} ${request.url} failed:`, error);
      if (!response.headersSent) response.writeHead(500);
      response.end();
    }
  });
  limitStrangers(server, (request) => findRefusal(request, secret) === null);
  // A blocking call fails when its connection is closed just before it arrives.
  server.keepAliveTimeout = 0;
  server.on('upgrade', async (request, socket, head) => {
    // A broken line is told by its end.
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

/** What is wrong with a request, or null. */
const findRefusal = ({ headers, url }: IncomingMessage, secret: string): string | null => {
  if (headers.host !== pageHost) return 'host';
  if (headers.origin !== undefined && headers.origin !== pageOrigin) return 'origin';
  if (!headers.cookie?.split('; ').includes(`${cookieName}=${secret}`)) return 'secret';
  return url?.startsWith('/') ? null : 'address';
};

const logRefusal = (refusal: string, { method, url, headers }: IncomingMessage): void => {
  const asked = `${method} ${url} from ${headers.origin ?? 'no page'}`;
  // Anybody can send them, and a terminal obeys some.
  console.warn(`[window] Refused for its ${refusal}: ${asked.replace(/\p{Cc}/gu, '')}`);
};

/** "/-/NAME/HOST/PATH" stands for "NAME://HOST/PATH", every other path for one of the page's own files. */
const toSchemeAddress = (path: string): string => {
  const [, name, rest] = /^\/-\/([a-z][a-z0-9-]*)\/(.*)$/.exec(path) ?? [];
  return name === undefined ? `app://index.html${path}` : `${name}://${rest}`;
};

const toRequest = ({ method, headers }: IncomingMessage, address: string): Request => {
  // The secret goes no further.
  const { cookie: _cookie, connection: _connection, host: _host, ...others } = headers;
  return new Request(address, { method, headers: others as Record<string, string> });
};

const sendResponse = async ({ status, headers, body }: Response, response: ServerResponse): Promise<void> => {
  response.setHeaders(headers).writeHead(status, pagePolicy);
  if (body) await pipeline(Readable.fromWeb(body as ReadableStream), response);
  else response.end();
};

const toLine = (socket: WebSocket): TextLine => {
  socket.on('error', () => undefined);
  return {
    send: (message) => socket.send(message),
    close: () => socket.terminate(),
    onText: (listener) => socket.on('message', (data) => listener(data.toString())),
    onClose: (listener) => socket.on('close', listener),
  };
};
