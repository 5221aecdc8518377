/** Lists every picture that the page needs, but that is missing or has a fault, such as a wrong size. */
import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import sharp from 'sharp';
import { runBuildSteps } from '../buildSteps.mjs';
import { type PictureNeededByPage, picturesNeededByPage } from './picturesNeededByPage.ts';

if (!(await runBuildSteps('pack'))) process.exit(1);
const folder = 'dist/pictures';
const drawn: Record<string, string> = JSON.parse(readFileSync(path.join(folder, 'drawn.json'), 'utf8'));

const faultOf = async ({ path: name, shape, size, isTransparent }: PictureNeededByPage): Promise<string | undefined> => {
  const file = path.join(folder, name);
  if (!existsSync(file)) return 'missing';
  if (!drawn[name]) return 'only a draft';
  const content = readFileSync(file);
  if (content.length === 0) return 'empty';
  const isFilm = name.endsWith('.webm');
  const { width, height } = isFilm ? filmSize(content) : await sharp(content).metadata();
  if (size && (size[0] !== width || size[1] !== height)) return `${width} x ${height} instead of ${size.join(' x ')}`;
  if (shape && Math.abs(width / height / shape - 1) > 0.01) return `${width} x ${height} has the wrong shape`;
  if (!isTransparent) return undefined;
  const isClosed = isFilm ? !content.includes('53c08101', 0, 'hex') : (await sharp(content).stats()).isOpaque;
  return isClosed ? 'nothing shows through' : undefined;
};

const filmSize = (film: Buffer): { width: number; height: number } => {
  const at = film.indexOf('b082', 'hex');
  return { width: film.readUInt16BE(at + 2), height: film.readUInt16BE(at + 6) };
};

const faults: string[] = [];
for (const wanted of picturesNeededByPage) {
  const fault = await faultOf(wanted);
  if (fault) faults.push(`${fault}: ${wanted.path}`);
}
for (const fault of faults) console.log(fault);
console.log(`${picturesNeededByPage.length - faults.length} of ${picturesNeededByPage.length} pictures are as they must be`);
process.exitCode = faults.length > 0 ? 1 : 0;
