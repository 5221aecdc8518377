/** Runs beside the tests: test files that open a browser begin one after the other, as soon as enough cores are free. */
import { createServer, type Socket } from 'node:net';
import { cpus } from 'node:os';
import type { TestProject } from 'vitest/node';

declare module 'vitest' {
  interface ProvidedContext {
    /**
     * The port to which a test file connects to ask for its turn. The turn begins when the test file receives the first byte, and
     * ends when the connection is closed.
     */
    readonly browserTurns: number;
  }
}

/** How many cores must be free for a turn: the browser, the game's main process and the test use them. */
export const coresPerBrowserTest = 2;
/** The wait between two turns. It is long enough to see how many cores the test file that has just begun needs. */
const pauseMs = 2000;

export const startBrowserTestQueue = async (countFreeCores = createCoreCounter(), pause = pauseMs) => {
  const waiting = new Set<Socket>();
  const running = new Set<Socket>();
  const beginNext = () => {
    const [next] = waiting;
    if (!next) return;
    waiting.delete(next);
    running.add(next.setNoDelay());
    next.write('!');
  };
  // However busy other programs keep the computer, one test file always runs.
  const keepGoing = () => {
    if (running.size === 0) beginNext();
  };
  const server = createServer((line) => {
    waiting.add(line);
    keepGoing();
    // The connection of a killed test fails with an error, which can be ignored: `close` ends the turn in any case.
    line.resume().on('error', () => undefined);
    line.on('close', () => {
      waiting.delete(line);
      running.delete(line);
      keepGoing();
    });
  });
  const timer = setInterval(() => {
    if (countFreeCores() >= coresPerBrowserTest) beginNext();
  }, pause);
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  return {
    port: Number(Object(server.address()).port),
    end: () => {
      clearInterval(timer);
      server.close();
    },
  };
};

/** Returns a function that tells how many processor cores were idle, on average, since its last call. */
const createCoreCounter = () => {
  const read = () => ({ at: performance.now(), idle: cpus().reduce((sum, { times }) => sum + times.idle, 0) });
  let last = read();
  return () => {
    const before = last;
    last = read();
    return (last.idle - before.idle) / (last.at - before.at);
  };
};

export default async ({ provide }: TestProject) => {
  const { port, end } = await startBrowserTestQueue();
  provide('browserTurns', port);
  return end;
};
