/** Draws a tile of the terrain layer: a picture with relief, water, borders and names. */
import { createRequire } from 'node:module';
import { renderAsync } from '@resvg/resvg-js';
import type { Terrain } from './elevation.ts';
import type { MapShapesAndLabels } from './mapShapesAndLabels.ts';
import type { PlacedLabel } from './rasterLabels.ts';
import { TILE_PIXELS } from './rasterLabels.ts';
import { paintRelief, RELIEF_POINTS_PER_SIDE, TILE_MARGIN_IN_POINTS, type Tile } from './relief.ts';

/**
 * Coordinates in the shapes are taken to run from 0 to 4096 across a tile. The scale of 256 / 4096
 * = 0.0625 shrinks line widths too, so a stroke-width of 14 comes out 0.875 pixels wide.
 */
const EXTENT = 4096;
const sea = '#a8cbe0';

export interface TerrainServices {
  readonly world: MapShapesAndLabels;
  readonly terrainAt: (lat: number, lon: number) => Terrain;
  readonly labelsOf: (tile: Tile) => readonly PlacedLabel[];
}

type LayerName = 'land' | 'lakes' | 'coasts' | 'borders';

/**
 * Joins a whole layer into one string of path data, in which each line starts with its own M: the
 * points 0,0 and 10,0 become "M0 0L10 0". A tile without such shapes gives an empty string, which
 * terrainTile relies on to recognise open sea.
 */
const pathOf = ({ layers }: MapShapesAndLabels, name: LayerName, { z, x, y }: Tile): string => {
  const features = layers[name].getTile(z, x, y)?.features ?? [];
  const lines = features.flatMap(({ geometry }) => geometry as [number, number][][]);
  const draw = (points: readonly (readonly [number, number])[]) => `M${points.map((at) => at.join(' ')).join('L')}`;
  return lines.map(draw).join('');
};

const escapeText = (text: string): string => text.replace(/[&<]/g, (sign) => `&#${sign.charCodeAt(0)};`);

/**
 * Label positions count from the corner of the world map, so the tile's own corner is subtracted.
 * A name at x = 1000 lands at 1000 - 768 = 232 on tile 3 and at 1000 - 1024 = -24 on tile 4, so
 * each picture shows its part of the name.
 */
const drawLabel = ({ name, isCountry, x, y, size }: PlacedLabel, tile: Tile): string => {
  const [left, top] = [x - tile.x * TILE_PIXELS, y - tile.y * TILE_PIXELS];
  const text = escapeText(name);
  if (isCountry) {
    return `<text x="${left}" y="${top + size * 0.35}" font-size="${size}" text-anchor="middle" letter-spacing="${size * 0.12}" class="country">${text}</text>`;
  }
  const dot = `<circle cx="${left}" cy="${top}" r="1.8" fill="#3d3a44"/>`;
  return `${dot}<text x="${left + 5}" y="${top + size * 0.35}" font-size="${size}" class="city">${text}</text>`;
};

const fontFiles = ['Medium', 'SemiBold'].map((weight) =>
  createRequire(import.meta.url).resolve(`pretendard/dist/public/static/Pretendard-${weight}.otf`),
);

export const terrainTile = async ({ world, terrainAt, labelsOf }: TerrainServices, tile: Tile): Promise<Buffer> => {
  // The names on the left must stay in the same order as the list, because the paths are matched
  // by position.
  const [land, lakes, coasts, borders] = (['land', 'lakes', 'coasts', 'borders'] as const).map((name) =>
    pathOf(world, name, tile),
  );
  // Relief is costly: terrainAt is asked for 133 × 133 points. A tile without land skips it, and
  // the empty string also drops the image element below.
  const relief = land ? paintRelief(tile, terrainAt).toString('base64') : '';
  // One relief point covers 256 / (132 - 4) = 2 pixels. The picture therefore starts at -4 and is
  // 264 pixels wide, which pushes the margin of two points outside the tile on every side.
  const pixel = TILE_PIXELS / (RELIEF_POINTS_PER_SIDE - 2 * TILE_MARGIN_IN_POINTS);
  const [corner, side] = [-TILE_MARGIN_IN_POINTS * pixel, RELIEF_POINTS_PER_SIDE * pixel];
  const scale = `transform="scale(${TILE_PIXELS / EXTENT})"`;
  // Later elements cover earlier ones: sea, relief cut to the shape of the land, lakes, coasts,
  // borders, and names on top. The clip path needs the scale itself, because the image it cuts is
  // measured in pixels.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${TILE_PIXELS}" height="${TILE_PIXELS}">
    <style>
      text { font-family: Pretendard; font-weight: 500; paint-order: stroke; stroke: #ffffffd0; stroke-width: 2.4px; stroke-linejoin: round }
      .city { fill: #37343d }
      .country { fill: #6b5a63; font-weight: 600 }
    </style>
    <clipPath id="land"><path ${scale} clip-rule="evenodd" d="${land}"/></clipPath>
    <rect width="100%" height="100%" fill="${sea}"/>
    ${relief && `<image clip-path="url(#land)" x="${corner}" y="${corner}" width="${side}" height="${side}" href="data:image/png;base64,${relief}"/>`}
    <g ${scale} fill="none" stroke-linejoin="round">
      <path d="${lakes}" fill="${sea}" stroke="#6f9ab4" stroke-width="10"/>
      <path d="${coasts}" stroke="#6f9ab4" stroke-width="14"/>
      <path d="${borders}" stroke="#7d5f78" stroke-opacity="0.7" stroke-width="${tile.z < 4 ? 11 : 18}" stroke-dasharray="70 30"/>
    </g>
    ${labelsOf(tile)
      .map((label) => drawLabel(label, tile))
      .join('')}
  </svg>`;
  // System fonts stay off, so names are drawn with the two font files above, whatever is installed
  // on the machine.
  return (await renderAsync(svg, { font: { fontFiles, loadSystemFonts: false, defaultFontFamily: 'Pretendard' } })).asPng();
};
