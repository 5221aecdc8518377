/** What the builder draws: a picture made of shapes, or a series that shares its work. */
import { readFileSync } from 'node:fs';
import { digest } from './files/digest.ts';
import { rasterize } from './files/rasterize.ts';

/** Pictures that are drawn together. Each is loaded by the page under its path, such as `images/title.png`. */
export interface Drawing {
  readonly paths: readonly string[];
  /** Everything that the pictures depend on. They are drawn again when it changes, and only then. */
  readonly source: () => string;
  /** One picture for each path, in their order. A draft may be smaller, by this share of its width and height. */
  readonly draw: (share?: number) => Iterable<Pixels | Svg | Finished>;
}

/** Kept as it is, where the page wants shapes. */
export type Svg = string;

/** The content of a file that others made. */
export type Finished = Buffer;

export interface Pixels {
  readonly width: number;
  readonly height: number;
  /** Red, green, blue and opacity of each pixel; colours are not multiplied by the opacity. */
  readonly rgba: Uint8Array;
}

/** A picture composed as SVG. Its size is that of the `svg` element. */
export const vectorDrawing = (path: string, svg: () => string): Drawing => ({
  paths: [path],
  source: svg,
  draw: (share) => [rasterize(svg(), undefined, share)],
});

/** The same at a share of its size, for lists. */
export const smallDrawing = (path: string, svg: () => string, size: number): Drawing => ({
  paths: [path],
  source: () => `${size} ${svg()}`,
  draw: (share = 1) => [rasterize(svg(), undefined, share * size)],
});

/** Shapes that stay shapes. */
export const shapeDrawing = (path: string, svg: Svg): Drawing => ({ paths: [path], source: () => svg, draw: () => [svg] });

/** Files that only have to be laid to where the page asks for them. */
export const copies = (files: Readonly<Record<string, string>>): Drawing => ({
  paths: Object.keys(files),
  source: () => digest(...Object.values(files).map((file) => readFileSync(file))),
  draw: () => Object.values(files).map((file) => (file.endsWith('.svg') ? readFileSync(file, 'utf8') : readFileSync(file))),
});
