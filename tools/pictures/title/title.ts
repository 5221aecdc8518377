/** The pictures of the title screen: the background, the name of the game, and the buttons. */
import { readFileSync } from 'node:fs';
import { createRasterizedDrawing, type Drawing } from '../drawing.ts';
import { createFixedHourDrawing } from '../light/createSceneDrawing.ts';
import { buttonDrawings } from './buttons.ts';
import { titleLighting, titleScene } from './titleScene.ts';

/** The program's icon. The wing in the game's logo consists of the icon's three feathers. */
const icon = readFileSync('resources/icon.svg', 'utf8');
const [outer, middle, lower] = ['M6 35', 'M13 44', 'M21 53'].map((start) => icon.slice(icon.indexOf(start)).split('"')[0]);

const svg = (width: number, height: number, content: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`;

const colours = `
  <linearGradient id="wing" gradientUnits="userSpaceOnUse" x1="8" y1="56" x2="58" y2="8"><stop offset="0" stop-color="#ff8f5c"/><stop offset="1" stop-color="#ffecd0"/></linearGradient>
  <linearGradient id="letters" x2="0" y2="1"><stop offset="0.2" stop-color="#fffaf2"/><stop offset="1" stop-color="#ffd9b4"/></linearGradient>
  <linearGradient id="thread" gradientUnits="userSpaceOnUse" y1="0" x2="0" y2="64"><stop stop-color="#ffd9b0" stop-opacity="0"/>
    <stop offset="0.4" stop-color="#ffd9b0" stop-opacity="0.7"/><stop offset="1" stop-color="#ffd9b0" stop-opacity="0"/></linearGradient>
  <filter id="shade" x="-20%" y="-20%" width="140%" height="160%"><feGaussianBlur stdDeviation="16"/></filter>`;

/** The game's name with a wing above it. Threads lead from the wing to the letters. */
const logo = (): string => {
  const name = `<text x="836" y="640" font-family="Pretendard" font-weight="800" font-size="318" letter-spacing="-6" text-anchor="middle">Wingloom</text>`;
  const threads = [23, 33, 43].map((x) => `M${x} -2V66`).join('');
  const wing = `<g transform="translate(584 -34) scale(7.6)">
    <path d="${threads}" stroke="url(#thread)" stroke-width="0.9"/>
    <g fill="url(#wing)"><path d="${outer}"/><path d="${middle}"/><path d="${lower}"/></g>
    <clipPath id="front"><path d="${middle}"/></clipPath>
    <g clip-path="url(#front)"><path d="${threads}" stroke="#5c3a63" stroke-width="3"/><path d="${threads}" stroke="#ffe6c8" stroke-width="1.1"/></g></g>`;
  return svg(
    1672,
    759,
    `<defs>${colours}</defs><g fill="#1a1230" opacity="0.55" filter="url(#shade)">${name}</g>${wing}<g fill="url(#letters)">${name}</g>`,
  );
};

/** The wing and the game's name in one line, for the top of the hub map. */
const banner = (): string =>
  svg(
    900,
    180,
    `<defs>${colours}</defs><g transform="translate(24 4) scale(2.7)"><g fill="url(#wing)"><path d="${outer}"/><path d="${middle}"/><path d="${lower}"/></g></g>
    <text x="218" y="131" font-family="Pretendard" font-weight="800" font-size="132" letter-spacing="-3" fill="url(#letters)">Wingloom</text>`,
  );

export const titleDrawings: readonly Drawing[] = [
  createFixedHourDrawing('images/bgimage/main/title.png', titleScene, titleLighting),
  createRasterizedDrawing('images/bgimage/main/name.png', logo),
  createRasterizedDrawing('images/title.png', banner),
  ...buttonDrawings,
];
