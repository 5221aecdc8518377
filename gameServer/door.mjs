/**
 * Where the game server of one player listens. Each of his games has one of its own, at a port that it keeps: only one answers,
 * the others pass on to it what their games ask, and take over when it ends. They know each other by a secret, which lies where
 * nobody else can read: at any port that a server once had, another player may listen by now.
 */
import { createHmac, randomBytes } from 'node:crypto';
import { chmodSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { connect } from 'node:net';
import path from 'node:path';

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
 * All his games sign by the same secret, whichever of their servers answers.
 * @param {string} file
 * @returns {Contact}
 */
const findContact = (file) => {
  const made = { port: 0, secret: randomBytes(32).toString('base64url') };
  try {
    writeFileSync(file, JSON.stringify(made), { mode: 0o600, flag: 'wx' });
    return made;
  } catch {
    return readContact(file) ?? made;
  }
};

/**
 * `tell` hears where this program's game finds its server, before anything is ready there.
 * @param {string} folder
 * @param {(contact: Contact) => void} tell
 */
export const openDoor = async (folder, tell) => {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  // Earlier versions left it open to everybody.
  chmodSync(folder, 0o700);
  const contactFile = path.join(folder, 'contact');
  const known = findContact(contactFile);
  const running = await speakWith(known);
  running?.destroy();

  // Another player may have taken the port, or Windows keeps it for virtual machines.
  const server = running ? await listen(0) : await listen(usualPort).catch(() => listen(0));
  const { port } = /** @type {import('node:net').AddressInfo} */ (server.address());
  const own = { port, secret: (!running && process.env.WL_DEV_SAVE_SECRET) || known.secret };
  server.on('checkExpectation', ({ headers }, response) => {
    response.writeHead(204, { proof: prove(own, headers.expect ?? '') }).end();
  });

  /** @type {'elsewhere' | 'here soon' | 'here'} */
  let answered = running ? 'elsewhere' : 'here soon';
  /** @type {Socket[]} */
  const waiting = [];
  /** @type {() => void} */
  let takeOver = () => undefined;
  const answer = server.listeners('connection');
  const receive = async (/** @type {Socket} */ socket) => {
    if (answered === 'elsewhere') {
      const contact = readContact(contactFile);
      const other = contact && contact.port !== port ? await speakWith(contact) : null;
      if (other) return join(socket, other);
      // Several may have found out at once.
      if (answered === 'elsewhere') {
        answered = 'here soon';
        takeOver();
      }
    }
    if (answered === 'here') for (const listener of answer) listener.call(server, socket);
    else waiting.push(socket);
  };
  const receiveWaiting = () => {
    for (const socket of waiting.splice(0)) void receive(socket);
  };
  server.removeAllListeners('connection').on('connection', (socket) => {
    // Its game may go away before it is answered.
    socket.on('error', () => socket.destroy());
    void receive(socket);
  });
  tell(own);
  return {
    server,
    secret: own.secret,
    /** No other server answers, as far as anybody knows. */
    isTurn: () =>
      new Promise((/** @type {(value?: undefined) => void} */ resolve) => {
        takeOver = resolve;
        if (answered !== 'elsewhere') resolve();
      }),
    /** This one does from now on: the others find it. */
    open: () => {
      answered = 'here';
      writeFileSync(contactFile, JSON.stringify(own), { mode: 0o600 });
      receiveWaiting();
    },
    /** There is another one all the same, which was too busy to say so. */
    giveWay: () => {
      answered = 'elsewhere';
      receiveWaiting();
    },
  };
};
