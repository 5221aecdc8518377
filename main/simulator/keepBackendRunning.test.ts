import { EventEmitter, once } from 'node:events';
import { writeFileSync } from 'node:fs';
import { type AddressInfo, createServer } from 'node:net';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createManualClock } from '../testClock.ts';
import { startDevelopmentSimBackend, startPackagedSimBackend, superviseSimBackend } from './keepBackendRunning.ts';
import { replacePortFile } from './testBackend.ts';

class FakeChild extends EventEmitter {
  exitCode: number | null = null;
  killed = false;
  kill = vi.fn(() => true);
}

const createMachine = (files: readonly string[] = [], usualPort = 0) => {
  const clock = createManualClock();
  const children: FakeChild[] = [];
  const onDiagnostic = vi.fn();
  const logger = { log: vi.fn(), warn: vi.fn(), error: vi.fn() };
  const spawn = vi.fn(() => {
    const child = new FakeChild();
    children.push(child);
    return child;
  });
  const deps = { exists: (file: string) => files.includes(file), spawn, clock, logger, usualPort };
  const supervise = () => superviseSimBackend({ executable: 'backend', cwd: '.' }, deps, onDiagnostic);
  return { clock, children, onDiagnostic, logger, spawn, deps, supervise };
};

test('a simulator backend that ends unexpectedly is started again, after a longer pause each time', async () => {
  const { clock, children, onDiagnostic, supervise } = createMachine();
  supervise();
  const delays: (number | undefined)[] = [];
  for (let end = 0; end < 6; end += 1) {
    children.at(-1)?.emit('exit', null, 'SIGKILL');
    delays.push(clock.waiting[0]);
    await clock.advance(60_000);
  }
  expect(delays).toEqual([1000, 2000, 5000, 10_000, 30_000, 30_000]);
  expect(children).toHaveLength(7);
  expect(onDiagnostic).toHaveBeenLastCalledWith('BACKEND_UNEXPECTED_EXIT', { signal: 'SIGKILL' });
});

test('a game under development finds its simulator backend at the port that the backend has reported', async () => {
  const { children, deps, onDiagnostic } = createMachine([path.normalize('/wl/simulatedFlight/main.ts')]);
  const backend = startDevelopmentSimBackend('/wl', deps, onDiagnostic);
  expect(await backend?.findPlace()).toBeNull();
  children[0]?.emit('message', { port: 9000, key: 'secret' });
  expect(await backend?.findPlace()).toEqual({ port: 9000, key: 'secret' });
  children[0]?.emit('exit', 1, null);
  expect(await backend?.findPlace()).toBeNull();
});

test('an installed simulator backend is found by its port file, but a port file from before its start is ignored', async () => {
  const file = replacePortFile('9000');
  const { clock, children, supervise } = createMachine();
  const backend = supervise();
  expect(await backend.findPlace()).toBeNull();
  writeFileSync(file, '9001');
  expect(await backend.findPlace()).toEqual({ port: 9001 });
  children[0]?.emit('exit', 1, null);
  expect(await backend.findPlace()).toBeNull();
  await clock.advance(1000);
  expect(children).toHaveLength(2);
  expect(await backend.findPlace()).toBeNull();
});

test.runIf(process.platform === 'linux')(
  "a simulator backend that writes no port file is found at its usual port, unless another user's program listens there",
  async () => {
    replacePortFile();
    const usual = createServer().listen(0, '127.0.0.1');
    await once(usual, 'listening');
    onTestFinished(() => void usual.close());
    const { port } = usual.address() as AddressInfo;
    const { clock, supervise } = createMachine([], port);
    const backend = supervise();
    await clock.advance(9000);
    expect(await backend.findPlace()).toBeNull();
    await clock.advance(2000);
    expect(await backend.findPlace()).toEqual({ port });
    const own = process.getuid?.() ?? 0;
    const getuid = vi.spyOn(process, 'getuid').mockReturnValue(own + 1);
    onTestFinished(() => getuid.mockRestore());
    expect(await backend.findPlace()).toBeNull();
  },
);

test('each failed start of the simulator backend is reported once, and followed by another attempt', async () => {
  const { clock, children, onDiagnostic, spawn, supervise } = createMachine();
  spawn.mockImplementationOnce(() => {
    throw new Error('EACCES');
  });
  supervise();
  await clock.advance(1000);
  children[0]?.emit('error', new Error('ENOENT'));
  children[0]?.emit('exit', 1, null);
  expect(clock.waiting).toEqual([2000]);
  await clock.advance(2000);
  children[0]?.emit('exit', 1, null);
  expect(children).toHaveLength(2);
  expect(clock.waiting).toEqual([]);
  expect(onDiagnostic.mock.calls).toEqual([['BACKEND_START_FAILED'], ['BACKEND_START_FAILED']]);
});

test("a simulator backend that the game has stopped isn't started again", async () => {
  const { clock, children, onDiagnostic, supervise } = createMachine();
  const backend = supervise();
  backend.stop();
  backend.stop();
  expect(children[0]?.kill).toHaveBeenCalledOnce();
  children[0]?.emit('exit', null, 'SIGTERM');
  expect(onDiagnostic).not.toHaveBeenCalled();

  const waiting = supervise();
  children[1]?.emit('exit', 0, null);
  waiting.stop();
  expect(clock.waiting).toEqual([]);
  expect(children).toHaveLength(2);
  expect(children[1]?.kill).not.toHaveBeenCalled();
});

test("stopping the simulator backend never fails, even if its process has ended already or can't be killed", () => {
  const { children, logger, supervise } = createMachine();
  const ended = supervise();
  Object.assign(children[0] ?? {}, { exitCode: 0 });
  ended.stop();
  expect(children[0]?.kill).not.toHaveBeenCalled();

  const stubborn = supervise();
  const refusal = new Error('EPERM');
  children[1]?.kill.mockImplementation(() => {
    throw refusal;
  });
  stubborn.stop();
  expect(logger.warn).toHaveBeenCalledExactlyOnceWith('[SimBackend] failed to stop:', refusal);
});

test.each([
  [
    startPackagedSimBackend,
    path.normalize('/wl/backend/Wingloom.Backend.exe'),
    'packaged backend',
    { cwd: path.normalize('/wl/backend') },
  ],
  [startDevelopmentSimBackend, path.normalize('/wl/simulatedFlight/main.ts'), 'backend project', { cwd: '/wl' }],
])(
  'a simulator backend whose file is missing is reported, and not started (start function: %o)',
  (start, file, name, command) => {
    const complete = createMachine([file]);
    expect(start('/wl', complete.deps, complete.onDiagnostic)).not.toBeNull();
    expect(complete.spawn).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(command));

    const incomplete = createMachine();
    expect(start('/wl', incomplete.deps, incomplete.onDiagnostic)).toBeNull();
    expect(incomplete.onDiagnostic).toHaveBeenCalledExactlyOnceWith('BACKEND_START_FAILED');
    expect(incomplete.logger.error).toHaveBeenCalledExactlyOnceWith(`[SimBackend] ${name} is missing: ${file}`);
  },
);
