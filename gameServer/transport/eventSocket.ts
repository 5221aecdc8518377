/** Sends events to the players, and receives their messages, over connections that stay open. */
import { randomUUID } from 'node:crypto';
import type { Server } from 'node:http';
import { type WebSocket, WebSocketServer } from 'ws';
import type { ServerClock } from '../clockAndRandomNumbers.ts';
import type { Account } from '../store/accounts.ts';

interface EventSocketServices {
  readonly clock: ServerClock;
  /** Returns the account that belongs to the token in the `authorization` header, or null. */
  readonly identify: (authorization: string | undefined) => Account | null;
  readonly isOffline: () => boolean;
  /** Called with each message from a player. */
  readonly receive: (peer: PlayerConnection, frame: unknown) => void;
  readonly leave: (peer: PlayerConnection) => void;
}

/** One connection of a player. After connecting again, a player can have two connections for a while. */
export interface PlayerConnection {
  readonly account: Account;
  send(frame: object): void;
}

export const createEventSocket = ({ clock, identify, isOffline, receive, leave }: EventSocketServices) => {
  const sockets = new WebSocketServer({ noServer: true });

  const open = (socket: WebSocket, account: Account): void => {
    const peer: PlayerConnection = { account, send: (frame) => socket.send(JSON.stringify(frame)) };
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
        // Without this listener, the error of a caller who hangs up would end the server.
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
