/** What the server tells its players without being asked. */
import { randomUUID } from 'node:crypto';
import type { Server } from 'node:http';
import { type WebSocket, WebSocketServer } from 'ws';
import type { ServerClock } from '../clock.ts';
import type { Account } from '../store/accounts.ts';

interface EventSocketServices {
  readonly clock: ServerClock;
  /** The account that the header names, or null. */
  readonly identify: (authorization: string | undefined) => Account | null;
  readonly isOffline: () => boolean;
  /** A frame from a player. */
  readonly receive: (peer: Peer, frame: unknown) => void;
  readonly leave: (peer: Peer) => void;
}

/** One connection. A player who connects anew may have two for a while. */
export interface Peer {
  readonly account: Account;
  send(frame: object): void;
}

export const createEventSocket = ({ clock, identify, isOffline, receive, leave }: EventSocketServices) => {
  const sockets = new WebSocketServer({ noServer: true });

  const open = (socket: WebSocket, account: Account): void => {
    const peer: Peer = { account, send: (frame) => socket.send(JSON.stringify(frame)) };
    socket.on('message', (data) => {
      try {
        receive(peer, JSON.parse(String(data)));
      } catch (error) {
        console.warn('[sandbox] frame refused:', error);
      }
    });
    socket.on('close', () => leave(peer));
    socket.on('error', (error) => console.warn('[sandbox] event socket:', error));
  };

  return {
    listen: (server: Server): void =>
      void server.on('upgrade', (request, stream, head) => {
        // Without a listener, a stranger who hangs up would end the server.
        stream.on('error', () => undefined);
        if (isOffline()) {
          stream.destroy();
          return;
        }
        const account = request.url === '/v1/events' ? identify(request.headers.authorization) : null;
        if (account) sockets.handleUpgrade(request, stream, head, (socket) => open(socket, account));
        else stream.end('HTTP/1.1 401 Unauthorized\r\n\r\n');
      }),
    announce: (type: string, payload: unknown): void => {
      const occurred_at = new Date(clock.now()).toISOString();
      const event = JSON.stringify({ schema_version: 1, event_id: randomUUID(), occurred_at, type, payload: payload ?? null });
      for (const socket of sockets.clients) socket.send(event);
    },
    cut: (): void => {
      for (const socket of sockets.clients) socket.terminate();
    },
  };
};

export type EventSocket = ReturnType<typeof createEventSocket>;
