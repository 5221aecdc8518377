/** `fetch`, or what stands in for it. */
export type UpstreamFetch = (url: string, init?: { readonly cache: 'no-store' }) => Promise<Response>;

/** The answer of a tile's server, read whole. */
interface UpstreamReply {
  readonly ok: boolean;
  /** Those that a tile needs. */
  readonly headers: Headers;
  readonly bytes: Uint8Array<ArrayBuffer>;
  /** Gives a copy for the page. */
  readonly forPage: () => Response;
}

// The page gets the answer under its own origin: any other header, such as one that clears its storage, would be obeyed.
const forTiles = ['Content-Type', 'Cache-Control', 'ETag', 'Last-Modified', 'Expires'];

/** Far more than a tile, a font or a style has. One that never ends would fill the memory. */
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

export const readReply = async (reply: Response): Promise<UpstreamReply> => {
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
