/**
 * For tests: starts a game server with `const gameServer = await startTestGameServer()`. The server ends after the test that has
 * started it. If no test has started it, it ends after the last test of the file.
 */
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, onTestFinished, TestRunner } from 'vitest';
import { parseServerTimeMs, type ServerMs } from '../rules/times.ts';
import { type GameServer, type GameServerOptions, startGameServer } from './startGameServer.ts';

export interface TestGameServer extends GameServer {
  /** The server's time. */
  readonly now: () => ServerMs;
  /** Ends the server, and starts it again at the same address. Faults that a test has ordered are forgotten. */
  restart(meanwhile?: () => void): Promise<void>;
  /** Runs `ask`. Until it has ended, every answer to a request at this path gets lost. */
  loseAnswers<End>(path: string, ask: () => End | Promise<End>): Promise<End>;
}

export const startTestGameServer = async (options: Partial<GameServerOptions> = {}): Promise<TestGameServer> => {
  const folder = mkdtempSync(path.join(tmpdir(), 'sandbox-'));
  const everyStart = { folder, survivesPowerCut: false, saveSecret: 'secret', ...options };
  let running = await startGameServer(everyStart);
  const { address, gameSettings, switches } = running;
  const now = () => parseServerTimeMs(switches.clock({}).now);
  const atTheEnd = TestRunner.getCurrentTest() ? onTestFinished : afterAll;
  atTheEnd(async () => {
    await running.close();
    rmSync(folder, { recursive: true });
  });
  return {
    address,
    gameSettings,
    switches,
    now,
    signIn: (googleSub) => running.signIn(googleSub),
    change: (googleSub, work) => running.change(googleSub, work),
    close: () => running.close(),
    loseAnswers: async (path, ask) => {
      switches.drop({ path, count: 1000 });
      const end = await ask();
      switches.calm({});
      return end;
    },
    restart: async (meanwhile = () => undefined) => {
      const aheadMs = now() - Date.now();
      await running.close();
      meanwhile();
      const { port, hostname } = new URL(address);
      const server = createServer().listen(Number(port), hostname);
      await once(server, 'listening');
      running = await startGameServer({ ...everyStart, listener: { server, address } });
      Object.assign(switches, running.switches);
      switches.clock({ advance_sec: aheadMs / 1000 });
    },
  };
};
