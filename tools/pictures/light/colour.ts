/** Colours as amounts of light, which can be added and mixed. */

export type Rgb = readonly [red: number, green: number, blue: number];

const toLight = (value: number): number => (value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4);

/** Returns the amount of light that a colour on the screen stands for. A `strength` of 2 doubles it. */
export const lightFromHex = (hex: string, strength = 1): Rgb => {
  const value = Number.parseInt(hex.slice(1), 16);
  const channel = (shift: number) => toLight(((value >> shift) & 255) / 255) * strength;
  return [channel(16), channel(8), channel(0)];
};

export const mixRgb = (from: Rgb, to: Rgb, share: number): Rgb => [
  from[0] + (to[0] - from[0]) * share,
  from[1] + (to[1] - from[1]) * share,
  from[2] + (to[2] - from[2]) * share,
];

export const scaleRgb = (colour: Rgb, factor: number): Rgb => [colour[0] * factor, colour[1] * factor, colour[2] * factor];
