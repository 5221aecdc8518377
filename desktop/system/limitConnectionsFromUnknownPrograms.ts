import type { IncomingMessage, Server } from 'node:http';
import type { Socket } from 'node:net';

const mostStrangers = 500;

/**
 * Closes the oldest connections from unknown programs when there are more than 500. A connection is known once `isKnown` has
 * accepted a request on it. Without `isKnown`, none is. Any program on this computer can connect, and thousands of connections
 * would use up the game's file descriptors.
 */
export const limitConnectionsFromUnknownPrograms = (server: Server, isKnown?: (request: IncomingMessage) => boolean): void => {
  const strangers = new Set<Socket>();
  server.on('connection', (socket) => {
    socket.once('close', () => strangers.delete(socket));
    strangers.add(socket);
    const [oldest] = strangers;
    if (oldest && strangers.size > mostStrangers) strangers.delete(oldest.destroy());
  });
  // With a listener for `upgrade`, Node.js would neither answer such requests by itself, nor handle errors of their connections.
  if (!isKnown) return;
  for (const event of ['request', 'upgrade']) {
    server.on(event, (request: IncomingMessage) => {
      if (isKnown(request)) strangers.delete(request.socket);
    });
  }
};
