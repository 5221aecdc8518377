/** How the vector maps look. Text is drawn with the fonts of the page: no glyph files are needed. */
import type { LayerSpecification, StyleSpecification } from 'maplibre-gl';
import { TILE_MAX_ZOOM } from './mapShapesAndLabels.ts';

interface Palette {
  readonly sea: string;
  readonly land: string;
  readonly coast: string;
  /** The colour of the shallow water along all coasts. */
  readonly shallows: string;
  readonly border: string;
  readonly country: string;
  readonly city: string;
  /** The colour of the outline around all letters. */
  readonly halo: string;
}

const palettes = {
  dark: {
    sea: '#100e23',
    land: '#2c2548',
    coast: '#5c4d7c',
    shallows: '#1b1738',
    border: '#67567f',
    country: '#b7a3bd',
    city: '#e2d0cf',
    halo: '#1b1731',
  },
  fiord: {
    sea: '#2b3853',
    land: '#46557a',
    coast: '#7486ad',
    shallows: '#334264',
    border: '#8494b8',
    country: '#c5d0e6',
    city: '#eef2fa',
    halo: '#35425f',
  },
  positron: {
    sea: '#cdd6de',
    land: '#f5f2ee',
    coast: '#b3bfc9',
    shallows: '#d9e0e6',
    border: '#c8bfc0',
    country: '#8b8390',
    city: '#5b5566',
    halo: '#fbfaf8',
  },
} as const satisfies Readonly<Record<string, Palette>>;

type StyleName = keyof typeof palettes;

export const isStyleName = (name: string): name is StyleName => Object.hasOwn(palettes, name);

const source = 'planet';
const font = ['Pretendard Variable', 'system-ui', 'sans-serif'];

const layersOf = ({ sea, land, coast, shallows, border, country, city, halo }: Palette): LayerSpecification[] => [
  { id: 'sea', type: 'background', paint: { 'background-color': sea } },
  {
    id: 'shallows',
    type: 'line',
    source,
    'source-layer': 'coasts',
    layout: { 'line-join': 'round' },
    paint: {
      'line-color': shallows,
      'line-width': ['interpolate', ['linear'], ['zoom'], 1, 3, 4, 10, 8, 28],
      'line-blur': ['interpolate', ['linear'], ['zoom'], 1, 2, 4, 6, 8, 18],
    },
  },
  { id: 'land', type: 'fill', source, 'source-layer': 'land', paint: { 'fill-color': land } },
  { id: 'lake', type: 'fill', source, 'source-layer': 'lakes', paint: { 'fill-color': sea, 'fill-outline-color': coast } },
  {
    id: 'coast',
    type: 'line',
    source,
    'source-layer': 'coasts',
    paint: { 'line-color': coast, 'line-width': ['interpolate', ['linear'], ['zoom'], 1, 0.4, 6, 1, 10, 1.6] },
  },
  {
    id: 'border',
    type: 'line',
    source,
    'source-layer': 'borders',
    layout: { 'line-join': 'round' },
    paint: {
      'line-color': border,
      'line-width': ['interpolate', ['linear'], ['zoom'], 1, 0.4, 5, 1, 10, 2],
      'line-dasharray': [4, 2],
    },
  },
  {
    id: 'city',
    type: 'symbol',
    source,
    'source-layer': 'cities',
    minzoom: 3,
    filter: ['<=', ['get', 'rank'], ['step', ['zoom'], 1, 4, 2, 5, 3, 6, 4, 7, 5, 8.5, 6]],
    layout: {
      // The dot is part of the text, so that it disappears together with a name that finds no room.
      'text-field': ['format', '•', { 'font-scale': 0.8 }, ' ', {}, ['get', 'name'], {}],
      'text-font': font,
      'text-size': [
        'interpolate',
        ['linear'],
        ['zoom'],
        3,
        ['-', 12, ['get', 'rank']],
        8,
        ['-', 17, ['*', 1.2, ['get', 'rank']]],
      ],
      'text-anchor': 'left',
      // The text begins a little to the right, so that an airport's dot on the town doesn't cover the first letter.
      'text-offset': [0.45, 0],
      'text-max-width': 8,
      'symbol-sort-key': ['get', 'rank'],
    },
    paint: { 'text-color': city, 'text-halo-color': halo, 'text-halo-width': 1.2 },
  },
  {
    id: 'country',
    type: 'symbol',
    source,
    'source-layer': 'countries',
    maxzoom: 8,
    filter: ['<=', ['get', 'rank'], ['step', ['zoom'], 1, 2, 2, 3, 3, 4, 4, 5, 5, 6.5, 6]],
    layout: {
      'text-field': ['get', 'name'],
      'text-font': font,
      'text-transform': 'uppercase',
      'text-letter-spacing': 0.14,
      'text-size': [
        'interpolate',
        ['linear'],
        ['zoom'],
        1,
        ['-', 11, ['get', 'rank']],
        6,
        ['-', 19, ['*', 1.5, ['get', 'rank']]],
      ],
      'text-max-width': 7,
      'symbol-sort-key': ['get', 'rank'],
    },
    paint: { 'text-color': country, 'text-halo-color': halo, 'text-halo-width': 1.4 },
  },
];

/** `tileHost` is the part of the tiles' address before "/planet/". */
export const createStyle = (name: StyleName, tileHost: string): StyleSpecification => ({
  version: 8,
  name,
  sources: {
    [source]: {
      type: 'vector',
      tiles: [`${tileHost}/planet/{z}/{x}/{y}.pbf`],
      maxzoom: TILE_MAX_ZOOM,
      attribution: 'Natural Earth',
    },
  },
  layers: layersOf(palettes[name]),
});
