/** Serves the interface's own files to the window. */
import { stat } from 'node:fs/promises';
import { resolve, sep } from 'node:path';
import type { SchemeHandler } from '../../desktop/desktop.ts';

/** Returns a response with the file, or with the byte range of it that was requested. For a missing file, the status is 404. */
export type ServeFile = (path: string, request: Request) => Promise<Response>;

/** Returns the path of the requested file. Throws when the address contains an invalid escape sequence, such as "%zz". */
const appAssetPathname = (requestUrl: string): string => {
  const { pathname } = new URL(requestUrl);
  return decodeURIComponent(pathname === '' || pathname === '/' ? '/index.html' : pathname);
};

export const createAppFilesHandler =
  (interfaceFolder: string, serveFile: ServeFile): SchemeHandler =>
  async (request) => {
    const folder = resolve(interfaceFolder);
    const file = resolve(folder, `.${appAssetPathname(request.url)}`);
    if (!file.startsWith(folder + sep)) return new Response(null, { status: 400 });
    const response = await serveFile(file, request);
    return withContentLength(response, await fileSize(file));
  };

const fileSize = async (path: string): Promise<number | undefined> => {
  try {
    return (await stat(path)).size;
  } catch {
    return undefined;
  }
};

export const withContentLength = (response: Response, size: number | undefined): Response => {
  // Only a whole file gets its length as a header, because a part of a file (status 206) is shorter.
  const whole = response.ok && response.status !== 206;
  if (!whole || response.headers.has('Content-Length') || size === undefined || !Number.isFinite(size) || size < 0)
    return response;
  const headers = new Headers(response.headers);
  headers.set('Content-Length', String(size));
  return new Response(response.body, { status: response.status, statusText: response.statusText, headers });
};

/** Returns the address at which a development server serves the interface. */
export const rendererDevRootUrl = (address: string): string => {
  const { protocol, origin } = new URL(address);
  if (protocol !== 'http:' && protocol !== 'https:')
    throw new Error(`Unsupported renderer development URL protocol: ${protocol}`);
  return `${origin}/`;
};
