/**
 * Makes the film in which a personnel file slides onto the desk. The film's last frame matches the still picture that the page
 * shows next. The film is kept in the repository, because making it takes minutes: `npm run node
 * tools/pictures/makeRecruitmentFilm.ts`
 */
import { writeFileSync } from 'node:fs';
import { easeBetween } from '../sounds/studio/signal.ts';
import { animatedWebp } from './animatedWebp.ts';
import { openPixels } from './files/save.ts';
import { photographScene } from './light/photographScene.ts';
import type { Camera } from './light/sceneAndCamera.ts';
import { fileOnDesk, lampOnlyLighting, personnelFileCamera } from './places/personnelFile.ts';

const target = 'renderer/videos/gacha/gacha.webp';
const [width, height] = [1120, 630];
/** The length of the film, and of the sound that is played with it. */
const seconds = 4.834;
const frames = 96;

const toward = (from: readonly number[], to: readonly number[], share: number) =>
  from.map((value, axis) => value + ((to[axis] ?? 0) - value) * share) as unknown as Camera['from'];

const far: Camera = { from: [0.95, 0.62, 1.15], toward: [-0.28, 0.1, -0.25], angle: 52, isTilted: true };

/** The frames as single WebP files. */
const stills: Buffer[] = [];
for (let frame = 0; frame < frames; frame++) {
  const now = (frame / (frames - 1)) * seconds;
  const nearer = easeBetween(0.5, 4.3, now);
  const seenFrom: Camera = {
    ...personnelFileCamera,
    from: toward(far.from, personnelFileCamera.from, nearer),
    toward: toward(far.toward, personnelFileCamera.toward, nearer),
    angle: far.angle + (personnelFileCamera.angle - far.angle) * nearer,
  };
  // The lamp flickers once before it stays on.
  const lit = now < 0.55 ? easeBetween(0.35, 0.45, now) * 0.5 : 0.12 + 0.88 * easeBetween(0.7, 1.3, now);
  const look = { ...lampOnlyLighting, brightness: lampOnlyLighting.brightness * Math.max(0.004, lit) * (0.4 + 0.6 * nearer) };
  const away = 1.5 * (1 - easeBetween(1.7, 3.3, now));
  for (const picture of photographScene(fileOnDesk(away, seenFrom), [look], width, height, 4))
    stills.push(await openPixels(picture).webp({ quality: 70, effort: 6 }).toBuffer());
  if (process.stderr.isTTY) process.stderr.write(`\r${frame + 1} of ${frames}`);
}

writeFileSync(target, animatedWebp(stills, { width, height, milliseconds: seconds * 1000 }));
