import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { createPlaytestBotNotesHandlers } from './notesWrittenByPlaytestBot.ts';

const notes = {
  schemaVersion: 4,
  iteration: 0,
  campaignStatus: '',
  runner: {},
  currentLongTermGoal: '',
  currentGoal: '',
  recentActions: [],
  suspicious: [],
  unknown: [],
  confirmedBugs: [],
  coverage: {},
  nextDecision: '',
  updatedAt: '',
};

const createQa = (changes = {}) => {
  const application = mkdtempSync(path.join(tmpdir(), 'qa-'));
  onTestFinished(() => rmSync(application, { recursive: true, force: true }));
  const handlers = createPlaytestBotNotesHandlers({ application, packaged: false, env: { WL_AUTOPLAY_QA: '1' }, ...changes });
  return {
    application,
    isEnabled: handlers['v1:autoplay-qa-enabled'],
    read: handlers['v1:autoplay-qa-read-state'],
    write: handlers['v1:autoplay-qa-record-state'],
  };
};

test('a program that plays the game by itself can store its notes, and read them again', async () => {
  const { read, write } = createQa();
  expect(await read()).toBeNull();
  expect(await write({ ...notes, extra: 1 })).toEqual({ ok: true });
  expect(await read()).toEqual({ ...notes, extra: 1 });
});

test.each([
  [{ ...notes, schemaVersion: 3 }, 'INVALID_QA_STATE'],
  [{ ...notes, iteration: 1.5 }, 'INVALID_QA_STATE'],
  [{ ...notes, currentGoal: 'x'.repeat(256 * 1024) }, 'QA_STATE_TOO_LARGE'],
])("a program that plays the game by itself can't store malformed or too large notes (case %#)", async (state, code) => {
  expect(await createQa().write(state)).toEqual({ ok: false, code });
});

test.each([{ packaged: true }, { env: { WL_AUTOPLAY_QA: 'true' } }])(
  "a program that plays the game by itself can't store notes in a packaged game, or without `WL_AUTOPLAY_QA=1` (settings: %o)",
  async (changes) => {
    const { application, isEnabled, read, write } = createQa(changes);
    expect([await isEnabled(), await read(), await write(notes)]).toEqual([false, null, { ok: false, code: 'QA_NOT_ENABLED' }]);
    expect(readdirSync(application)).toEqual([]);
  },
);
