import { expect, test, vi } from 'vitest';
import { getSfxVolume01, playSfx } from './soundEffects.ts';

let stored: string | null = null;
vi.stubGlobal('localStorage', { getItem: () => stored });
vi.stubGlobal('window', new EventTarget());
const sounds: FakeSound[] = [];
class FakeSound extends EventTarget {
  volume = 1;
  play = async () => {
    if (this.src === 'missing.mp3') throw new Error('NotSupportedError');
  };
  readonly src: string;
  constructor(src: string) {
    super();
    this.src = src;
    sounds.push(this);
  }
}
vi.stubGlobal('Audio', FakeSound);

test.each([
  [null, 0.3],
  ['{"sfxVolume":0}', 0],
  ['{"sfxVolume":150}', 1],
  ['{"sfxVolume":-20}', 0],
  ['{"sfxVolume":"40"}', 0.3],
  ['{broken', 0.3],
])('with the stored settings %s, the volume of sound effects is %d', (settings, volume) => {
  stored = settings;
  expect(getSfxVolume01()).toBe(volume);
});

test('the volume slider changes a sound only while it is playing, not after it has ended or failed', async () => {
  stored = '{"sfxVolume":20}';
  for (const name of ['long.mp3', 'short.mp3', 'missing.mp3']) playSfx(name);
  await Promise.resolve();
  sounds[1]?.dispatchEvent(new Event('ended'));
  stored = '{"sfxVolume":80}';
  window.dispatchEvent(new Event('wl:settings-changed'));
  expect(sounds.map(({ volume }) => volume)).toEqual([0.8, 0.2, 0.2]);
});
