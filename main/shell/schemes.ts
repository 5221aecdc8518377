/** What the window can load beside the interface's own files: the tiles of its map. */
import type { SchemeHandler, WindowContents } from '../../desktop/desktop.ts';
import { fileResponse } from '../../desktop/system/fileResponse.ts';
import { outsideHosts } from '../../rules/outsideHosts.ts';
import type { Route } from './outsideAddresses.ts';
import { createTileHandler } from './tiles/tileScheme.ts';

interface SchemeServices {
  readonly tileCache: string;
  /** Of the maps' services. */
  readonly route: Route;
}

export const createSchemes = ({ tileCache, route }: SchemeServices): WindowContents['schemes'] => ({
  'stadia-tile': createTileScheme(tileCache, route),
});

const createTileScheme = (cacheFolder: string, route: Route): SchemeHandler => {
  // Some tile servers turn away whoever doesn't name a browser. Every request comes from the one page.
  let userAgent = '';
  const handle = createTileHandler({
    vectorTileHost: outsideHosts.vectorTiles,
    terrainTileHost: outsideHosts.terrainTiles,
    cacheFolder,
    upstreamFetch: (url, init) => {
      const { address, headers } = route(url);
      // Node's fetch heeds `cache`, though its type doesn't say so.
      return fetch(address, { ...init, headers: { ...headers, 'user-agent': userAgent } } as RequestInit);
    },
    fileResponse,
  });
  return (request) => {
    userAgent = request.headers.get('user-agent') ?? userAgent;
    return handle(request);
  };
};
