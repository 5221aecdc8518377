/** What the window can load: the interface's own files, and the tiles of its map. */
import path from 'node:path';
import type { SchemeHandler, WindowContents } from '../../desktop/desktop.ts';
import { fileResponse } from '../../desktop/system/fileResponse.ts';
import { outsideHosts } from '../../rules/outsideHosts.ts';
import { createAppFilesHandler, rendererDevRootUrl } from './appFiles.ts';
import type { Route } from './outsideAddresses.ts';
import { createTileHandler } from './tiles/tileScheme.ts';
import { readReply } from './tiles/upstream.ts';

interface SchemeServices {
  /** Holds the bundles of the main process and of the page. */
  readonly bundles: string;
  readonly tileCache: string;
  /** Of the maps' services. */
  readonly route: Route;
  /** Of a development server: the interface then comes from there. */
  readonly devPageUrl?: string;
}

export const createSchemes = ({ bundles, tileCache, route, devPageUrl }: SchemeServices): WindowContents['schemes'] => ({
  app: devPageUrl ? createDevPageHandler(devPageUrl) : createAppFilesHandler(path.join(bundles, 'renderer'), fileResponse),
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

const createDevPageHandler = (address: string): SchemeHandler => {
  const root = rendererDevRootUrl(address);
  return async ({ url }) => {
    const { pathname, search } = new URL(url);
    const reply = await readReply(await fetch(root + pathname.slice(1) + search));
    return reply.forPage();
  };
};
