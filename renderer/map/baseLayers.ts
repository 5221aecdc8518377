/** Creates the base layers on which the game's maps are drawn. The player's choice holds for all maps. */
import { type StyleSpecification, setWorkerUrl } from 'maplibre-gl';
import workerUrl from 'maplibre-gl/dist/maplibre-gl-worker.mjs?worker&url';
import { outsideHosts } from '../../rules/outsideHosts.ts';
import { cachedTileAddress } from '../../rules/tileAddress.ts';
import { releaseUnusedImageCache } from '../widgets/imageCache.ts';
import { type GameMap, libraryZoom } from './gameMap.ts';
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

/** Returns a style that draws the option's tiles. */
const rasterStyle = ({ url = '', subdomains = '', attribution = '', dimFilter }: MapTileOption): StyleSpecification => ({
  version: 8,
  sources: {
    tiles: {
      type: 'raster',
      tiles: [...subdomains].map((subdomain) => ownAddress(url.replace('{s}', subdomain))),
      tileSize: 256,
      attribution,
    },
  },
  layers: [
    {
      id: 'tiles',
      type: 'raster',
      source: 'tiles',
      paint: dimFilter ? { 'raster-brightness-max': 0.6, 'raster-contrast': 0.1 } : {},
    },
  ],
});

const loadStyle = async (address: string): Promise<StyleSpecification> => {
  const answer = await fetch(ownAddress(address));
  if (!answer.ok) throw new Error(`status ${answer.status}`);
  return answer.json();
};

/** Creates a base layer. Its `remove` is to be called before the map gets another one. */
export const createMapBaseLayer = (option: MapTileOption) => {
  const sign = document.createElement('i');
  sign.className = 'spinner map-waits';
  let isRemoved = false;
  return {
    /** Draws the layer on the map, with a spinner until its tiles are there. */
    addTo: async (map: GameMap): Promise<void> => {
      map.getContainer().append(sign);
      map.setTransformRequest(cacheOpenFreeMapRequest);
      map.setMaxZoom(Math.min(map.getMaxZoom(), libraryZoom(option.maxZoom)));
      try {
        const style = option.style ? await loadStyle(option.style) : rasterStyle(option);
        if (isRemoved) return;
        map.setStyle(style, { diff: false });
        map.once('idle', () => sign.remove());
      } catch (error) {
        console.warn('[map] no base layer:', error);
        sign.remove();
      }
    },
    remove: (): void => {
      isRemoved = true;
      sign.remove();
      releaseUnusedImageCache();
    },
  };
};

const storageKey = 'wl_map_tile';

export const normalizeMapTileTheme = (): MapTileTheme => {
  const saved = localStorage.getItem(storageKey);
  const known = keys.find((key) => key === saved);
  if (saved !== null && !known) saveMapTileTheme('dark');
  return known ?? 'dark';
};

export const saveMapTileTheme = (theme: MapTileTheme): void => localStorage.setItem(storageKey, theme);
