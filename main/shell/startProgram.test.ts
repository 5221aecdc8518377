import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  createSimulatedComputer,
  createSimulatedDesktop,
  type SimulatedDesktopOptions,
} from '../../desktop/simulated/simulatedDesktop.ts';
import { FileUnavailableError } from '../fileUnavailableError.ts';
import { cipherSettings, createSaveCipher } from '../save/saveCipher.ts';
import { createAuthStorage } from '../serverLink/signIn/authStorage.ts';
import { createManualClock } from '../testClock.ts';
import { startProgram } from './startProgram.ts';
// This import loads the program before the tests start. On a busy computer, loading it within a test could exceed the time limit.
import './runProgram.ts';

const warn = vi.spyOn(console, 'warn');
const error = vi.spyOn(console, 'error');
const log = vi.spyOn(console, 'log');
let machine = createSimulatedComputer();

beforeEach(() => {
  for (const output of [log, warn, error]) output.mockReset().mockReturnValue(undefined);
  machine = createSimulatedComputer();
  const bundle = path.join(machine.folders.application, 'dist', 'main');
  mkdirSync(bundle, { recursive: true });
  writeFileSync(path.join(bundle, 'bridge.js'), '// bridge');
});
afterEach(() => machine.remove());

type Replaced = Readonly<Record<string, () => unknown>>;

/** Skips the steps that concern the simulator, so that the tests don't touch a real simulator on this computer. */
const withoutSimulator: Replaced = {
  'index the aircraft installed in the simulator': () => undefined,
  'start the simulator backend': () => undefined,
  'connect the window to the simulator backend': () => undefined,
};

/** Starts the program, with some of its steps replaced. */
const start = async (replaced: Replaced = {}, options: SimulatedDesktopOptions = {}) => {
  const desktop = createSimulatedDesktop({ machine, ...options });
  const clock = createManualClock();
  const steps: string[] = [];
  const program = await startProgram(desktop, {
    args: [],
    env: {},
    clock,
    runStep: ({ name, run }) => {
      steps.push(name);
      return ({ ...withoutSimulator, ...replaced }[name] ?? run)();
    },
  });
  const window = desktop.windows[0];
  /** Lets the page answer when it is asked to save its mission. */
  const answerCheckpoints = (saved?: boolean) =>
    window?.page.on('app:mission-checkpoint-request', (id) => window.page.send('app:mission-checkpoint-complete', [id, saved]));
  return { desktop, clock, steps, program, window, answerCheckpoints };
};

/** Stores a sign-in for the next start of the program. */
const signIn = () => {
  const { secrets } = createSimulatedDesktop({ machine });
  const file = path.join(machine.folders.userData, 'auth.dat');
  createAuthStorage(file, secrets, createSaveCipher(cipherSettings)).save({ google_sub: 'g', email: '', save_token: 't' });
};

/** Returns the expected steps that have run, in the order in which they ran. */
const among = (steps: readonly string[], expected: readonly string[]) => steps.filter((name) => expected.includes(name));

test('the save is opened before the window, and sealed after everything that uses it has stopped', async () => {
  const { desktop, clock, steps, window, answerCheckpoints } = await start();
  const startOrder = [
    'take the single-instance lock',
    'apply the user-data folder override',
    'prepare the save folder',
    'open the game state',
    'open the window',
    'check deliveries every 30 s',
  ];
  expect(among(steps, startOrder)).toEqual(startOrder);
  expect(desktop.exitCodes).toEqual([]);

  steps.length = 0;
  answerCheckpoints();
  window?.closeByPlayer();
  await clock.advance(0);
  const endOrder = [
    'ask the page to save its mission',
    'upload the cloud save',
    'stop retrying durable operations',
    'stop checking deliveries',
    'destroy the window',
    'send the progress of autonomous missions',
    'seal the save',
  ];
  expect(among(steps, endOrder)).toEqual(endOrder);
  expect(window?.destroyed).toBe(true);
  expect(readdirSync(path.join(machine.folders.userData, 'save'))).toEqual(['flight_log.wldb', 'game_state.wldb']);
  expect(desktop.exitCodes).toEqual([0]);
});

test('a second start of the game ends at once, and brings the first window to the front', async () => {
  const { window } = await start();
  Object.assign(window ?? {}, { minimised: true, focused: false });

  const second = await start();

  expect(second.desktop.exitCodes).toEqual([0]);
  expect(second.desktop.windows).toEqual([]);
  expect(second.steps.at(-1)).toBe('take the single-instance lock');
  expect(log).toHaveBeenCalledWith('[app] 이미 실행 중인 인스턴스가 있어 종료합니다');
  expect(window).toMatchObject({ minimised: false, focused: true });
});

test.each([
  ['signed out', () => undefined, []],
  ['signed in', signIn, ['upload starts']],
])('when the game ends, only a signed-in player is told of a cloud upload (player: %s)', async (_name, prepare, heardByPage) => {
  prepare();
  const { desktop, clock, window, answerCheckpoints } = await start();
  const heard: string[] = [];
  window?.page.on('cloudSave:quit-upload-start', () => heard.push('upload starts'));
  answerCheckpoints();
  window?.closeByPlayer();
  await clock.advance(0);
  expect(heard).toEqual(heardByPage);
  expect(desktop.exitCodes).toEqual([0]);
});

test('when the game ends, it waits at most 1.5 s for the page to save the mission', async () => {
  const { desktop, clock, window } = await start();
  window?.page.on('app:mission-checkpoint-request', () => window.page.send('app:mission-checkpoint-complete', ['another', true]));
  window?.closeByPlayer();
  await clock.advance(1499);
  expect(desktop.exitCodes).toEqual([]);
  await clock.advance(1);
  expect(desktop.exitCodes).toEqual([0]);
  expect(warn).not.toHaveBeenCalled();
});

test('a cloud upload delays the end of the game by 5 s at most', async () => {
  let finishUpload = (): void => undefined;
  const upload = new Promise<void>((resolve) => {
    finishUpload = resolve;
  });
  const { desktop, clock, program, window, answerCheckpoints } = await start({ 'upload the cloud save': () => upload });
  const openSave = () => program?.shutdownCoordinator.refuseWhenSealed();
  const openedLate = upload.then(openSave);
  answerCheckpoints();
  window?.closeByPlayer();

  await clock.advance(4999);
  expect(window?.destroyed).toBe(false);
  expect(openSave).not.toThrow();
  await clock.advance(1);
  expect(warn).toHaveBeenCalledWith('[shutdown] 클라우드 업로드가 5000ms 안에 끝나지 않아 종료를 계속 진행합니다');
  expect(window?.destroyed).toBe(true);
  expect(desktop.exitCodes).toEqual([0]);

  finishUpload();
  await expect(openedLate).rejects.toThrow('SAVE_SEALED');
});

test("a step that fails while the game ends doesn't stop the other steps", async () => {
  const fail = () => {
    throw new Error('broken');
  };
  const { desktop, clock, steps, window } = await start({
    'ask the page to save its mission': fail,
    'stop the simulator backend': fail,
    'send the progress of autonomous missions': fail,
    'seal the save': fail,
  });
  window?.closeByPlayer();
  await clock.advance(0);
  expect(steps).toContain('seal the save');
  expect(window?.destroyed).toBe(true);
  expect(desktop.exitCodes).toEqual([0]);
  expect([...warn.mock.calls, ...error.mock.calls].flat()).toEqual([
    '[shutdown] 클라우드 업로드에 실패했습니다 — 종료를 계속 진행합니다(다음 접속 때 재시도됨)',
    '[shutdown] 런타임 정리 실패: broken',
    '[shutdown] AI 진행량 스냅샷 실패: broken',
    '[shutdown] 세이브 종료 처리 실패: broken',
  ]);
});

test.each([
  [new Error('SAVE_TOO_NEW'), /^저장된 게임을 열 수 없어.*주세요\.$/],
  [new FileUnavailableError('/save/game_state.db', 'EIO'), /^지금은 "\/save\/game_state\.db" 파일을 읽거나.*주세요\.$/],
  [
    new FileUnavailableError('/save/game_state.db', { code: 'ENOSPC' }),
    /^디스크에 빈 공간이 없어.*주세요\.\n\/save\/game_state\.db$/,
  ],
  [Object.assign(new Error(), { code: 'ERR_DLOPEN_FAILED' }), /^게임 파일이 없거나.*있습니다\.$/],
])("if the save can't be opened, it isn't changed, and the player is told why", async (problem, message) => {
  const { desktop, steps, program } = await start(
    {
      'open the game state': () => {
        throw problem;
      },
    },
    { locale: 'ko-KR' },
  );
  expect(desktop.shownMessages).toEqual([{ title: 'Wingloom', message: expect.stringMatching(message) }]);
  expect(desktop.exitCodes).toEqual([1]);
  expect(desktop.windows).toEqual([]);
  expect(steps).not.toContain('seal the save');
  expect(program).toBeNull();
});

test('a folder that has the name of a needed file is renamed, and keeps its contents', async () => {
  const { userData } = machine.folders;
  const files = ['auth.dat', 'pending-queue.json', 'request-journal.json'];
  for (const file of files) mkdirSync(path.join(userData, file, 'photos'), { recursive: true });
  const { desktop } = await start();
  expect(desktop.windows).toHaveLength(1);
  const aside = readdirSync(userData).filter((name) => name.includes('.damaged-'));
  expect(aside.map((name) => name.replace(/\.damaged-\w+/, ''))).toEqual(files);
  expect(aside.flatMap((name) => readdirSync(path.join(userData, name)))).toEqual(['photos', 'photos', 'photos']);
});

test.each([
  ['open the window', new Error('BROWSER_MISSING'), 'Wingloom needs a browser to show its window'],
  ['open the window', new Error('DESKTOP_EXPLODED'), 'Wingloom can’t start because of an unexpected error.'],
  ['open the window', new Error('BROWSER_GONE'), undefined],
])(
  'if the game can\'t start, the player is told why, unless they have closed the window (failed step: "%s", error: %o)',
  async (step, failure, sentence) => {
    const { desktop } = await start({
      [step]: () => {
        throw failure;
      },
    });
    expect(desktop.shownMessages).toEqual(sentence ? [{ title: 'Wingloom', message: expect.stringContaining(sentence) }] : []);
    expect(desktop.exitCodes).toEqual([1]);
    expect(readdirSync(machine.folders.userData)).not.toContain('game_state.db');
  },
);

test.each(['prepare the save folder', 'open the window'])(
  'if the game is asked to end while it starts, no window stays open (asked before the step "%s")',
  async (lastStep) => {
    const desktop = createSimulatedDesktop({ machine });
    await startProgram(desktop, {
      args: [],
      env: {},
      runStep: async ({ name, run }) => {
        if (name === lastStep) {
          desktop.requestQuit();
          await vi.waitFor(() => expect(desktop.exitCodes).toEqual([0]));
        }
        return (withoutSimulator[name] ?? run)();
      },
    });
    expect(desktop.windows.filter(({ destroyed }) => !destroyed)).toEqual([]);
  },
);

test('an uncaught error is logged at most once an hour, and without its message', async () => {
  const { program, clock } = await start();
  const forgotten = new TypeError('the name of a player');
  for (const minutes of [0, 30, 30]) {
    await clock.advance(minutes * 60_000);
    program?.recordError(forgotten);
  }
  const folder = path.join(machine.folders.userData, 'diagnostics');
  const files = readdirSync(folder).filter((name) => name.endsWith('.jsonl'));
  const written = files.map((name) => readFileSync(path.join(folder, name), 'utf8')).join('');
  expect(written.match(/"ERROR_NOT_CAUGHT","context":{"error_name":"TypeError","error_site":"test\.ts:/g)).toHaveLength(2);
  expect(written).not.toContain('player');
});

test("if an update's installer can't start after the window has closed, the game ends instead of running on unseen", async () => {
  const { desktop, clock, program, window, answerCheckpoints } = await start();
  answerCheckpoints();
  program?.prepareForUpdateShutdown();
  window?.closeByPlayer();
  await clock.advance(0);
  expect(window?.destroyed).toBe(true);
  expect(desktop.exitCodes).toEqual([]);

  expect(() => program?.quitAndInstall(false, true)).toThrow('UPDATER_NOT_AVAILABLE');
  expect(desktop.exitCodes).toEqual([1]);
});

test('an update that is requested while the game shuts down waits until the shutdown is complete', async () => {
  const { desktop, clock, program, window, answerCheckpoints } = await start();
  answerCheckpoints();
  window?.closeByPlayer();
  const prepared = program?.prepareForUpdateShutdown();
  await clock.advance(0);
  await prepared;
  expect(warn).toHaveBeenCalledExactlyOnceWith(
    "[shutdown] 이미 'normal' 종료 준비가 진행 중이라 'update' 요청은 그 완료를 기다립니다",
  );
  expect(desktop.exitCodes).toEqual([0]);
});

test('the window opens at the size that it had when it was closed', async () => {
  const first = await start();
  expect(first.window?.contentSize).toEqual({ width: 1366, height: 768 });
  await first.window?.page.request('window:resize', [1920, 1080]);
  first.answerCheckpoints();
  first.window?.closeByPlayer();
  await first.clock.advance(0);
  const second = await start();
  expect(second.window?.contentSize).toEqual({ width: 1920, height: 1080 });
});

test.each([
  ['{"width":1200,"height":800}', { width: 1366, height: 800 }],
  ['{"width":"1920","height":1080}', { width: 1366, height: 768 }],
  ['{"wid', { width: 1366, height: 768 }],
])('if the stored window size is invalid, the window opens at a valid size (stored size: %s)', async (stored, size) => {
  writeFileSync(path.join(machine.folders.userData, 'window-state.json'), stored);
  const { window } = await start();
  expect(window?.contentSize).toEqual(size);
});
