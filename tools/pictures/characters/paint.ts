/** Brushes for drawing people: colours in the light of dusk, soft shadows, folds. */

/** Colours that a shadow and the low sun give to whatever they fall on. */
const shadow = '#2e1f45';
const sunlight = '#fff0d6';

const channels = (colour: string): number[] => [1, 3, 5].map((at) => Number.parseInt(colour.slice(at, at + 2), 16));

export const mix = (from: string, to: string, part: number): string => {
  const target = channels(to);
  const mixed = channels(from).map((value, at) => Math.round(value + ((target[at] ?? 0) - value) * part));
  return `#${mixed.map((value) => value.toString(16).padStart(2, '0')).join('')}`;
};
/** From 0, black, to 1. */
export const brightness = (colour: string): number => {
  const [red = 0, green = 0, blue = 0] = channels(colour);
  return (red * 0.3 + green * 0.59 + blue * 0.11) / 255;
};
export const darker = (colour: string, part: number): string => mix(colour, shadow, part);
export const lighter = (colour: string, part: number): string => mix(colour, sunlight, part);
/** Blood under the skin: where it is shaded or thin. */
export const warmSkin = (skin: string): string => mix(skin, '#a8434f', 0.34);
/** The thin line around a shape. */
export const lineOf = (colour: string): string => darker(colour, 0.55);

type Stop = readonly [offset: number, colour: string, opacity?: number];
type Line = readonly [x1: number, y1: number, x2: number, y2: number];

/** Collects what shapes refer to: gradients, clips and filters. One for each picture, so that names are its own. */
export class Paint {
  private readonly definitions: string[] = [];
  private readonly names = new Map<string, string>();

  /** Across the shape's own box, from 0 to 1. */
  gradient([x1, y1, x2, y2]: Line, ...stops: readonly Stop[]): string {
    return this.define(
      (id) => `<linearGradient id="${id}" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}">${stopsOf(stops)}</linearGradient>`,
    );
  }

  glow(...stops: readonly Stop[]): string {
    return this.define((id) => `<radialGradient id="${id}">${stopsOf(stops)}</radialGradient>`);
  }

  /** Shows of `content` only what lies inside the path. */
  inside(path: string, content: string): string {
    const clip = this.define((id) => `<clipPath id="${id}"><path d="${path}"/></clipPath>`);
    return `<g clip-path="${clip}">${content}</g>`;
  }

  blurred(radius: number, content: string): string {
    const filter = this.define(
      (id) =>
        `<filter id="${id}" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="${radius}"/></filter>`,
    );
    return `<g filter="${filter}">${content}</g>`;
  }

  /** Gives a part of the body its roundness: shadow along its left edge, the sun along its right. */
  round(depth: number, content: string): string {
    const filter = this.define(
      (id) => `<filter id="${id}" x="-5%" y="-5%" width="110%" height="110%" color-interpolation-filters="sRGB">
        <feOffset in="SourceAlpha" dx="${depth}" dy="${-depth * 0.35}"/><feGaussianBlur stdDeviation="${depth * 0.7}" result="lit"/>
        <feComposite in="SourceAlpha" in2="lit" operator="out" result="turned"/>
        <feFlood flood-color="${shadow}" flood-opacity="0.5"/><feComposite in2="turned" operator="in" result="shade"/>
        <feOffset in="SourceAlpha" dx="${-depth * 0.22}" dy="${depth * 0.2}"/><feGaussianBlur stdDeviation="${depth * 0.1}" result="dim"/>
        <feComposite in="SourceAlpha" in2="dim" operator="out" result="edge"/>
        <feFlood flood-color="#ffdcae" flood-opacity="0.55"/><feComposite in2="edge" operator="in" result="sun"/>
        <feMerge><feMergeNode in="SourceGraphic"/><feMergeNode in="shade"/><feMergeNode in="sun"/></feMerge>
      </filter>`,
    );
    return `<g filter="${filter}">${content}</g>`;
  }

  toString(): string {
    return `<defs>${this.definitions.join('')}</defs>`;
  }

  /** The same definition is written once. */
  private define(write: (id: string) => string): string {
    const text = write('');
    const known = this.names.get(text);
    if (known) return `url(#${known})`;
    const id = `p${this.names.size}`;
    this.names.set(text, id);
    this.definitions.push(write(id));
    return `url(#${id})`;
  }
}

const stopsOf = (stops: readonly Stop[]): string =>
  stops
    .map(([offset, colour, opacity = 1]) => `<stop offset="${offset}" stop-color="${colour}" stop-opacity="${opacity}"/>`)
    .join('');

/** A filled shape with its thin line. */
export const shape = (path: string, fill: string, line: string, width = 2.4): string =>
  `<path d="${path}" fill="${fill}" stroke="${line}" stroke-width="${width}" stroke-linejoin="round"/>`;

export const stroke = (path: string, colour: string, width: number, opacity = 1): string =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" opacity="${opacity}"/>`;
