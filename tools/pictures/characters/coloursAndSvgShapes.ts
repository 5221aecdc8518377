/** Helpers for drawing people: colours in the light of dusk, gradients, soft shadows. */

/** `shadow` is mixed into colours to make them darker, `sunlight` to make them lighter. */
const shadow = '#2e1f45';
const sunlight = '#fff0d6';

const channels = (colour: string): number[] => [1, 3, 5].map((at) => Number.parseInt(colour.slice(at, at + 2), 16));

export const mixColours = (from: string, to: string, part: number): string => {
  const target = channels(to);
  const mixed = channels(from).map((value, at) => Math.round(value + ((target[at] ?? 0) - value) * part));
  return `#${mixed.map((value) => value.toString(16).padStart(2, '0')).join('')}`;
};
/** Returns how bright a colour is, from 0 for black to 1 for white. */
export const brightness = (colour: string): number => {
  const [red = 0, green = 0, blue = 0] = channels(colour);
  return (red * 0.3 + green * 0.59 + blue * 0.11) / 255;
};
export const darker = (colour: string, part: number): string => mixColours(colour, shadow, part);
export const lighter = (colour: string, part: number): string => mixColours(colour, sunlight, part);
/** Returns the redder tone that skin has where it is shaded or thin. */
export const reddenSkinColour = (skin: string): string => mixColours(skin, '#a8434f', 0.34);
/** Returns the colour of the thin line around a shape. */
export const lineColourOf = (colour: string): string => darker(colour, 0.55);

type Stop = readonly [offset: number, colour: string, opacity?: number];
type Line = readonly [x1: number, y1: number, x2: number, y2: number];

/** Collects the gradients, clip paths and filters that a picture refers to. Each picture needs a `SvgDefinitions` of its own. */
export class SvgDefinitions {
  private readonly definitions: string[] = [];
  private readonly names = new Map<string, string>();

  /** Returns a reference to a gradient. The positions of its two ends are shares of the shape's width and height. */
  gradient([x1, y1, x2, y2]: Line, ...stops: readonly Stop[]): string {
    return this.define(
      (id) => `<linearGradient id="${id}" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}">${stopsOf(stops)}</linearGradient>`,
    );
  }

  glow(...stops: readonly Stop[]): string {
    return this.define((id) => `<radialGradient id="${id}">${stopsOf(stops)}</radialGradient>`);
  }

  /** Shows only the part of `content` that is inside the path. */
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

  /** Makes a part of the body look round, with a shadow along its left edge and sunlight along its right edge. */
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

  /** Adds a gradient, clip path or filter, and returns a reference to it. Equal ones are written only once. */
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

export const drawOutlinedShape = (path: string, fill: string, line: string, width = 2.4): string =>
  `<path d="${path}" fill="${fill}" stroke="${line}" stroke-width="${width}" stroke-linejoin="round"/>`;

export const drawLine = (path: string, colour: string, width: number, opacity = 1): string =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" opacity="${opacity}"/>`;
