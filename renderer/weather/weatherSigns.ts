/** Weather in single characters. */

/** Of a phenomenon as a report names it, by the first letters that it contains. */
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

/** Points to where the wind comes from. */
export const windArrow = (degrees: number): string => arrows[Math.round(degrees / 45) % 8] ?? '↑';
