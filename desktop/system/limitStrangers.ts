import type { IncomingMessage, Server } from 'node:http';
import type { Socket } from 'node:net';

const mostStrangers = 500;

/**
 * Closes the oldest connections on which nobody known has asked anything, once there are too many. Anybody on this computer can
 * connect, and thousands of connections would use up the files that the system lets the game open.
 */
export const limitStrangers = (server: Server, isKnown: (request: IncomingMessage) => boolean): void => {
  const strangers = new Set<Socket>();
  server.on('connection', (socket) => {
    socket.once('close', () => strangers.delete(socket));
    strangers.add(socket);
    const [oldest] = strangers;
    if (oldest && strangers.size > mostStrangers) strangers.delete(oldest.destroy());
  });
  for (const event of ['request', 'upgrade']) {
    server.on(event, (request: IncomingMessage) => {
      if (isKnown(request)) strangers.delete(request.socket);
    });
  }
};
