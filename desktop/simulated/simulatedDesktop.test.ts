import { existsSync } from 'node:fs';
import { afterAll, expect, test, vi } from 'vitest';
import type { WindowContents, WindowOptions } from '../desktop.ts';
import { createSimulatedComputer, createSimulatedDesktop } from './simulatedDesktop.ts';

const machine = createSimulatedComputer();
afterAll(machine.remove);

const contents = {
  onCall: vi.fn(({ args }) => args),
  onCloseRequested: vi.fn(),
  onClosed: vi.fn(),
} as unknown as WindowContents;
const windowOptions = { size: { width: 1280, height: 720 }, contents: Promise.resolve(contents) } as WindowOptions;

test('a window and its page exchange messages until the window is destroyed, even after reloads', async () => {
  const desktop = createSimulatedDesktop({ machine });
  const window = await desktop.openWindow(windowOptions);
  const page = () => desktop.windows[0]?.page;

  await expect(page()?.request('ask', [1])).resolves.toEqual([1]);
  expect(contents.onCall).toHaveBeenCalledWith({ kind: 'request', channel: 'ask', args: [1], window });
  const heardBefore = vi.fn();
  page()?.on('news', heardBefore);
  page()?.send('last words', []);
  page()?.send('desktop:view', []);
  await window.reload();
  expect(contents.onCall).toHaveBeenLastCalledWith(expect.objectContaining({ channel: 'last words' }));
  const heard = vi.fn();
  page()?.on('news', heard);
  expect(page()?.sync('first', [])).toEqual([]);
  window.push('news', ['good']);
  await vi.waitFor(() => expect(heard).toHaveBeenCalledExactlyOnceWith('good'));
  expect(heardBefore).not.toHaveBeenCalled();

  desktop.windows[0]?.closeByPlayer();
  expect(contents.onCloseRequested).toHaveBeenCalledOnce();
  expect(window.destroyed).toBe(false);
  window.destroy();
  expect(() => page()?.sync('late', [])).toThrow('WINDOW_CLOSED');
  await vi.waitFor(() => expect(contents.onClosed).toHaveBeenCalledOnce());
});

test('two programs on the same simulated computer share a single-instance lock, their folders and their encryption key', async () => {
  const first = createSimulatedDesktop();
  const second = createSimulatedDesktop({ machine: first.machine });
  const heard = vi.fn();
  expect(await first.takeSingleInstanceLock(heard)).toBe(true);
  expect(await second.takeSingleInstanceLock(() => undefined)).toBe(false);
  expect(heard).toHaveBeenCalledOnce();
  second.exit(0);
  expect(await second.takeSingleInstanceLock(() => undefined)).toBe(false);
  first.exit(0);
  expect(await second.takeSingleInstanceLock(() => undefined)).toBe(true);

  expect(second.secrets.decrypt(first.secrets.encrypt('token'))).toBe('token');
  expect(second.folders.userData).toBe(first.folders.userData);
  expect(existsSync(first.folders.userData)).toBe(true);
  first.machine.remove();
  expect(existsSync(first.folders.userData)).toBe(false);
});
