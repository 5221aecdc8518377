/*
 * Tests playPromotionSound with fake timers and a fake Audio, so that time and the playback
 * position move only when a test moves them. Each FakeAudio stores itself in audio, which gives
 * the tests access to the element created inside the function, and the variable play decides how
 * playback starts.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { playPromotionSound } from './promotionSound.ts';

let audio: FakeAudio;
let play = (): Promise<void> => Promise.resolve();

class FakeAudio extends EventTarget {
  currentTime = 0;
  volume = 1;
  paused = false;
  constructor() {
    super();
    audio = this;
  }
  play = () => play();
  pause() {
    this.paused = true;
    // playPromotionSound listens for pause and also pauses the sound itself, so this event checks
    // that its handler copes with being called again.
    this.dispatchEvent(new Event('pause'));
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('Audio', FakeAudio);
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('localStorage', { getItem: () => '{"sfxVolume":30}' });
});
afterEach(() => {
  play = () => Promise.resolve();
  vi.useRealTimers();
});

test('the outcome of a promotion is revealed once, with the first chord of the sound', () => {
  const reveal = vi.fn();
  playPromotionSound('promoted', reveal);
  expect(audio.volume).toBe(0.3);
  audio.currentTime = 0.99;
  vi.advanceTimersByTime(100);
  expect(reveal).not.toHaveBeenCalled();
  audio.currentTime = 1;
  // This goes far beyond the five seconds of patience. The reveal has cleared that timer, so the
  // sound plays on.
  vi.advanceTimersByTime(10_000);
  expect(reveal).toHaveBeenCalledOnce();
  expect(audio.paused).toBe(false);
  audio.dispatchEvent(new Event('ended'));
  expect(reveal).toHaveBeenCalledOnce();
});

const started = Promise.resolve();

test.each<[string, typeof play, number]>([
  ['is blocked by the browser', () => Promise.reject(new Error('NotAllowedError')), 0],
  ['is missing', () => started.then(() => void audio.dispatchEvent(new Event('error'))), 0],
  ['makes no progress', () => started, 5000],
])('the outcome of a promotion appears within five seconds even without its sound (the sound %s)', async (_, behave, ms) => {
  play = behave;
  const reveal = vi.fn();
  playPromotionSound('failed', reveal);
  await vi.advanceTimersByTimeAsync(ms);
  expect(reveal).toHaveBeenCalledOnce();
  expect(audio.paused).toBe(true);
});

test('the outcome of a promotion isn’t revealed if the player closes the dialog while the sound plays', () => {
  const reveal = vi.fn();
  // The second pair of parentheses calls the returned stop function at once.
  playPromotionSound('promoted', reveal)();
  vi.advanceTimersByTime(10_000);
  expect(audio.paused).toBe(true);
  expect(reveal).not.toHaveBeenCalled();
});
