/** Downloads from a tile server, in the same way as `fetch`. */
export type FetchTile = (url: string, init?: { readonly cache: 'no-store' }) => Promise<Response>;

/** An answer that has been read completely, mostly from a tile server. */
interface UpstreamReply {
  readonly ok: boolean;
  /** Only the headers that the page needs for a tile. */
  readonly headers: Headers;
  readonly bytes: Uint8Array<ArrayBuffer>;
  /** Returns a new response for the page. */
  readonly forPage: () => Response;
}

// Only these headers of the tile server reach the page. The browser would obey any other header as if the game had sent it, even
// one that deletes the page's storage.
const forTiles = ['Content-Type', 'Cache-Control', 'ETag', 'Last-Modified', 'Expires'];

/** The size limit for an answer, because an endless one would fill the memory. Tiles, fonts and styles are much smaller. */
const LARGEST_BYTES = 64 * 1024 * 1024;

const readBytes = async ({ body }: Response): Promise<Uint8Array<ArrayBuffer>> => {
  const pieces: Uint8Array[] = [];
  let length = 0;
  for await (const piece of body ?? []) {
    length += piece.length;
    if (length > LARGEST_BYTES) throw new Error('TILE_TOO_LARGE');
    pieces.push(piece);
  }
  return Buffer.concat(pieces, length);
};

export const readReplyForPage = async (reply: Response): Promise<UpstreamReply> => {
  const { ok, status, statusText } = reply;
  const bytes = await readBytes(reply);
  const headers = new Headers();
  for (const name of forTiles) {
    const value = reply.headers.get(name);
    if (value !== null) headers.set(name, value);
  }
  // Some statuses allow no body, not even an empty one.
  const forPage = () => new Response(bytes.length > 0 ? bytes : null, { status, statusText, headers });
  return { ok, headers, bytes, forPage };
};
