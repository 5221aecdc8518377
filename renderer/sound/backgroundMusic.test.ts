/*
 * Drives the background music through window events and settings, with fake audio elements in
 * place of real playback. Each test starts with one piece playing, then changes `game` or
 * `settings`, sends an event and checks which pieces can be heard. Fake timers move the fades
 * forward.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

class FakeAudio extends EventTarget {
  static readonly all: FakeAudio[] = [];
  volume = 1;
  paused = true;
  ended = false;
  readonly src: string;
  constructor(src: string) {
    super();
    this.src = src;
    // Keeps the order of creation, so `at(-1)` is the newest element. Sound effects that create an
    // `Audio` land here too.
    FakeAudio.all.push(this);
  }
  async play() {
    this.paused = false;
  }
  pause() {
    this.paused = true;
  }
  finish() {
    this.ended = true;
    this.paused = true;
    this.dispatchEvent(new Event('ended'));
  }
}

const settings = new Map<string, string>();
const game = { isEntered: true, hasMission: false };

const startMusic = async () => {
  // Imported on call, so that the module first loads after `beforeEach` has replaced the globals.
  const { createBackgroundMusic } = await import('./backgroundMusic.ts');
  return createBackgroundMusic({ isEntered: () => game.isEntered, hasMission: () => game.hasMission });
};
let music: Awaited<ReturnType<typeof startMusic>>;

beforeEach(async () => {
  vi.useFakeTimers();
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('Audio', FakeAudio);
  vi.stubGlobal('localStorage', { getItem: (key: string) => settings.get(key) ?? null });
  settings.clear();
  FakeAudio.all.length = 0;
  Object.assign(game, { isEntered: true, hasMission: false });
  music = await startMusic();
  music.followGame();
});
afterEach(() => {
  music.dispose();
  vi.useRealTimers();
});

const heard = () => FakeAudio.all.filter(({ paused, volume }) => !paused && volume > 0).map(({ src }) => src);
const tell = (name: string) => window.dispatchEvent(new Event(name));
const change = (changes: object) => {
  // Stored before the event is sent, because the listeners read the saved settings as well as the
  // event's detail.
  settings.set('wl_settings', JSON.stringify({ ...JSON.parse(settings.get('wl_settings') ?? '{}'), ...changes }));
  window.dispatchEvent(new CustomEvent('wl:settings-changed', { detail: changes }));
};

test('every piece of music is played once before any is repeated', async () => {
  const { BGM_TRACKS } = await import('./backgroundMusic.ts');
  // The first piece plays already, so nine endings make ten pieces. The tenth comes from a new
  // shuffle and may be any of them.
  for (const _ of BGM_TRACKS) FakeAudio.all.at(-1)?.finish();
  const played = FakeAudio.all.map(({ src }) => src);
  expect(new Set(played.slice(0, 9))).toEqual(new Set(BGM_TRACKS));
  expect(played).toHaveLength(10);
});

test("a piece that can't be played is skipped, and when none can be played, the game tries again later", () => {
  const fail = () => FakeAudio.all.at(-1)?.dispatchEvent(new Event('error'));
  fail();
  expect(FakeAudio.all).toHaveLength(2);
  FakeAudio.all.at(-1)?.finish();
  // The finished piece has reset the count of failures. Of the nine failures that follow in a row,
  // the first eight each start another piece, so 3 + 8 = 11. The ninth stops the music, and the
  // remaining calls reach the same last piece without effect.
  for (let times = 0; times < 20; times += 1) fail();
  expect(FakeAudio.all).toHaveLength(11);
  music.followGame();
  expect(FakeAudio.all).toHaveLength(12);
});

test('there is no music during a mission, unless the player has chosen it in the settings', () => {
  game.hasMission = true;
  tell('wl:mission-accepted');
  expect(heard()).toEqual([]);
  // The end of a stopped piece must not start the next one, since its playlist is no longer live.
  FakeAudio.all[0]?.finish();
  expect(heard()).toEqual([]);
  change({ muteBgmDuringFlight: false });
  expect(heard()).toHaveLength(1);
  game.hasMission = false;
  change({ muteBgmDuringFlight: true });
  tell('wl:mission-completed');
  expect(heard()).toHaveLength(1);
});

test('music that faded out before a landing plays again after the mission, even if the player has given the mission up', () => {
  change({ muteBgmDuringFlight: false });
  game.hasMission = true;
  const [piece] = heard();
  tell('wl:approaching-landing');
  vi.advanceTimersByTime(2500);
  expect(heard()).toEqual([piece]);
  // A repeated event must not restart the fade of 5000 ms. If it did, the piece would still be
  // audible after the next 2500 ms.
  tell('wl:approaching-landing');
  vi.advanceTimersByTime(2500);
  expect(heard()).toEqual(['/sounds/TOD/TOD_sound.mp3']);
  // The player has given the mission up, which no event reports.
  game.hasMission = false;
  music.followGame();
  // The landing sound counts as well, because a fake element plays until it is told to finish.
  expect(heard()).toHaveLength(2);
});

test('when a film ends, the background music continues where it was interrupted', () => {
  const [piece] = heard();
  tell('wl:bgm-suspend');
  expect(heard()).toEqual([]);
  change({ musicVolume: 50 });
  expect(heard()).toEqual([]);
  tell('wl:bgm-resume');
  expect(heard()).toEqual([piece]);
  // A single element with this source shows that the piece was continued, not created anew. The
  // volume chosen during the film applies on resuming.
  expect(FakeAudio.all.filter(({ src }) => src === piece)).toMatchObject([{ volume: 0.5 }]);
});

// The two rows take different paths: volume 0 pauses the piece and later continues it, while
// `landingOnly` drops it and later starts a new shuffle.
test.each([
  ['no volume', { musicVolume: 0 }, { musicVolume: 40 }],
  ['only landing music', { landingOnly: true }, { landingOnly: false }],
])('the setting "%s" silences the background music until the setting is changed', (_name, silence, sound) => {
  change(silence);
  expect(heard()).toEqual([]);
  change(sound);
  expect(heard()).toHaveLength(1);
});

test("the background music of the game isn't played on the title screen", () => {
  game.isEntered = false;
  music.followGame();
  // With no current piece, either this change or the next event would start the music if the title
  // screen didn't prevent it.
  change({ musicVolume: 80 });
  tell('wl:mission-completed');
  expect(heard()).toEqual([]);
});
