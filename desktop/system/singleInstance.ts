/**
 * Lets one program run for each user-data folder. The lock is a transaction held open on a small
 * database file: the operating system ends it with the process, however that dies. A later start
 * tells the first one over a loopback port, which stands with a secret in a file that only this user
 * can read.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { accessSync, constants, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import Database from 'better-sqlite3';
import { limitStrangers } from './limitStrangers.ts';
import { listenLocally } from './listenLocally.ts';
import { notWritable } from './notWritable.ts';

interface SingleInstanceLock {
  /** True for the one running program. A later start gets false once the first has heard of it. */
  take(onSecondStart: () => void): Promise<boolean>;
  release(): void;
}

// The first program may still be starting, or be busy or on its way out, on a computer that is busy too.
const patienceMs = 20_000;
const answerWithinMs = 1000;

/** Tells one start from another. */
const START_HEADER = 'x-start';

// An open transaction whose handle nobody refers to any more would end with the next garbage collection.
const heldLocks = new Set<Database.Database>();

export const createSingleInstanceLock = (userDataFolder: string): SingleInstanceLock => {
  const lockFile = path.join(userDataFolder, 'instance.lock');
  const contactFile = path.join(userDataFolder, 'instance.contact');
  let release = (): void => undefined;

  const take = async (onSecondStart: () => void): Promise<boolean> => {
    const start = randomUUID();
    const giveUpAt = performance.now() + patienceMs;
    do {
      const lock = tryLock(lockFile);
      if (lock) {
        heldLocks.add(lock);
        const server = await listen(contactFile, onSecondStart);
        release = () => {
          release = () => undefined;
          rmSync(contactFile, { force: true });
          server.close();
          server.closeAllConnections();
          lock.close();
          heldLocks.delete(lock);
        };
        return true;
      }
      if (await tellHolder(contactFile, start)) return false;
      // Two starts can refuse each other; an uneven pause parts them.
      await wait(30 + Math.random() * 50);
    } while (performance.now() < giveUpAt);
    return false;
  };

  return { take, release: () => release() };
};

const tryLock = (file: string): Database.Database | null => {
  let database: Database.Database | undefined;
  try {
    // What the player does is nobody else's business on a shared computer.
    mkdirSync(path.dirname(file), { recursive: true, mode: 0o700 });
    database = new Database(file, { timeout: 0 });
    // On a file that can't be written SQLite grants the transaction without locking anything.
    accessSync(file, constants.W_OK);
    database.exec('BEGIN EXCLUSIVE');
    return database;
  } catch (cause) {
    database?.close();
    if (cause instanceof Database.SqliteError && cause.code === 'SQLITE_BUSY') return null;
    throw notWritable(file, cause);
  }
};

const listen = async (contactFile: string, onSecondStart: () => void): Promise<Server> => {
  const secret = randomBytes(32).toString('hex');
  // A start that got no answer in time says the same again.
  const heard = new Set<unknown>();
  const server = createServer(({ headers }, response) => {
    const known = headers.authorization === secret;
    response.writeHead(known ? 204 : 403, { connection: 'close' }).end();
    if (!known || heard.has(headers[START_HEADER])) return;
    heard.add(headers[START_HEADER]);
    onSecondStart();
  });
  limitStrangers(server, () => false);
  const port = await listenLocally(server);
  server.unref();
  try {
    writeFileSync(contactFile, `${port} ${secret}`, { mode: 0o600 });
  } catch (cause) {
    throw notWritable(contactFile, cause);
  }
  return server;
};

const tellHolder = async (contactFile: string, start: string): Promise<boolean> => {
  try {
    const [port, secret = ''] = readFileSync(contactFile, 'utf8').split(' ');
    const signal = AbortSignal.timeout(answerWithinMs);
    const answer = await fetch(`http://127.0.0.1:${port}/`, {
      headers: { authorization: secret, [START_HEADER]: start },
      signal,
    });
    return answer.status === 204;
  } catch {
    // Not written yet, or left behind by a program that was killed: the caller tries again.
    return false;
  }
};
