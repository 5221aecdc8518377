/** Outside services that the shell reaches, or sends the player to. Functions take them as arguments. */
export interface OutsideAddresses {
  /** Serves the vector map's styles, fonts and tiles. */
  readonly vectorTileHost: string;
  /** Serves the terrain layer under the subdomains a, b and c. */
  readonly terrainTileHost: string;
  /** The first two take a post's text in the query key `text`. */
  readonly socialSites: Readonly<Record<'x' | 'threads' | 'facebook', string>>;
}

export const outsideAddresses: OutsideAddresses = {
  vectorTileHost: 'tiles.openfreemap.org',
  terrainTileHost: 'tile.opentopomap.org',
  socialSites: {
    x: 'https://x.com/intent/tweet',
    threads: 'https://www.threads.com/intent/post',
    facebook: 'https://www.facebook.com/',
  },
};
