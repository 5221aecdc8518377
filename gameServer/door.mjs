/**
 * Where the game server of one player listens. His games know it by a secret, which lies where nobody else can read: at
 * any port that it once had, another player may listen by now.
 */
import { createHmac, randomBytes } from 'node:crypto';
import { chmodSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer, get } from 'node:http';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

/**
 * @typedef {object} Contact
 * @property {number} port
 * @property {string} secret
 */

const HOST = '127.0.0.1';
const usualPort = 47800;

/**
 * Holds for this port alone, so that nobody can have it answered by the right server.
 * @param {Contact} contact
 * @param {string} question
 */
const prove = ({ port, secret }, question) =>
  createHmac('sha256', `contact ${secret}`).update(`${port} ${question}`).digest('base64url');

/**
 * @param {Contact} contact
 * @returns {Promise<boolean>}
 */
const isRunning = (contact) =>
  new Promise((resolve) => {
    const expect = randomBytes(16).toString('base64url');
    const request = get({ host: HOST, port: contact.port, headers: { expect }, timeout: 5000 }, ({ headers }) => {
      resolve(headers.proof === prove(contact, expect));
      request.destroy();
    });
    request.once('timeout', () => request.destroy()).once('error', () => resolve(false));
  });

/**
 * @param {string} file
 * @returns {Contact | null}
 */
const readContact = (file) => {
  try {
    return JSON.parse(readFileSync(file, 'utf8'));
  } catch {
    // No game has run yet.
    return null;
  }
};

/**
 * @param {number} port
 * @returns {Promise<import('node:http').Server>}
 */
const listen = (port) =>
  new Promise((resolve, reject) => {
    const server = createServer();
    server.once('error', reject).listen(port, HOST, () => resolve(server));
  });

/** @type {(port: number) => Promise<import('node:http').Server>} */
const listenOnceFree = async (port) => {
  for (;;) {
    const server = await listen(port).catch(() => null);
    if (server) return server;
    await wait(200);
  }
};

/**
 * Gives the server, which listens but doesn't answer yet, once it is this program's turn. `tell` hears before where it is.
 * @param {string} folder
 * @param {(contact: Contact) => void} tell
 */
export const openDoor = async (folder, tell) => {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  // Earlier versions left it open to everybody.
  chmodSync(folder, 0o700);
  const contactFile = path.join(folder, 'contact');

  const take = async () => {
    const known = readContact(contactFile);
    if (known && (await isRunning(known))) {
      tell(known);
      // Another game of this player runs it. When that one ends, the world goes on here.
      return { server: await listenOnceFree(known.port), contact: known };
    }
    // Another player may have taken the port, or Windows keeps it for virtual machines.
    const server = await listen(usualPort).catch(() => listen(0));
    const { port } = /** @type {import('node:net').AddressInfo} */ (server.address());
    const contact = { port, secret: process.env.WL_DEV_SAVE_SECRET || randomBytes(32).toString('base64url') };
    writeFileSync(contactFile, JSON.stringify(contact), { mode: 0o600 });
    tell(contact);
    return { server, contact };
  };

  const { server, contact } = await take();
  server.on('checkExpectation', ({ headers }, response) => {
    response.writeHead(204, { proof: prove(contact, headers.expect ?? '') }).end();
  });
  return { server, secret: contact.secret };
};
