/**
 * Converts the address of a map tile to an address of the page's own origin, and back. The main process answers requests for
 * these addresses, and keeps the tiles on disk.
 */

/** `https://tiles.example/a/b?c` becomes `/-/stadia-tile/tiles.example/a/b?c`, an address of the page's own origin. */
export const cachedTileAddress = (upstreamUrl: string): string => upstreamUrl.replace(/^https:\/\//, '/-/stadia-tile/');

interface TileRequestUrl {
  readonly host: string;
  readonly pathname: string;
  readonly search: string;
}

/** Returns the tile's address on its server. The page's request arrives as `stadia-tile://tiles.example/a/b?c`. */
export const stadiaUpstreamUrl = ({ host, pathname, search }: TileRequestUrl): string => `https://${host}${pathname}${search}`;
