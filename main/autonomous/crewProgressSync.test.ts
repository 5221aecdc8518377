import { expect, test, vi } from 'vitest';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import { createSilentDiagnostics } from '../diagnostics/testDiagnostics.ts';
import { createSaveWithSimulatedPage } from '../shell/testSaveWithSimulatedPage.ts';
import { AI_SERVER_CHECKPOINT_INTERVAL_MS, createCrewProgressSync } from './crewProgressSync.ts';

const unreachable: V1Result = { ok: false, status: 0, code: 'NETWORK_ERROR', retryable: true };
/** The server's answer: the crew of mission "s1" has flown for 900 seconds. */
const resumed: V1Result = { ok: true, data: { sessions: [{ session_id: 's1', anchor_elapsed_sec: 900 }] }, replayed: false };

/** Creates three missions: one has taken longer than planned, one has no planned time, and one is unknown to the server. */
const createProgress = (answers: readonly V1Result[] = [], { isSignedIn = true, isFlying = true } = {}) => {
  const { gameState: db, requestContext, clock, read } = createSaveWithSimulatedPage();
  if (isFlying) {
    const insert = db.prepare(
      `INSERT INTO ai_missions (server_session_id, elapsed_sec, total_sec, aircraft_own_id, status, pilot_hired_id, aircraft_id,
         from_icao, to_icao, mission_type, distance_nm, reward, cruise_speed_kts, started_at)
       VALUES (?, ?, ?, ?, 'ACTIVE', 1, 'SP001', 'RKSI', 'RKSS', 'PAX', 20, 1, 100, '')`,
    );
    for (const row of [
      ['s1', 4000, 3600, 1],
      ['s2', 50, 0, 2],
      [null, 60, 100, 3],
    ])
      insert.run(...row);
  }
  const query = vi.fn(async (_name: string, _body: object, _options?: object) => answers[query.mock.calls.length - 1] ?? resumed);
  const state = { isShuttingDown: false };
  const progress = createCrewProgressSync({
    save: { getGameStateDb: () => db },
    v1Caller: { query: query as never },
    requestContext,
    ownership: { ownsCanonicalSave: () => true },
    currentSaveToken: () => (isSignedIn ? 'token' : null),
    isShuttingDown: () => state.isShuttingDown,
    diagnostics: createSilentDiagnostics(),
    clock,
  });
  const isGateOpen = () => Promise.race([progress.handlers['v1:ai-runtime-gate'](), Promise.resolve(false)]);
  const readProgress = () => read("SELECT elapsed_sec FROM ai_missions WHERE server_session_id = 's1'");
  return { ...progress, query, clock, requestContext, state, isGateOpen, readProgress };
};

test('when the game starts, hired crews continue from the flying time that the server has confirmed', async () => {
  const { rebaseAiSessionsOnce, query, clock, isGateOpen, readProgress, stopCheckpoints } = createProgress();
  expect(await isGateOpen()).toBe(false);
  expect(await Promise.all([rebaseAiSessionsOnce(), rebaseAiSessionsOnce()])).toEqual([true, true]);
  expect(await rebaseAiSessionsOnce()).toBe(true);
  expect(query).toHaveBeenCalledOnce();
  expect(readProgress()).toEqual([{ elapsed_sec: 900 }]);
  expect(await isGateOpen()).toBe(true);

  await clock.advance(AI_SERVER_CHECKPOINT_INTERVAL_MS * 2);
  expect(query.mock.calls.slice(1).map(([name]) => name)).toEqual(['aiCommitProgress', 'aiCommitProgress']);
  stopCheckpoints();
  await clock.advance(AI_SERVER_CHECKPOINT_INTERVAL_MS);
  expect(query).toHaveBeenCalledTimes(3);
});

test.each([
  ['succeeds', [unreachable, resumed], true],
  ['fails', [unreachable, unreachable], false],
])(
  'when the game starts, hired crews continue their flights only after the server has confirmed their progress (the second attempt %s)',
  async (_what, answers, isReady) => {
    const { rebaseAiSessionsOnce, query, clock, isGateOpen } = createProgress(answers);
    const rebased = rebaseAiSessionsOnce();
    await clock.advance(1499);
    expect(query).toHaveBeenCalledOnce();
    await clock.advance(1);
    expect(await rebased).toBe(isReady);
    expect(await isGateOpen()).toBe(isReady);
  },
);

test.each(['the player signs out', 'the program ends'])(
  "if the player signs out or the program ends while the server is asked for the crews' progress, the save keeps the old progress (case: %s)",
  async (what) => {
    const { rebaseAiSessionsOnce, requestContext, state, readProgress, isGateOpen } = createProgress();
    const rebased = rebaseAiSessionsOnce();
    if (what === 'the program ends') state.isShuttingDown = true;
    else requestContext.invalidate();
    expect(await rebased).toBe(false);
    expect(readProgress()).toEqual([{ elapsed_sec: 4000 }]);
    expect(await isGateOpen()).toBe(false);
  },
);

test.each([true, false])(
  "the server isn't asked for the crews' progress while nobody is signed in (crews in the air: %s)",
  async (isFlying) => {
    const { rebaseAiSessionsOnce, query, handlers } = createProgress([], { isSignedIn: false, isFlying });
    expect(await rebaseAiSessionsOnce()).toBe(!isFlying);
    expect(await handlers['v1:ai-commit-progress']()).toBeNull();
    expect(query).not.toHaveBeenCalled();
  },
);

test('when the game ends, the flying time that it reports for a hired crew is never longer than planned', async () => {
  const { saveAiSnapshots, query } = createProgress([unreachable]);
  await saveAiSnapshots();
  const sessions = [
    { session_id: 's1', claimed_elapsed_sec: 3600 },
    { session_id: 's2', claimed_elapsed_sec: 50 },
  ];
  expect(query).toHaveBeenCalledExactlyOnceWith('aiCommitProgress', { sessions }, { timeoutMs: 5000 });
});
