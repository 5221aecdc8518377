import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { playRecruitmentFilm } from './recruitmentFilm.ts';

const start = vi.fn();
const gain = { value: 0 };
const events: string[] = [];

beforeEach(() => {
  vi.useFakeTimers();
  start.mockClear();
  events.length = 0;
  const page = new EventTarget();
  page.addEventListener('wl:bgm-suspend', () => events.push('suspend'));
  page.addEventListener('wl:bgm-resume', () => events.push('resume'));
  vi.stubGlobal('window', Object.assign(page, { appAPI: { clearUnusedImageCache: () => undefined } }));
  vi.stubGlobal('localStorage', { getItem: () => '{"musicVolume":60}' });
  for (const output of ['warn', 'error'] as const) vi.spyOn(console, output).mockReturnValue(undefined);
  const node = { connect: (next: unknown) => next };
  vi.stubGlobal(
    'AudioContext',
    class {
      decodeAudioData = async () => ({ duration: 4.9 });
      createGain = () => ({ ...node, gain });
      createBufferSource = () => ({ ...node, start });
      resume = async () => undefined;
      close = async () => undefined;
    },
  );
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const after = (ms: number, value?: unknown) => new Promise<never>((resolve) => setTimeout(resolve as () => void, ms, value));
const sound = (ms: number) => vi.stubGlobal('fetch', () => after(ms, { ok: true, arrayBuffer: async () => undefined }));

test.each([
  ['the sound loads first', 1000, 0, [[0, 0]]],
  ['the sound loads two seconds late', 0, 2000, [[0, 2]]],
  ['the sound loads only after the end', 0, 5000, []],
])('the sound of the recruitment film is synchronized with the picture (%s)', async (_case, pictureMs, soundMs, started) => {
  sound(soundMs);
  const onEnd = vi.fn();
  const stop = playRecruitmentFilm({ decode: () => after(pictureMs) }, onEnd);
  await vi.advanceTimersByTimeAsync(pictureMs + 4833);
  expect(onEnd).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1000);
  expect(onEnd).toHaveBeenCalledOnce();
  expect(start.mock.calls).toEqual(started);
  expect(events).toEqual(['suspend']);
  stop();
  expect(events).toEqual(['suspend', 'resume']);
});

test.each([
  ['is missing', () => Promise.reject(new Error('missing')), 0],
  ['does not load', () => after(60_000), 30_000],
])('the recruitment goes on without its film if the film %s', async (_case, decode, ms) => {
  sound(0);
  const onEnd = vi.fn();
  const stop = playRecruitmentFilm({ decode }, onEnd);
  await vi.advanceTimersByTimeAsync(ms);
  expect(onEnd).toHaveBeenCalledOnce();
  stop();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(onEnd).toHaveBeenCalledOnce();
  expect(start).not.toHaveBeenCalled();
});
