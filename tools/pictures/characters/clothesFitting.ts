/** Fits clothes to a body. All clothes are drawn for one slim figure, and reshaped for the others. */

import {
  brightness,
  darker,
  drawLine,
  lighter,
  lineColourOf,
  mixColours,
  reddenSkinColour,
  type SvgDefinitions,
} from './coloursAndSvgShapes.ts';
import { type LimbPointAndRadius, limbOutline, type Point, roundToTenth } from './curves.ts';

/** How a body differs from the slim figure that all clothes are drawn for. */
export interface BodyBuild {
  /**
   * For several heights below the chin: how many times broader the body is than the slim figure, and how far it leans sideways.
   */
  readonly measures: readonly (readonly [y: number, breadth: number, lean: number])[];
  readonly limbs: number;
  readonly legs: number;
}

/** How far the shoulders sink while a person breathes out. The lower a part of the body is, the less it sinks. */
export const shoulderDropPerBreath = 9;
const shoulders = 130;

const dusk = '#1d1838';
/** Returns how dark the shadow on cloth is. It is lighter on white cloth, which would look dirty otherwise. */
const depthOf = (colour: string): number => 0.42 - 0.2 * brightness(colour);
/** How far the hips are below the chin. Everything below them is scaled to the length of the person's legs. */
const hips = 500;

export class Tailor {
  readonly paint: SvgDefinitions;
  readonly build: BodyBuild;
  /** From 0, breathed in, to 1, breathed out. */
  private readonly breath: number;

  constructor(paint: SvgDefinitions, build: BodyBuild, breath = 0) {
    this.paint = paint;
    this.build = build;
    this.breath = breath;
  }

  point([x, y]: Point): Point {
    const { measures, legs } = this.build;
    const next = measures.findIndex(([height]) => height > y);
    const [to, from] = [measures.at(next), measures.at(next < 0 ? -1 : Math.max(0, next - 1))];
    if (!from || !to) return [x, y];
    const part = to[0] === from[0] ? 0 : Math.max(0, (y - from[0]) / (to[0] - from[0]));
    const breadth = from[1] + (to[1] - from[1]) * part;
    const lean = from[2] + (to[2] - from[2]) * part;
    if (y >= hips) return [x * breadth + lean, hips + (y - hips) * legs];
    const above = Math.min(1, (hips - y) / (hips - shoulders));
    const ribs = Math.sin(Math.PI * above * above);
    return [
      x * breadth * (1 - 0.02 * ribs * this.breath) + lean,
      y + shoulderDropPerBreath * above * above * (3 - 2 * above) * this.breath,
    ];
  }

  /** Fits a path to the body. All its coordinates must be absolute. */
  fit(path: string): string {
    return path.replace(/(-?[\d.]+)[ ,](-?[\d.]+)/g, (_, x, y) =>
      this.point([Number(x), Number(y)])
        .map(roundToTenth)
        .join(','),
    );
  }

  fitLimb(joints: readonly LimbPointAndRadius[]): LimbPointAndRadius[] {
    return joints.map(([x, y, radius]) => [...this.point([x, y]), radius * this.build.limbs] as const);
  }

  cloth(path: string, colour: string, details = ''): string {
    return this.fitted(this.fit(path), colour, details);
  }

  /** Draws cloth whose path already fits the body. `line` is the part of the edge that gets an outline, by default all of it. */
  fitted(path: string, colour: string, details = '', line = path): string {
    const fill = this.paint.gradient(
      [0, 0.4, 1, 0.2],
      [0, darker(colour, depthOf(colour))],
      [0.42, colour],
      [1, lighter(colour, 0.13)],
    );
    return this.lined(path, fill, details, lineColourOf(colour), line);
  }

  skin(path: string, colour: string, details = '', line = path): string {
    const fill = this.paint.gradient(
      [0, 0.4, 1, 0.2],
      [0, mixColours(colour, reddenSkinColour(colour), 0.9)],
      [0.5, colour],
      [1, lighter(colour, 0.13)],
    );
    return this.lined(path, fill, details, lineColourOf(colour), line);
  }

  private lined(path: string, fill: string, details: string, colour: string, line: string): string {
    const content = `<path d="${path}" fill="${fill}"/>${this.paint.inside(path, details)}`;
    // The side lines of a bent limb cross each other inside the limb. They are drawn before the limb, which then covers the
    // crossing.
    return line === path ? content + drawLine(line, colour, 2.6) : drawLine(line, colour, 5) + content;
  }

  shade(path: string, opacity = 0.4, blur = 9): string {
    return this.paint.blurred(blur, `<path d="${this.fit(path)}" fill="${dusk}" opacity="${opacity}"/>`);
  }

  folds(colour: string, ...creases: readonly string[]): string {
    return `<path d="${this.fit(creases.join(''))}" fill="${darker(colour, 0.6)}" opacity="0.42"/>`;
  }

  shine(colour: string, ...creases: readonly string[]): string {
    return `<path d="${this.fit(creases.join(''))}" fill="${lighter(colour, 0.5)}" opacity="0.22"/>`;
  }

  seam(path: string, colour: string, width = 2.4, opacity = 1): string {
    return drawLine(this.fit(path), colour, width, opacity);
  }

  /** Puts a small thing on the body, such as a badge. Unlike clothes, the thing has the same shape on every body. */
  place(at: Point, angle: number, content: string): string {
    return `<g transform="translate(${this.point(at).map(roundToTenth).join(',')}) rotate(${angle})">${content}</g>`;
  }

  /** Puts `content` at the end of a limb, turned in the limb's direction. */
  atEnd(joints: readonly LimbPointAndRadius[], content: (radius: number) => string): string {
    const fitted = this.fitLimb(joints);
    const [before, end] = [fitted.at(-2), fitted.at(-1)];
    if (!before || !end) return '';
    const angle = (Math.atan2(end[1] - before[1], end[0] - before[0]) * 180) / Math.PI - 90;
    return `<g transform="translate(${end[0].toFixed(1)},${end[1].toFixed(1)}) rotate(${angle.toFixed(1)})">${content(end[2])}</g>`;
  }

  limb(joints: readonly LimbPointAndRadius[]): string {
    return limbOutline(this.fitLimb(joints));
  }
}
