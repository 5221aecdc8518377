/**
 * Lets only one program run for each user-data folder. The lock is an open transaction on a small database file. The operating
 * system ends the transaction with the process, even when the process is killed. A later start of the program reports to the
 * first program over a local port. The port and a secret are in a file that only this user can read.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { accessSync, constants, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import Database from 'better-sqlite3';
import { limitConnectionsFromUnknownPrograms } from './limitConnectionsFromUnknownPrograms.ts';
import { listenLocally } from './listenLocally.ts';
import { makeFileAccessible } from './makeFileAccessible.ts';
import { notWritableError } from './notWritableError.ts';

interface SingleInstanceLock {
  /**
   * Returns true for the first program. For a later program, tells the first one of the new start if possible, and returns false.
   */
  take(onSecondStart: () => void): Promise<boolean>;
  release(): void;
}

// How long a later start tries to reach the first program, which might be starting, ending or busy.
const patienceMs = 20_000;
const answerWithinMs = 1000;

/** The request header with the id of a start. By this id, the first program recognises a start that reports itself again. */
const START_HEADER = 'x-start';

// Keeps a reference to each open transaction. Without one, the garbage collector would end it.
const heldLocks = new Set<Database.Database>();

export const createSingleInstanceLock = (userDataFolder: string): SingleInstanceLock => {
  const lockFile = path.join(userDataFolder, 'instance.lock');
  const contactFile = path.join(userDataFolder, 'instance.contact');
  let release = (): void => undefined;

  const take = async (onSecondStart: () => void): Promise<boolean> => {
    const start = randomUUID();
    const giveUpAt = performance.now() + patienceMs;
    for (const file of [lockFile, contactFile]) makeFileAccessible(file);
    do {
      const lock = tryLock(lockFile);
      if (lock) {
        heldLocks.add(lock);
        const server = await listen(contactFile, onSecondStart);
        release = () => {
          release = () => undefined;
          try {
            rmSync(contactFile, { force: true });
          } catch {
            // On Windows, another program might have the file open. The next start overwrites it.
          }
          server.close();
          server.closeAllConnections();
          lock.close();
          heldLocks.delete(lock);
        };
        return true;
      }
      if (await tellHolder(contactFile, start)) return false;
      // Two starts that retry at the same moments could block each other again and again. A random pause prevents that.
      await wait(30 + Math.random() * 50);
    } while (performance.now() < giveUpAt);
    return false;
  };

  return { take, release: () => release() };
};

const tryLock = (file: string): Database.Database | null => {
  let database: Database.Database | undefined;
  try {
    // On a shared computer, other users must not read the player's files.
    mkdirSync(path.dirname(file), { recursive: true, mode: 0o700 });
    database = new Database(file, { timeout: 0 });
    // On a read-only file, SQLite begins the transaction, but locks nothing.
    accessSync(file, constants.W_OK);
    database.exec('BEGIN EXCLUSIVE');
    return database;
  } catch (cause) {
    database?.close();
    if (cause instanceof Database.SqliteError && cause.code === 'SQLITE_BUSY') return null;
    throw notWritableError(file, cause);
  }
};

const listen = async (contactFile: string, onSecondStart: () => void): Promise<Server> => {
  const secret = randomBytes(32).toString('hex');
  // The ids of the starts that were reported already. A start reports itself again when it got no answer in time.
  const heard = new Set<unknown>();
  const server = createServer(({ headers }, response) => {
    const known = headers.authorization === secret;
    response.writeHead(known ? 204 : 403, { connection: 'close' }).end();
    if (!known || heard.has(headers[START_HEADER])) return;
    heard.add(headers[START_HEADER]);
    onSecondStart();
  });
  limitConnectionsFromUnknownPrograms(server);
  const port = await listenLocally(server);
  server.unref();
  try {
    writeFileSync(contactFile, `${port} ${secret}`, { mode: 0o600 });
  } catch (cause) {
    throw notWritableError(contactFile, cause);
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
    // If the file isn't written yet, or is left from a program that has ended, the caller tries again.
    return false;
  }
};
