/** `fetch`, or what stands in for it. */
export type UpstreamFetch = (url: string, init?: { readonly cache: 'no-store' }) => Promise<Response>;

/** The answer of a tile's server, read whole. */
interface UpstreamReply {
  readonly ok: boolean;
  readonly headers: Headers;
  readonly bytes: Uint8Array<ArrayBuffer>;
  /** Gives a copy for the page. */
  readonly forPage: () => Response;
}

// The body has been unpacked by now, and no cookie of another server belongs to the page's origin.
const notForPage = ['Content-Encoding', 'Content-Length', 'Transfer-Encoding', 'Set-Cookie'];

export const readReply = async (reply: Response): Promise<UpstreamReply> => {
  const { ok, status, statusText } = reply;
  const bytes = new Uint8Array(await reply.arrayBuffer());
  const headers = new Headers(reply.headers);
  for (const name of notForPage) headers.delete(name);
  // Some statuses allow no body, not even an empty one.
  const forPage = () => new Response(bytes.length > 0 ? bytes : null, { status, statusText, headers });
  return { ok, headers, bytes, forPage };
};
