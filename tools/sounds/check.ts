/**
 * Measures the recordings in `renderer/`, so that they can be judged without being heard. Needs `ffmpeg`.
 *
 * `npm run node tools/sounds/check.ts [part of a path]`
 *
 * Columns: length in seconds; loudness of the whole and of the loudest 0.4 s, in LUFS; true peak; seconds of silence at both
 * ends; level of each frequency band compared with the whole, in dB; level of the right side compared with the left, in dB; how
 * alike both sides are (1: mono); the jump from the last sample to the first, compared with the usual step between two samples.
 * A large jump clicks when the sound is repeated.
 */
import { spawnSync } from 'node:child_process';
import path from 'node:path';
import { allRecordings } from './allRecordings.ts';
import { highPass, lowPass } from './studio/filters.ts';
import { sampleRate } from './studio/signal.ts';

const bands = [30, 120, 400, 1200, 3000, 8000, 20_000];

const ffmpeg = (file: string, ...options: readonly string[]): { stdout: Buffer; stderr: string } => {
  const { stdout, stderr } = spawnSync('ffmpeg', ['-hide_banner', '-nostats', '-i', file, ...options], { maxBuffer: 2 ** 30 });
  return { stdout, stderr: stderr.toString() };
};
const power = (samples: Float32Array): number =>
  samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length + 1e-15;
const decibels = (share: number): number => 10 * Math.log10(share);
const within = (samples: Float32Array, from: number, to: number): Float32Array =>
  lowPass(to)(lowPass(to)(highPass(from)(highPass(from)(Float32Array.from(samples)))));

const measure = (name: string): readonly (string | number)[] => {
  const file = path.join('renderer', name);
  const report = ffmpeg(file, '-af', 'ebur128=peak=true', '-f', 'null', '-').stderr;
  const last = (pattern: RegExp): number => Number([...report.matchAll(pattern)].at(-1)?.[1] ?? Number.NaN);
  const loudest = Math.max(...[...report.matchAll(/M:\s*(-?[\d.]+)/g)].map(([, value]) => Number(value)));
  const raw = ffmpeg(file, '-f', 'f32le', '-ac', '2', '-ar', String(sampleRate), '-').stdout;
  const both = new Float32Array(new Uint8Array(raw).buffer);
  const left = both.filter((_, i) => i % 2 === 0);
  const right = both.filter((_, i) => i % 2 === 1);
  const middle = left.map((sample, i) => (sample + (right[i] ?? 0)) / 2);
  const isAudible = (_: number, i: number): boolean => Math.abs(left[i] ?? 0) + Math.abs(right[i] ?? 0) > 0.001;
  const together = left.reduce((sum, sample, i) => sum + sample * (right[i] ?? 0), 0) / left.length;
  const usualStep = Math.sqrt(power(middle.map((sample, i) => sample - (middle[i - 1] ?? sample))));
  const offset = middle.reduce((sum, sample) => sum + sample, 0) / middle.length;
  return [
    (left.length / sampleRate).toFixed(2),
    last(/I:\s*(-?[\d.]+) LUFS/g),
    loudest,
    last(/Peak:\s*(-?[\d.]+) dBFS/g),
    (middle.findIndex(isAudible) / sampleRate).toFixed(2),
    ((middle.length - middle.findLastIndex(isAudible)) / sampleRate).toFixed(2),
    bands
      .slice(1)
      .map((to, index) => decibels(power(within(middle, bands[index] ?? 0, to)) / power(middle)).toFixed(0))
      .join(' '),
    decibels(power(right) / power(left)).toFixed(1),
    (together / Math.sqrt(power(left) * power(right))).toFixed(2),
    (Math.abs((middle[0] ?? 0) - (middle.at(-1) ?? 0)) / usualStep).toFixed(1),
    ...(Math.abs(offset) > 1e-4 ? [`constant offset ${offset.toFixed(5)}`] : []),
    name,
  ];
};

const wanted = process.argv[2]?.normalize('NFC') ?? '';
console.log('length | whole | loudest | peak | silent ends | bands up to 120 400 1200 3000 8000 Hz | right | alike | seam');
for (const { path: name } of allRecordings) if (name.includes(wanted)) console.log(measure(name).join(' | '));
