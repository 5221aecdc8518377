import type { AddressInfo, Server } from 'node:net';

/** Lets the server listen on a free port that only this computer can reach, and returns the port. */
export const listenLocally = async (server: Server): Promise<number> => {
  try {
    await new Promise<void>((resolve, reject) => {
      server.once('error', reject).listen(0, '127.0.0.1', resolve);
    });
    return (server.address() as AddressInfo).port;
  } catch (cause) {
    throw new Error('PORT_REFUSED', { cause });
  }
};
