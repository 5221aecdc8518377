import { once } from 'node:events';
import { appendFileSync, existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import Sqlite from 'better-sqlite3';
import { afterAll, expect, test } from 'vitest';
import { startTestGameServer } from '../../gameServer/testGameServer.ts';
import { createTestPlayer } from '../../gameServer/testPlayer.ts';
import { type Clock, createClockWithServerTime, systemClock } from '../clock.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { shortenPauses } from '../testClock.ts';
import { copyFolder } from '../testFolderCopier.ts';
import type { GameServerClientServices } from './gameServerClient.ts';
import { createOperationRetrier } from './retryPendingOperations.ts';
import { V1_MUTATIONS } from './serverCalls.ts';
import { type RequestFate, startFaultyWire } from './testFaultyWire.ts';
import { castPartialRetrySenders, createTestGameServerClient } from './testGameServerClient.ts';

/** For a long run: `WISHES=5000 npx vitest run main/serverLink/lostAnswers`. */
const wishCount = Number(process.env.WISHES ?? 300);
const atOnce = 3;

interface Wish {
  /** The amount of money. It identifies the wish, because no two wishes have the same amount. */
  readonly amount: number;
  readonly name: 'loanBorrow' | 'loanRepay';
  /** Whether the program sends the wish again by itself. */
  readonly isDurable: boolean;
}

const oneOf = <Value>(values: readonly Value[]): Value => values[Math.floor(Math.random() * values.length)] as Value;
const fates: readonly RequestFate[] = [
  ...Array<RequestFate>(14).fill('the whole reply'),
  'no reply',
  'no JSON',
  'another shape',
  'half a reply',
  'never sent',
  'refused for now',
  'silence',
];

const folder = mkdtempSync(path.join(tmpdir(), 'lost-answers-'));
afterAll(() => rmSync(folder, { recursive: true }));
const gameServer = await startTestGameServer({ folder: path.join(folder, 'server') });

test('the server books each wish exactly once, even if answers get lost and the program is killed', async () => {
  await createTestPlayer(gameServer).foundCompany();
  gameServer.switches.grant({ economy: { balance: 1e9, loan_amount: 1e8 } });
  const token = gameServer.signIn('tester');
  const played = createSaveWithSimulatedPage();

  const seen = { deaths: 0, fates: new Set<RequestFate>() };
  const mayDie = () => {
    if (Math.random() < 0.03) program.die();
  };
  /**
   * Functions that make the program give up waiting, one for each answer. When the test leaves a request unanswered, it can't
   * tell which function belongs to that request, so it calls them all.
   */
  const waitingForAnswers = new Set<() => void>();
  const wire = await startFaultyWire(
    gameServer.address,
    ({ headers }) => {
      // A killed run of the program still goes on in this process. Its requests are dropped here, because a program that was
      // really killed couldn't send any.
      if (headers['x-client-version'] !== program.name) return 'never sent';
      mayDie();
      const fate = oneOf(fates);
      seen.fates.add(fate);
      if (fate === 'silence') for (const giveUp of waitingForAnswers) giveUp();
      return fate;
    },
    mayDie,
  );

  /** Starts the program with the files that the earlier run has left on the disk. */
  const startProgram = (userData: string) => {
    const name = `run ${seen.deaths}`;
    const saveFile = path.join(userData, 'save.txt');
    const life = new AbortController();
    const { signal } = life;
    const live = () => {
      mayDie();
      signal.throwIfAborted();
    };
    const giveUpAfter: Clock['giveUpAfter'] = (_ms, giveUp) => {
      waitingForAnswers.add(giveUp);
      return () => void waitingForAnswers.delete(giveUp);
    };
    const services: Partial<GameServerClientServices> = {
      userData,
      workerBase: wire.address,
      currentSaveToken: () => token,
      getClientVersion: () => name,
      // The program's own pauses are 600 times shorter here.
      clock: createClockWithServerTime({ ...systemClock, after: shortenPauses(600), giveUpAfter }),
      applyMutation: (_path, body) => {
        live();
        appendFileSync(saveFile, `${(body as Wish).amount}\n`);
        live();
        return undefined;
      },
    };
    const server = createTestGameServerClient(services, played);
    const { requestJournal, pendingQueue, v1Caller, runDurableGameplayMutation } = server;

    const idOf = ({ name: call, amount }: Wish) => `${call}:${amount}`;
    const sendDurable = (operationId: string, wish: Wish) =>
      runDurableGameplayMutation({
        operationId,
        type: 'USED_MARKET_PURCHASE',
        accountId: 'account:7',
        payload: wish,
        mutationBody: { amount: wish.amount },
        send: ({ id, payload }) => v1Caller.mutate(payload.name, { amount: 0 }, id),
        finalize: live,
        localFailureCode: 'LOCAL_FAILURE',
      });
    const retryPendingOperations = createOperationRetrier({
      ...server.services,
      ...server,
      authorityStatus: () => ({ phase: 'READY' }),
      retrySenders: castPartialRetrySenders({ USED_MARKET_PURCHASE: ({ id, payload }) => sendDurable(id, payload as Wish) }),
      mendSave: async () => undefined,
      retryJournal: async () => undefined,
      getGameStateDb: () => played.gameState,
      notifyEmailAdded: () => undefined,
      pushToWindow: () => undefined,
    });

    return {
      name,
      userData,
      died: once(signal, 'abort'),
      die: () => {
        if (signal.aborted) return;
        seen.deaths += 1;
        const left = path.join(folder, `run-${seen.deaths}`);
        copyFolder(userData, left);
        program = startProgram(left);
        life.abort();
      },
      isDone: (wish: Wish) => {
        const saved = existsSync(saveFile) ? readFileSync(saveFile, 'utf8').split('\n') : [];
        const isOpen =
          pendingQueue.has(idOf(wish)) || requestJournal.findPending(V1_MUTATIONS[wish.name], idOf(wish), 'account:7');
        return saved.includes(String(wish.amount)) && !isOpen;
      },
      ask: async (wish: Wish) => {
        const id = idOf(wish);
        if (pendingQueue.has(id)) await retryPendingOperations();
        else if (wish.isDurable) await sendDurable(id, wish);
        else await v1Caller.mutate(wish.name, { amount: wish.amount }, id);
      },
      open: () => [...pendingQueue.all(), ...requestJournal.pending()],
    };
  };
  let program = startProgram(mkdtempSync(path.join(folder, 'run-0-')));

  const wishes = Array.from(
    { length: wishCount },
    (_, index): Wish => ({
      amount: index + 1,
      name: oneOf(['loanBorrow', 'loanRepay']),
      isDurable: Math.random() < 0.5,
    }),
  );
  const waiting = [...wishes];
  const play = async () => {
    for (let wish = waiting.shift(); wish; wish = waiting.shift()) {
      while (!program.isDone(wish)) {
        await Promise.race([program.died, program.ask(wish)]);
        // If the wish is on its way already, `ask` returns at once. Without a pause, this loop would then block everything else.
        await wait(1);
      }
    }
  };
  await Promise.all(Array.from({ length: atOnce }, play));
  await wire.close();

  const amounts = (rows: readonly unknown[]) => rows.map((amount) => Math.abs(Number(amount))).sort((a, b) => a - b);
  const books = new Sqlite(path.join(folder, 'server', 'server.db'), { readonly: true });
  const booked = books.prepare("SELECT amount FROM books WHERE reason IN ('LOAN', 'LOAN_REPAYMENT')").pluck().all();
  books.close();
  const ledger = played.flightLog.prepare('SELECT amount FROM transaction_log').pluck().all();
  const wished = wishes.map(({ amount }) => amount);
  expect(amounts(booked)).toEqual(wished);
  expect(amounts(ledger)).toEqual(wished);
  expect(program.open()).toEqual([]);
  expect(seen.deaths).toBeGreaterThan(wishCount / 30);
  expect([...seen.fates].sort()).toEqual([...new Set(fates)].sort());
});
