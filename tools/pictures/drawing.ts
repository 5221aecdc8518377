/** Describes what `build.ts` draws: a single picture, or several pictures that are computed together. */
import { readFileSync } from 'node:fs';
import { digest } from './files/digest.ts';
import { rasterize } from './files/rasterize.ts';

/** Pictures that are drawn together. Each is loaded by the page under its path, such as `images/title.png`. */
export interface Drawing {
  readonly paths: readonly string[];
  /** Returns everything that the pictures depend on, as a string. They are drawn again only when this string changes. */
  readonly source: () => string;
  /**
   * Returns a picture for each path, in the same order. With `share`, it returns smaller drafts, whose width and height are this
   * share of the full ones.
   */
  readonly draw: (share?: number) => Iterable<Pixels | Svg | CopiedFile>;
}

/** A picture that is saved as SVG, without turning it into pixels. */
export type Svg = string;

/** The content of a picture file that isn't drawn here, but only copied. */
export type CopiedFile = Buffer;

export interface Pixels {
  readonly width: number;
  readonly height: number;
  /** Red, green, blue and opacity of each pixel. The colours aren't premultiplied by the opacity. */
  readonly rgba: Uint8Array;
}

/** A picture that is written as SVG and saved as pixels. Its size is that of the `svg` element. */
export const createRasterizedDrawing = (path: string, svg: () => string): Drawing => ({
  paths: [path],
  source: svg,
  draw: (share) => [rasterize(svg(), undefined, share)],
});

/** A small picture for lists: SVG that is saved as pixels. `size` is the scale, where 1 is the size of the `svg` element. */
export const createThumbnailDrawing = (path: string, svg: () => string, size: number): Drawing => ({
  paths: [path],
  source: () => `${size} ${svg()}`,
  draw: (share = 1) => [rasterize(svg(), undefined, share * size)],
});

/** A picture that is saved as SVG. */
export const createSvgDrawing = (path: string, svg: Svg): Drawing => ({ paths: [path], source: () => svg, draw: () => [svg] });

/** Finished files that only have to be copied to the paths where the page looks for them. */
export const createDrawingFromFiles = (files: Readonly<Record<string, string>>): Drawing => ({
  paths: Object.keys(files),
  source: () => digest(...Object.values(files).map((file) => readFileSync(file))),
  draw: () => Object.values(files).map((file) => (file.endsWith('.svg') ? readFileSync(file, 'utf8') : readFileSync(file))),
});
