/** Creates the base layers on which the game's maps are drawn. The player's choice holds for all maps. */
import { maplibreGL } from '@maplibre/maplibre-gl-leaflet';
import { type Layer, type Map as LeafletMap, tileLayer } from 'leaflet';
import { setWorkerUrl } from 'maplibre-gl';
import workerUrl from 'maplibre-gl/dist/maplibre-gl-worker.mjs?worker&url';
import { outsideHosts } from '../../rules/outsideHosts.ts';
import { cachedTileAddress } from '../../rules/tileAddress.ts';
import { releaseUnusedImageCache } from '../widgets/imageCache.ts';
import { safeAttribution } from './attribution.ts';
import './map.css';

setWorkerUrl(workerUrl);

const keys = ['dark', 'fiord', 'positron', 'terrain'] as const;
type MapTileTheme = (typeof keys)[number];

export interface MapTileOption {
  readonly key: MapTileTheme;
  readonly label: string;
  readonly maxZoom: number;
  /** The address of the style, for vector layers. */
  readonly style?: string;
  /** The address of the tiles, for the raster layer. */
  readonly url?: string;
  readonly attribution?: string;
  readonly subdomains?: string;
  readonly dimFilter?: boolean;
}

/** Returns the base layers that the player can choose. The first layer is used if the saved choice isn't among them. */
export const createMapTileOptions = (maxZoom: number): readonly [MapTileOption, ...MapTileOption[]] => {
  const vector = (key: MapTileTheme, label: string): MapTileOption => ({
    key,
    label,
    maxZoom,
    style: `https://${outsideHosts.vectorTiles}/styles/${key}`,
  });
  return [
    vector('dark', 'Dark'),
    vector('fiord', 'Fiord'),
    vector('positron', 'Positron'),
    {
      key: 'terrain',
      label: 'OpenTopoMap',
      maxZoom,
      url: `https://{s}.${outsideHosts.terrainTiles}/{z}/{x}/{y}.png`,
      attribution: '© OpenTopoMap (CC-BY-SA)',
      subdomains: 'abc',
      dimFilter: true,
    },
  ];
};

/** Returns an address that leads through the main process, which caches the map's tiles. */
const ownAddress = (address: string): string => location.origin + cachedTileAddress(address);

const cacheOpenFreeMapRequest = (url: string): { url: string } => ({
  url: url.startsWith(`https://${outsideHosts.vectorTiles}/`) ? ownAddress(url) : url,
});

const createVectorLayer = (style: string, maxZoom: number): Layer => {
  const layer = maplibreGL({ style: ownAddress(style), maxZoom, transformRequest: cacheOpenFreeMapRequest });
  // `showSpinnerUntilDrawn` waits for `tileload` or `tileerror`. A raster layer sends these events by itself. For a vector layer,
  // they are sent here.
  layer.on('add', () => {
    const map = layer.getMaplibreMap();
    map.on('sourcedata', ({ tile }) => {
      if (tile) map.once('render', () => layer.fire('tileload'));
    });
    map.on('error', () => layer.fire('tileerror'));
  });
  const read = layer.getAttribution?.bind(layer);
  let shown = '';
  // Leaflet asks for the attribution again when it removes the layer. By then the layer may have lost the text, so `shown` keeps
  // it.
  layer.getAttribution = () => {
    shown = safeAttribution(read?.() ?? '') || shown;
    return shown;
  };
  return layer;
};

export const createMapBaseLayer = ({ style, url = '', ...option }: MapTileOption): Layer => {
  const layer = style
    ? createVectorLayer(style, option.maxZoom)
    : tileLayer(ownAddress(url), {
        maxZoom: option.maxZoom,
        attribution: option.attribution,
        subdomains: option.subdomains,
        className: option.dimFilter ? 'dimmed-tiles' : '',
      });
  return layer.on('remove', releaseUnusedImageCache);
};

/** Shows a spinner until the first tiles are drawn. */
export const showSpinnerUntilDrawn = (map: LeafletMap, layer: Layer): void => {
  const sign = document.createElement('i');
  sign.className = 'spinner map-waits';
  map.getContainer().append(sign);
  layer.once('tileload tileerror remove', () => sign.remove());
};

const storageKey = 'wl_map_tile';

export const normalizeMapTileTheme = (): MapTileTheme => {
  const saved = localStorage.getItem(storageKey);
  const known = keys.find((key) => key === saved);
  if (saved !== null && !known) saveMapTileTheme('dark');
  return known ?? 'dark';
};

export const saveMapTileTheme = (theme: MapTileTheme): void => localStorage.setItem(storageKey, theme);
