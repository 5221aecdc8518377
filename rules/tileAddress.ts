/** How the page spells the address of a map tile that the main process keeps on disk, and the way back. */

/** `https://tiles.example/a/b?c` becomes `/-/stadia-tile/tiles.example/a/b?c`, an address of the page's own origin. */
export const cachedTileAddress = (upstreamUrl: string): string => upstreamUrl.replace(/^https:\/\//, '/-/stadia-tile/');

interface TileRequestUrl {
  readonly host: string;
  readonly pathname: string;
  readonly search: string;
}

/** Takes the request that the page's address arrives as: `stadia-tile://tiles.example/a/b?c`. */
export const stadiaUpstreamUrl = ({ host, pathname, search }: TileRequestUrl): string => `https://${host}${pathname}${search}`;
