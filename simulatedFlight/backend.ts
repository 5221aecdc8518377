/**
 * Takes the place of the backend, the program through which the game speaks with the simulator. The game connects to its
 * WebSocket, and players choose flights on its web page. Tests start a backend with `startBackend`, and then a flight with
 * `startFlight`.
 */
import { createServer, type IncomingMessage, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import path from 'node:path';
import { type WebSocket, WebSocketServer } from 'ws';
import { createReferenceQueries } from '../reference/referenceQueries.ts';
import { isSameOriginRequest } from '../rules/sameOriginRequest.ts';
import { describeAirportLikeSimulator } from './describeAirportLikeSimulator.ts';
import { createFlightRequestHandler } from './flightRequestHandler.ts';
import { type BackendMessage, readGameMessage } from './messages.ts';
import { createSimulator } from './simulator.ts';
import { resumeStoredFlight, storeFlight } from './storeAndResumeFlight.ts';

const HOST = '127.0.0.1';
const KEEP_EVERY_MS = 1000;

interface BackendOptions {
  /** The preferred port. If it is taken, or if none is given, the backend uses any free port. */
  readonly port?: number;
  /** Where the flight is stored, so that a new backend can resume it. */
  readonly folder: string;
  /** The key that each request must contain. Null, for tests, lets everybody in. */
  readonly key: string | null;
}

export interface Backend {
  /** Such as "http://127.0.0.1:8790/#key". */
  readonly address: string;
  close(): Promise<void>;
}

const listen = (server: Server, port: number): Promise<number> =>
  new Promise((resolve, reject) => {
    server.once('error', reject).listen(port, HOST, () => {
      server.off('error', reject);
      resolve((server.address() as AddressInfo).port);
    });
  });

export const startBackend = async ({ port = 0, folder, key }: BackendOptions): Promise<Backend> => {
  const server = createServer();
  const ownPort = await listen(server, port).catch((error: unknown) => {
    // On Windows, `EACCES` means that the port is reserved for virtual machines.
    if (!['EADDRINUSE', 'EACCES'].includes(Object(error).code)) throw error;
    return listen(server, 0);
  });
  const reference = createReferenceQueries(path.join(import.meta.dirname, '../DB'));
  const send = (socket: WebSocket, message: BackendMessage) => socket.send(JSON.stringify(message));
  const simulator = createSimulator(
    (message) => {
      for (const socket of sockets.clients) if (socket.readyState === socket.OPEN) send(socket, message);
    },
    resumeStoredFlight(reference, folder),
  );
  let keeping: ReturnType<typeof setInterval> | undefined;
  const keep = () => {
    if (storeFlight(simulator.session, folder)) return;
    clearInterval(keeping);
    keeping = undefined;
  };
  const goOnKeeping = () => {
    if (keeping) return;
    keeping = setInterval(keep, KEEP_EVERY_MS);
    // The flight is stored at once, so that it survives even if the backend is killed soon after.
    keep();
  };
  goOnKeeping();
  // Any request can start a flight, which must then be stored regularly.
  server.on('request', (_, response) => response.on('finish', goOnKeeping));
  const isPlayer = ({ headers }: IncomingMessage): boolean =>
    isSameOriginRequest(headers) && (key === null || headers.authorization === key);
  server.on('request', createFlightRequestHandler(reference, simulator, isPlayer));
  const sockets = new WebSocketServer({
    server,
    verifyClient: ({ req }: { readonly req: IncomingMessage }) => isPlayer(req),
  });

  sockets.on('connection', (socket) => {
    socket.on('error', (error) => console.warn('[backend] connection lost:', error));
    for (const message of simulator.greet()) send(socket, message);
    socket.on('message', (data) => {
      const message = readGameMessage(String(data));
      if (message?.type === 'setPollRate') simulator.setPollRate(message.value);
      if (message?.type !== 'airportFacilityRequest') return;
      const { requestId, icao } = message;
      const airport = reference.airports.getByIcao(icao);
      const answer = airport
        ? { ok: true as const, facility: describeAirportLikeSimulator(airport) }
        : { ok: false as const, reason: 'not-found' };
      send(socket, { type: 'airportFacilityResult', data: { requestId, ...answer } });
    });
  });

  return {
    address: `http://${HOST}:${ownPort}${key === null ? '' : `/#${key}`}`,
    close: async () => {
      keep();
      simulator.stop();
      for (const socket of sockets.clients) socket.terminate();
      await new Promise((resolve) => {
        server.close(resolve);
        server.closeAllConnections();
      });
      clearInterval(keeping);
      reference.close();
    },
  };
};
