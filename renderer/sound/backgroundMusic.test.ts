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
  settings.set('wl_settings', JSON.stringify({ ...JSON.parse(settings.get('wl_settings') ?? '{}'), ...changes }));
  window.dispatchEvent(new CustomEvent('wl:settings-changed', { detail: changes }));
};

test('every piece is played once before one comes again', async () => {
  const { BGM_TRACKS } = await import('./backgroundMusic.ts');
  for (const _ of BGM_TRACKS) FakeAudio.all.at(-1)?.finish();
  const played = FakeAudio.all.map(({ src }) => src);
  expect(new Set(played.slice(0, 9))).toEqual(new Set(BGM_TRACKS));
  expect(played).toHaveLength(10);
});

test('a piece that can not be played is followed by the next one, and when none can, the game tries again later', () => {
  const fail = () => FakeAudio.all.at(-1)?.dispatchEvent(new Event('error'));
  fail();
  expect(FakeAudio.all).toHaveLength(2);
  FakeAudio.all.at(-1)?.finish();
  for (let times = 0; times < 20; times += 1) fail();
  expect(FakeAudio.all).toHaveLength(11);
  music.followGame();
  expect(FakeAudio.all).toHaveLength(12);
});

test('a mission is flown in silence, unless the player wants music with it', () => {
  game.hasMission = true;
  tell('wl:mission-accepted');
  expect(heard()).toEqual([]);
  FakeAudio.all[0]?.finish();
  expect(heard()).toEqual([]);
  change({ muteBgmDuringFlight: false });
  expect(heard()).toHaveLength(1);
  game.hasMission = false;
  change({ muteBgmDuringFlight: true });
  tell('wl:mission-completed');
  expect(heard()).toHaveLength(1);
});

test('before the landing the music fades away under a chime, and is back after the flight, however that ends', () => {
  change({ muteBgmDuringFlight: false });
  game.hasMission = true;
  const [piece] = heard();
  tell('wl:approaching-landing');
  vi.advanceTimersByTime(2500);
  expect(heard()).toEqual([piece]);
  tell('wl:approaching-landing');
  vi.advanceTimersByTime(2500);
  expect(heard()).toEqual(['/sounds/TOD/TOD_sound.mp3']);
  // Given up: no event tells of it.
  game.hasMission = false;
  music.followGame();
  expect(heard()).toHaveLength(2);
});

test('a film stops the music, which then goes on at the same place', () => {
  const [piece] = heard();
  tell('wl:bgm-suspend');
  expect(heard()).toEqual([]);
  change({ musicVolume: 50 });
  expect(heard()).toEqual([]);
  tell('wl:bgm-resume');
  expect(heard()).toEqual([piece]);
  expect(FakeAudio.all.filter(({ src }) => src === piece)).toMatchObject([{ volume: 0.5 }]);
});

test.each([
  ['no volume', { musicVolume: 0 }, { musicVolume: 40 }],
  ['only landings', { landingOnly: true }, { landingOnly: false }],
])('with %s nothing is heard until that is changed', (_name, silence, sound) => {
  change(silence);
  expect(heard()).toEqual([]);
  change(sound);
  expect(heard()).toHaveLength(1);
});

test('the title screen hears none of it', () => {
  game.isEntered = false;
  music.followGame();
  change({ musicVolume: 80 });
  tell('wl:mission-completed');
  expect(heard()).toEqual([]);
});
