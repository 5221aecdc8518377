/** What the window can load: the interface's own files, and the tiles of its map. */
import path from 'node:path';
import type { SchemeHandler, WindowOptions } from '../../desktop/desktop.ts';
import { fileResponse } from '../../desktop/system/fileResponse.ts';
import { createAppFilesHandler, rendererDevRootUrl } from './appFiles.ts';
import { outsideAddresses } from './outsideAddresses.ts';
import { createTileHandler } from './tiles/tileScheme.ts';
import { readReply, type UpstreamFetch } from './tiles/upstream.ts';

export interface SchemeFolders {
  /** Holds the bundles of the main process and of the page. */
  readonly bundles: string;
  readonly tileCache: string;
}

/** With the address of a development server the interface comes from there. */
export const createSchemes = ({ bundles, tileCache }: SchemeFolders, devPageUrl?: string): WindowOptions['schemes'] => ({
  app: devPageUrl ? createDevPageHandler(devPageUrl) : createAppFilesHandler(path.join(bundles, 'renderer'), fileResponse),
  'stadia-tile': createTileHandler({
    ...outsideAddresses,
    cacheFolder: tileCache,
    // Node's fetch heeds `cache`, though its type doesn't say so.
    upstreamFetch: fetch as UpstreamFetch,
    fileResponse,
  }),
});

const createDevPageHandler = (address: string): SchemeHandler => {
  const root = rendererDevRootUrl(address);
  return async ({ url }) => {
    const { pathname, search } = new URL(url);
    const reply = await readReply(await fetch(root + pathname.slice(1) + search));
    return reply.forPage();
  };
};
