/** The description of an aircraft for `drawAircraft.ts`, and functions that return SVG for its windows, doors and stripes. */
import type { Mesh } from './mesh.ts';

export interface Aircraft {
  readonly length: number;
  /** The height of the aircraft's highest point above the ground, in metres. */
  readonly height: number;
  /** By how many degrees the nose points up, for an aircraft that stands on its tail wheel. */
  readonly pitch?: number;
  readonly build: (mesh: Mesh) => void;
  /**
   * SVG of the aircraft's left side: `paint` holds what is painted on it, `glass` the windows. x is in metres behind the nose, y
   * in metres above the ground.
   */
  readonly paint: string;
  readonly glass: string;
}

/** Returns SVG for a window, door or stripe with these corners. */
export const drawPolygon = (...points: readonly (readonly [number, number])[]): string =>
  `<path d="M${points.map(([x, y]) => `${x.toFixed(3)},${y.toFixed(3)}`).join('L')}Z" stroke-linejoin="round"/>`;

/** Returns SVG for a window or door with these corners, which are rounded. */
export const drawRoundedPolygon = (radius: number, ...points: readonly (readonly [number, number])[]): string => {
  const corners = points.map(([x, y], index) => {
    const toward = ([nx, ny]: readonly [number, number]): string => {
      const length = Math.hypot(nx - x, ny - y) || 1;
      const share = Math.min(0.5, radius / length);
      return `${(x + (nx - x) * share).toFixed(3)},${(y + (ny - y) * share).toFixed(3)}`;
    };
    const before = points[(index + points.length - 1) % points.length] ?? [x, y];
    const after = points[(index + 1) % points.length] ?? [x, y];
    return `${index === 0 ? 'M' : 'L'}${toward(before)}Q${x},${y} ${toward(after)}`;
  });
  return `<path d="${corners.join('')}Z"/>`;
};

export const drawRoundedRectangle = (
  x: number,
  y: number,
  width: number,
  height: number,
  round = Math.min(width, height) * 0.45,
): string => `<rect x="${x.toFixed(3)}" y="${y.toFixed(3)}" width="${width}" height="${height}" rx="${round.toFixed(3)}"/>`;

/** Returns SVG for a row of windows. `apart` is the distance from one window to the next, `y` the height of their lower edge. */
export const drawWindowRow = (from: number, to: number, y: number, apart: number, width: number, height: number): string =>
  Array.from({ length: Math.max(0, Math.round((to - from) / apart)) }, (_, index) =>
    drawRoundedRectangle(from + index * apart, y, width, height),
  ).join('');

export const drawOutline = (content: string, breadth: number, colour = '#7d8294'): string =>
  `<g fill="none" stroke="${colour}" stroke-width="${breadth}">${content}</g>`;
