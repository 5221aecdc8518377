/** Writes a weather report in short lines. The wind is always in knots, the rest in the units of the report. */

const none = '---';
const KNOTS_PER_MPS = 1.94384;

export const parseWind = (raw: string): string => {
  const [, from, speed, gust, unit] = /\b(\d{3}|VRB)(\d{2,3})(?:G(\d{2,3}))?(KT|MPS)\b/.exec(raw) ?? [];
  if (!from || !speed) return none;
  const knots = (digits: string) => (unit === 'MPS' ? String(Math.round(Number(digits) * KNOTS_PER_MPS)) : digits);
  return `${from === 'VRB' ? from : `${from}°`} ${knots(speed)}${gust ? `G${knots(gust)}` : ''}kt`;
};

/** Returns the lowest two layers of clouds. */
export const parseClouds = (raw: string): string => {
  if (/\b(?:NSC|NCD|SKC|CLR)\b/.test(raw)) return 'Clear';
  const layers = Array.from(
    raw.matchAll(/\b(FEW|SCT|BKN|OVC)(\d{3})\b/g),
    ([, cover, hundreds]) => `${cover} ${Number(hundreds) * 100}ft`,
  );
  return layers.slice(0, 2).join(' · ') || none;
};

export const parseVis = (raw: string): string => {
  const miles = /(?:^|\s)([MP]?(?:\d+ )?\d+(?:\/\d+)?)SM\b/.exec(raw)?.[1];
  if (miles) return `${miles} SM`;
  const metres = /(?<![A-Z/])\b\d{4}\b(?!Z)/.exec(raw)?.[0];
  if (!metres) return none;
  return Number(metres) >= 9999 ? '>10km' : `${Number(metres)}m`;
};

export const parseTemp = (raw: string): string => {
  const [, temperature, dewPoint] = /\b(M?\d\d)\/(M?\d\d)\b/.exec(raw) ?? [];
  return temperature && dewPoint ? `${temperature}/${dewPoint}°C`.replaceAll('M', '-') : none;
};

export const parseQnh = (raw: string): string => {
  const inches = /\bA(\d{4})\b/.exec(raw)?.[1];
  if (inches) return `${(Number(inches) / 100).toFixed(2)}"Hg`;
  const hectopascals = /\bQ(\d{4})\b/.exec(raw)?.[1];
  return hectopascals ? `${hectopascals} hPa` : none;
};
