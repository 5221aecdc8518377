/** Lists every picture that the page needs, but that is missing or has a fault, such as a wrong size. */
import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { runBuildSteps } from '../buildSteps.mjs';
import type { Pixels } from './drawing.ts';
import { rasterize } from './files/rasterize.ts';
import { type PictureNeededByPage, picturesNeededByPage } from './picturesNeededByPage.ts';

if (!(await runBuildSteps('pack'))) process.exit(1);
const folder = 'dist/pictures';
const drawn: Record<string, string> = JSON.parse(readFileSync(path.join(folder, 'drawn.json'), 'utf8'));

const faultOf = ({ path: name, shape, size, isTransparent }: PictureNeededByPage): string | undefined => {
  const file = path.join(folder, name);
  if (!existsSync(file)) return 'missing';
  if (!drawn[name]) return 'only a draft';
  const content = readFileSync(file);
  if (content.length === 0) return 'empty';
  const [width, height] = sizeIn[path.extname(name)]?.(content) ?? [0, 0];
  if (size && (size[0] !== width || size[1] !== height)) return `${width} x ${height} instead of ${size.join(' x ')}`;
  if (shape && Math.abs(width / height / shape - 1) > 0.01) return `${width} x ${height} has the wrong shape`;
  if (!isTransparent) return undefined;
  const isClosed = name.endsWith('.webm') ? !content.includes('53c08101', 0, 'hex') : isOpaque(preview(content, width, height));
  return isClosed ? 'nothing shows through' : undefined;
};

/** Returns the size of a JPEG, which is in the frame header. Segments of different lengths come before this header. */
const jpegSize = (content: Buffer): [number, number] => {
  let at = 2;
  while (content.readUInt16BE(at) !== 0xffc0) at += 2 + content.readUInt16BE(at + 2);
  return [content.readUInt16BE(at + 7), content.readUInt16BE(at + 5)];
};

const sizeIn: Readonly<Record<string, (content: Buffer) => [width: number, height: number]>> = {
  '.png': (content) => [content.readUInt32BE(16), content.readUInt32BE(20)],
  '.jpg': jpegSize,
  '.svg': (content) => {
    const [, , width, height] = /viewBox="([^"]+)"/.exec(content.toString())?.[1]?.split(' ').map(Number) ?? [];
    return [width ?? 0, height ?? 0];
  },
  '.webm': (content) => {
    const at = content.indexOf('b082', 'hex');
    return [content.readUInt16BE(at + 2), content.readUInt16BE(at + 6)];
  },
};

const preview = (png: Buffer, width: number, height: number): Pixels =>
  rasterize(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><image width="${width}" height="${height}" href="data:image/png;base64,${png.toString('base64')}"/></svg>`,
    96,
  );

const isOpaque = ({ rgba }: Pixels): boolean => rgba.every((value, at) => at % 4 !== 3 || value > 250);

const faults = picturesNeededByPage.flatMap((wanted) => {
  const fault = faultOf(wanted);
  return fault ? [`${fault}: ${wanted.path}`] : [];
});
for (const fault of faults) console.log(fault);
console.log(`${picturesNeededByPage.length - faults.length} of ${picturesNeededByPage.length} pictures are as they must be`);
process.exitCode = faults.length > 0 ? 1 : 0;
