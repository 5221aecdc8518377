/**
 * Makes the animated portraits: short films in which people breathe and blink. The films are kept in the repository, because
 * making them needs ffmpeg.
 *
 * `npm run node tools/pictures/makeAnimatedPortraits.ts [part of a path]`
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { IDLE_VIDEO_BY_PNG } from '../../renderer/characters/idleVideos.ts';
import { portraits } from './characters/characters.ts';
import { drawPerson, type IdlePose } from './characters/figure.ts';
import type { Pixels } from './drawing.ts';
import { rasterize } from './files/rasterize.ts';
import { portraitFilmFile } from './portraitFilms.ts';

const [width, height] = [640, 1280];
const perSecond = 24;

const blink = [0.55, 0, 0, 0, 0.6];

/** Returns how the person moves in this frame. The film ends as it begins, because the page plays it in a loop. */
const poseAt = (frame: number, frames: number, blinks: readonly number[]): IdlePose => {
  const breath = Math.sin((Math.min(frame, frames - frame) / frames) * Math.PI) ** 2;
  const lids = blinks.map((start) => blink[frame - Math.round(start * frames)] ?? 1);
  return { breath, lids: Math.min(...lids), nod: 0.8 * breath, sway: -0.5 * breath };
};

/** Gives transparent pixels the colour of the figure's outline. The codec would mix any other colour into this outline. */
const surround = ({ rgba }: Pixels): Uint8Array => {
  for (let at = 0; at < rgba.length; at += 4) if (rgba[at + 3] === 0) rgba.set([74, 50, 72], at);
  return rgba;
};

const wanted = process.argv[2] ?? '';
for (const [index, [picture, video]] of [...IDLE_VIDEO_BY_PNG].entries()) {
  const person = portraits.get(picture.slice(1));
  if (!person || !picture.includes(wanted)) continue;
  const file = portraitFilmFile(video.slice(1));
  mkdirSync(path.dirname(file), { recursive: true });
  // The films differ in length, so that people who stand side by side don't breathe in step.
  const frames = 108 + ((index * 5) % 17);
  const blinks = index % 3 === 0 ? [0.27] : [0.2 + (index % 4) * 0.04, 0.71 + (index % 5) * 0.03];
  const input = `-f rawvideo -pixel_format rgba -video_size ${width}x${height} -framerate ${perSecond} -i -`;
  const colours = '-vf scale=out_color_matrix=bt709:out_range=tv,format=yuva420p -colorspace bt709 -color_range tv';
  const codec = '-c:v libvpx-vp9 -crf 24 -b:v 0 -deadline good -cpu-used 4 -auto-alt-ref 0 -g 999 -threads 2';
  const film = spawn('ffmpeg', [...`-y -v error ${input} ${colours} ${codec}`.split(' '), file], {
    stdio: ['pipe', 'inherit', 'inherit'],
  });
  const drawn = new Map<string, Uint8Array>();
  for (let frame = 0; frame < frames; frame++) {
    const pose = poseAt(frame, frames, blinks);
    const key = JSON.stringify(pose);
    const pixels = drawn.get(key) ?? surround(rasterize(drawPerson(person, pose), width));
    drawn.set(key, pixels);
    if (!film.stdin.write(pixels)) await once(film.stdin, 'drain');
  }
  film.stdin.end();
  const [code] = await once(film, 'close');
  if (code !== 0) throw new Error(`Not filmed: ${file}`);
  console.log(file);
}
