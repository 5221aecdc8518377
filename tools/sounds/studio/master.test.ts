import { expect, test } from 'vitest';
import { measureLoudness } from './master.ts';
import { createSilence, makeLoop, sampleRate } from './signal.ts';

test('a tone of 1 kHz with peaks at -18 dB on both sides has a loudness of -18 LUFS', () => {
  const tone = createSilence(3);
  for (const samples of [tone.left, tone.right])
    for (let i = 0; i < samples.length; i++) samples[i] = 10 ** (-18 / 20) * Math.sin((2 * Math.PI * 1000 * i) / sampleRate);
  expect(measureLoudness(tone).whole).toBeCloseTo(-18, 1);
});

test('a loop repeats without a jump between its last sample and its first one', () => {
  const ramp = createSilence(3);
  for (let i = 0; i < ramp.left.length; i++) ramp.left[i] = i;
  const { left } = makeLoop(ramp, 1, 'crossfaded');
  expect(left).toHaveLength(2 * sampleRate);
  expect((left[0] ?? 0) - (left.at(-1) ?? 0)).toBeCloseTo(1);
});
