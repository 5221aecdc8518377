/**
 * Makes the music and sounds in `renderer/`. The files are committed, because not every computer has `ffmpeg`, which this needs.
 *
 * `npm run node -- tools/sounds/build.ts [part of a path] [--cores 3]`
 */
import { execFile, execFileSync } from 'node:child_process';
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { parseArgs, promisify } from 'node:util';
import { allRecordings } from './allRecordings.ts';
import type { Recording } from './recordingDefinition.ts';
import { adjustToLoudness } from './studio/master.ts';
import { type Stereo, sampleRate } from './studio/signal.ts';

const { values, positionals } = parseArgs({ options: { cores: { type: 'string', default: '3' } }, allowPositionals: true });
const chosen = allRecordings.filter((recording) => recording.path.includes(positionals[0]?.normalize('NFC') ?? ''));

const encode = (sound: Stereo, { path: name, thrift }: Recording): void => {
  const file = path.join('renderer', name);
  mkdirSync(path.dirname(file), { recursive: true });
  const samples = new Float32Array(sound.left.length * 2);
  for (let i = 0; i < sound.left.length; i++) {
    samples[2 * i] = sound.left[i] ?? 0;
    samples[2 * i + 1] = sound.right[i] ?? 0;
  }
  const codec = name.endsWith('.ogg') ? ['libvorbis', '-q:a', '5'] : ['libmp3lame', '-q:a', String(thrift)];
  const from = ['-f', 'f32le', '-ar', String(sampleRate), '-ac', '2', '-i', '-'];
  const plain = ['-map_metadata', '-1', '-fflags', '+bitexact', '-flags:a', '+bitexact', '-id3v2_version', '0'];
  execFileSync(
    'ffmpeg',
    ['-v', 'error', '-y', ...from, '-c:a', ...codec, ...(name.endsWith('.ogg') ? plain.slice(0, 6) : plain), file],
    {
      input: Buffer.from(samples.buffer),
    },
  );
};

const [only] = chosen;
if (chosen.length === 1 && only) {
  encode(adjustToLoudness(only.make(), ...only.loudness), only);
  console.log(only.path);
} else {
  // Makes each recording in a process of its own, so that several are made at the same time.
  const queue = chosen.values();
  const work = async (): Promise<void> => {
    for (const { path: name } of queue) {
      const { stdout } = await promisify(execFile)(process.execPath, [import.meta.filename, name]);
      process.stdout.write(stdout);
    }
  };
  await Promise.all(Array.from({ length: Number(values.cores) }, work));
}
