/** Replaces the browser's `Audio` in tests that load the page. */
export class SilentAudio extends EventTarget {
  volume = 1;
  play = () => Promise.resolve();
  pause = () => undefined;
}
