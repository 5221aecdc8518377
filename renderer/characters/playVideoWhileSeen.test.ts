/*
 * Checks when `playVideoWhileSeen` loads, pauses and gives up on a video, without a real browser.
 * `showVideo` stubs the page, the window and the observer, starts the function, and returns
 * controls that send it events and intersection reports. A test reads `video.src` to see whether
 * the video is loaded, and calls an entry of `refusals` to fail one particular start.
 */
import { expect, test, vi } from 'vitest';
import { playVideoWhileSeen } from './playVideoWhileSeen.ts';

/** Simulates a page with one video. Each start of the video adds a function to `refusals` that makes this start fail. */
const showVideo = () => {
  const refusals: (() => void)[] = [];
  let hasFocus = true;
  const page = Object.assign(new EventTarget(), { hidden: false, hasFocus: () => hasFocus });
  const browser = new EventTarget();
  let report: (reports: readonly { isIntersecting: boolean }[]) => void = () => undefined;
  class Observer {
    constructor(callback: typeof report) {
      report = callback;
    }
    observe = () => undefined;
    /**
     * After `end`, `scroll` has no effect, as with a real observer that is disconnected.
     */
    disconnect = () => {
      report = () => undefined;
    };
  }
  // The stubs must come before the call below, which creates its observer and adds its window
  // listeners at once.
  vi.stubGlobal('document', page);
  vi.stubGlobal('window', browser);
  vi.stubGlobal('IntersectionObserver', Observer);
  const video = Object.assign(new EventTarget(), {
    src: '',
    play: () => new Promise<void>((_, refuse) => refusals.push(refuse)),
    pause: () => undefined,
    load: () => undefined,
    removeAttribute: () => {
      video.src = '';
    },
  });
  const onFailure = vi.fn();
  const end = playVideoWhileSeen(video as unknown as HTMLVideoElement, 'idle.webm', onFailure);
  return {
    video,
    refusals,
    onFailure,
    end,
    scroll: (isIntersecting: boolean) => report([{ isIntersecting }]),
    hide: (hidden: boolean) => {
      page.hidden = hidden;
      page.dispatchEvent(new Event('visibilitychange'));
    },
    tell: (event: string) => {
      // The focus changes before the event is sent, so that a listener that calls
      // `document.hasFocus()` gets the new answer.
      if (event === 'blur' || event === 'focus') hasFocus = event === 'focus';
      browser.dispatchEvent(new Event(event));
    },
  };
};

test('a video is loaded only while its window and its place on the page can be seen', () => {
  const { video, scroll, hide, tell, end } = showVideo();
  // After `pagehide`, a visible document alone doesn't load the video again; that takes
  // `pageshow`. The last step shows that nothing revives it after `end`.
  const seen = [
    () => hide(false),
    () => scroll(true),
    () => hide(true),
    () => hide(false),
    () => tell('pagehide'),
    () => hide(false),
    () => tell('pageshow'),
    () => scroll(false),
    () => scroll(true),
    end,
    () => hide(false),
  ].map((happen) => {
    happen();
    return video.src !== '';
  });
  expect(seen).toEqual([false, true, false, true, false, false, true, false, true, false, false]);
});

test('if a video can’t start, a failure is reported, unless the video has been unloaded in the meantime', async () => {
  const { refusals, onFailure, scroll, video } = showVideo();
  scroll(true);
  scroll(false);
  scroll(true);
  // This start belongs to the first loading. The generation has moved from 1 to 3 since then, so
  // its failure is ignored.
  refusals[0]?.();
  // Lets the rejection handler run before the check.
  await Promise.resolve();
  expect([onFailure.mock.calls.length, video.src]).toEqual([0, 'idle.webm']);
  refusals[1]?.();
  await vi.waitFor(() => expect(onFailure).toHaveBeenCalledOnce());
  scroll(true);
  expect(video.src).toBe('');
});

test('a video pauses while another window has the focus, and reports no failure', async () => {
  const { refusals, onFailure, scroll, tell, video } = showVideo();
  const pause = vi.spyOn(video, 'pause');
  scroll(true);
  tell('blur');
  refusals[0]?.();
  await Promise.resolve();
  expect([pause.mock.calls.length, onFailure.mock.calls.length, video.src]).toEqual([1, 0, 'idle.webm']);
  tell('focus');
  expect(refusals).toHaveLength(2);
});

test('a missing video file is reported only once, and only while the video’s place can be seen', () => {
  const { video, onFailure, scroll } = showVideo();
  const miss = () => video.dispatchEvent(new Event('error'));
  miss();
  expect(onFailure).not.toHaveBeenCalled();
  scroll(true);
  miss();
  // The first error has already ended everything, including the listener for errors.
  miss();
  expect(onFailure).toHaveBeenCalledOnce();
});
