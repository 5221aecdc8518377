/** Serves what the window loads beside the interface's own files: the tiles of its map. */
import type { SchemeHandler, WindowContents } from '../../desktop/desktop.ts';
import { serveFile } from '../../desktop/system/serveFile.ts';
import { outsideHosts } from '../../rules/outsideHosts.ts';
import { createTileHandler } from './tiles/serveMapTiles.ts';
import type { ResolveAddress } from './webServiceAddresses.ts';

interface SchemeServices {
  readonly tileCache: string;
  /** Returns the address and headers with which a request to a map service is really sent. */
  readonly route: ResolveAddress;
}

export const createUrlSchemes = ({ tileCache, route }: SchemeServices): WindowContents['schemes'] => ({
  'stadia-tile': createTileScheme(tileCache, route),
});

const createTileScheme = (cacheFolder: string, route: ResolveAddress): SchemeHandler => {
  // The `User-Agent` header of the page's browser. It is sent along, because some tile servers refuse requests without one.
  let userAgent = '';
  const handle = createTileHandler({
    vectorTileHost: outsideHosts.vectorTiles,
    terrainTileHost: outsideHosts.terrainTiles,
    cacheFolder,
    upstreamFetch: (url, init) => {
      const { address, headers } = route(url);
      return fetch(address, { ...init, headers: { ...headers, 'user-agent': userAgent } } as RequestInit);
    },
    fileResponse: serveFile,
  });
  return (request) => {
    userAgent = request.headers.get('user-agent') ?? userAgent;
    return handle(request);
  };
};
