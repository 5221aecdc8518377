/** Returns symbols for the weather and the wind. */

/** The symbols for the weather codes of a report. The first entry whose letters occur in a code is used. */
const phenomenonSigns: readonly (readonly [letters: RegExp, sign: string])[] = [
  [/TS/, '⛈'],
  [/SN|GS|GR/, '🌨'],
  [/FG/, '🌫'],
  [/FZ|RA/, '🌧'],
  [/DZ/, '🌦'],
  [/BR/, '🌫'],
  [/HZ/, '😶‍🌫️'],
  [/SQ/, '🌀'],
];

export const phenIcon = (phenomenon: string): string => phenomenonSigns.find(([letters]) => letters.test(phenomenon))?.[1] ?? '🌡';

const arrows = ['↑', '↗', '→', '↘', '↓', '↙', '←', '↖'] as const;

/** Returns an arrow that points to where the wind comes from. */
export const windArrow = (degrees: number): string => arrows[Math.round(degrees / 45) % 8] ?? '↑';
