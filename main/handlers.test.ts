import { beforeEach, expect, test, vi } from 'vitest';
import type { PageCallHandlers } from '../bridge/pageApis.ts';
import type { DesktopWindow, PageCallWithWindow } from '../desktop/desktop.ts';
import { registerHandlers } from './handlers.ts';
import { createManualClock } from './testClock.ts';

const warn = vi.spyOn(console, 'warn');
beforeEach(() => void warn.mockReset().mockReturnValue(undefined));

const resize = vi.fn();
const refuse = () => {
  throw new Error('REFUSED');
};
const refusing = [
  'diagnostics:record-flight',
  'gamestate:get-hubs',
  'gamestate:load-sync',
  'gamestate:progress-write-sync',
  'gamestate:new-game-sync',
];
const handlers = {
  'window:resize': resize,
  ...Object.fromEntries(refusing.map((channel) => [channel, refuse])),
} as unknown as PageCallHandlers;
const answer = registerHandlers(handlers, { requestContext: { run: (work) => work() }, clock: createManualClock() });
const call = (kind: PageCallWithWindow['kind'], channel: string, ...args: unknown[]) =>
  answer({ kind, channel, args, window: {} as DesktopWindow });

test("extra arguments of a call from the page aren't passed to the handler", () => {
  resize.mockReturnValueOnce('done');
  expect(call('request', 'window:resize', 1920, 1080, 'more')).toBe('done');
  expect(resize).toHaveBeenCalledExactlyOnceWith(1920, 1080);
  expect(warn).not.toHaveBeenCalled();
});

test.each<[string, PageCallWithWindow['kind'], string, unknown[], string]>([
  ['an unknown channel', 'request', 'window:explode', [], 'UNKNOWN_CHANNEL'],
  ['a channel named like a member of every object', 'request', 'constructor', [], 'UNKNOWN_CHANNEL'],
  ['a channel of another kind', 'sync', 'window:resize', [1920, 1080], 'UNKNOWN_CHANNEL'],
  ['a wrong argument', 'request', 'window:resize', [1920, '1080'], 'WRONG_ARGUMENT:2'],
  ['a record that lacks a needed field', 'request', 'v1:mission-complete', [{ elapsedSec: 1 }], 'WRONG_ARGUMENT:1'],
  ['a list of anything but records', 'request', 'v1:employee-assign-batch', [[null]], 'WRONG_ARGUMENT:1'],
  ['a missing argument', 'request', 'window:resize', [1920], 'WRONG_ARGUMENT:2'],
])('an invalid call from the page is refused, and logged in one line (a call with %s)', (_name, kind, channel, args, code) => {
  resize.mockClear();
  expect(() => call(kind, channel, ...args)).toThrow(code);
  expect(warn).toHaveBeenCalledOnce();
  expect(resize).not.toHaveBeenCalled();
});

test("if a call from the page fails, the page gets either an error or the channel's own failure value", async () => {
  resize.mockRejectedValueOnce(new Error('CREW_LOCKED'));
  await expect(call('request', 'window:resize', 1, 2)).rejects.toThrow('CREW_LOCKED');
  expect(warn).toHaveBeenLastCalledWith('[bridge] "window:resize" failed after 0 ms: CREW_LOCKED');

  expect(() => call('request', 'gamestate:get-hubs')).toThrow('REFUSED');
  expect(call('sync', 'gamestate:load-sync')).toBeNull();
  expect(call('sync', 'gamestate:progress-write-sync', 'key', 1, 2)).toEqual({ ok: false, code: 'REFUSED' });
  expect(call('sync', 'gamestate:new-game-sync', {})).toEqual({ ok: false, error: 'REFUSED' });
  expect(call('oneWay', 'diagnostics:record-flight', {})).toBeUndefined();
});
