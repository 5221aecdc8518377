/** Runs beside the tests: those that open a browser begin one after the other, as fast as this computer has cores free for them. */
import { createServer, type Socket } from 'node:net';
import { cpus } from 'node:os';
import type { TestProject } from 'vitest/node';

declare module 'vitest' {
  interface ProvidedContext {
    /** The port at which a test file asks for its turn. The first byte begins it, the end of the line ends it. */
    readonly browserTurns: number;
  }
}

/** For the browser, the game's main process and the test that drives them. */
export const coresForTurn = 2;
/** By then the turn before has shown what it takes. */
const pauseMs = 2000;

export const startBrowserTurns = async (countFreeCores = createCoreCounter(), pause = pauseMs) => {
  const waiting = new Set<Socket>();
  const running = new Set<Socket>();
  const beginNext = () => {
    const [next] = waiting;
    if (!next) return;
    waiting.delete(next);
    running.add(next.setNoDelay());
    next.write('!');
  };
  // However busy others keep the computer, one is always at work.
  const keepGoing = () => {
    if (running.size === 0) beginNext();
  };
  const server = createServer((line) => {
    waiting.add(line);
    keepGoing();
    // A test that is killed gives its turn back too.
    line.resume().on('error', () => undefined);
    line.on('close', () => {
      waiting.delete(line);
      running.delete(line);
      keepGoing();
    });
  });
  const timer = setInterval(() => {
    if (countFreeCores() >= coresForTurn) beginNext();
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

/** Gives how many cores nobody has used since it was asked before. */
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
  const { port, end } = await startBrowserTurns();
  provide('browserTurns', port);
  return end;
};
