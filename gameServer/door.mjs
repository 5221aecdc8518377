/**
 * Where the game server of one player listens. Each of his games has one of its own, at a port that it keeps: only the first
 * answers, the others pass on to it what their games ask, and take over when it ends. They know each other by a secret, which
 * lies where nobody else can read: at any port that a server once had, another player may listen by now.
 */
import { createHmac, randomBytes } from 'node:crypto';
import { chmodSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { connect } from 'node:net';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

/**
 * @typedef {object} Contact
 * @property {number} port
 * @property {string} secret
 */

/** @typedef {import('node:net').Socket} Socket */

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
 * A connection on which the server there has proved that it is this player's, or null. What was proved on another connection
 * says nothing: the port may have changed hands.
 * @param {Contact} contact
 * @returns {Promise<Socket | null>}
 */
const speakWith = (contact) =>
  new Promise((resolve) => {
    const question = randomBytes(16).toString('base64url');
    const socket = connect(contact.port, HOST);
    const giveUp = () => {
      socket.destroy();
      resolve(null);
    };
    let answer = '';
    const listen = (/** @type {Buffer} */ piece) => {
      answer += piece.toString('latin1');
      if (!answer.includes('\r\n\r\n')) return void (answer.length > 10_000 && giveUp());
      if (/^proof: (\S+)/im.exec(answer)?.[1] !== prove(contact, question)) return giveUp();
      socket.off('data', listen).off('close', giveUp).off('timeout', giveUp).setTimeout(0).pause();
      resolve(socket);
    };
    socket.on('error', giveUp).on('close', giveUp).on('timeout', giveUp).on('data', listen).setTimeout(5000);
    socket.write(`GET / HTTP/1.1\r\nhost: ${HOST}:${contact.port}\r\nexpect: ${question}\r\n\r\n`);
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
 * Of several servers that take over at once, the last one to say so does.
 * @param {string} file
 * @param {Contact} contact
 */
const claim = async (file, contact) => {
  writeFileSync(file, JSON.stringify(contact), { mode: 0o600 });
  await wait(100);
  return readContact(file)?.port === contact.port;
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

/**
 * @param {Socket} one
 * @param {Socket} other
 */
const join = (one, other) => {
  for (const [from, to] of [
    [one, other],
    [other, one],
  ])
    from?.on('close', () => to?.destroy()).pipe(/** @type {Socket} */ (to));
};

/**
 * Passes everything on to the server that answers now. Over when there is none any more: whoever asked then is answered here.
 * @param {import('node:http').Server} server
 * @param {string} contactFile
 * @param {Contact} own
 * @returns {Promise<void>}
 */
const passOn = (server, contactFile, own) =>
  new Promise((resolve) => {
    const answerHere = server.listeners('connection');
    /** @type {Promise<boolean> | null} */
    let claiming = null;
    const receive = async (/** @type {Socket} */ socket) => {
      // Its game went away in the middle of a question.
      socket.on('error', () => socket.destroy());
      for (;;) {
        const contact = readContact(contactFile);
        const other = contact && contact.port !== own.port ? await speakWith(contact) : null;
        if (other) return join(socket, other);
        claiming ??= claim(contactFile, own);
        if (await claiming) break;
        claiming = null;
      }
      if (server.listeners('connection').includes(receive)) {
        server.removeAllListeners('connection');
        for (const listener of answerHere) server.on('connection', /** @type {(socket: Socket) => void} */ (listener));
        resolve();
      }
      for (const listener of answerHere) listener.call(server, socket);
    };
    server.removeAllListeners('connection').on('connection', receive);
  });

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
  const known = readContact(contactFile);
  const running = known && (await speakWith(known));
  running?.destroy();

  // Another player may have taken the port, or Windows keeps it for virtual machines.
  const server = running ? await listen(0) : await listen(usualPort).catch(() => listen(0));
  const { port } = /** @type {import('node:net').AddressInfo} */ (server.address());
  // All his games sign by the same one, whichever of their servers answers.
  const secret = (!running && process.env.WL_DEV_SAVE_SECRET) || known?.secret || randomBytes(32).toString('base64url');
  const own = { port, secret };
  server.on('checkExpectation', ({ headers }, response) => {
    response.writeHead(204, { proof: prove(own, headers.expect ?? '') }).end();
  });
  if (!running) writeFileSync(contactFile, JSON.stringify(own), { mode: 0o600 });
  tell(own);
  if (running) await passOn(server, contactFile, own);
  return { server, secret };
};
