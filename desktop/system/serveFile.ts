/** Answers a page's request with a file, as a web server would. */
import { createReadStream, type Stats } from 'node:fs';
import { stat } from 'node:fs/promises';
import { extname } from 'node:path';
import { Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';

// When the browser asks for a part of a file, it gets at most this much at once. With larger pieces, each half-loaded sound would
// occupy one of the browser's few connections, and pictures would have to wait.
const pieceBytes = 256 * 1024;

const mediaTypes: Readonly<Record<string, string>> = {
  '.css': 'text/css; charset=utf-8',
  '.csv': 'text/csv; charset=utf-8',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.mjs': 'text/javascript; charset=utf-8',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.ogg': 'audio/ogg',
  '.pbf': 'application/x-protobuf',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.webm': 'video/webm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

interface Piece {
  readonly start: number;
  readonly length: number;
}

export const serveFile = async (path: string, request: Request): Promise<Response> => {
  const file = await findFile(path);
  if (!file) return new Response(null, { status: 404 });
  const { size, mtimeMs } = file;
  const version = `"${size.toString(36)}-${mtimeMs.toString(36)}"`;
  const headers = new Headers({
    'accept-ranges': 'bytes',
    // The browser keeps the file, but asks each time whether it has changed.
    'cache-control': 'no-cache',
    'content-type': mediaTypes[extname(path).toLowerCase()] ?? 'application/octet-stream',
    etag: version,
  });
  if (request.headers.get('if-none-match') === version) return new Response(null, { status: 304, headers });

  // A browser that has a part of an older version must load the whole file again.
  const sameVersion = [null, version].includes(request.headers.get('if-range'));
  const range = request.method === 'GET' && sameVersion ? request.headers.get('range') : null;
  const piece = chooseByteRange(range, size);
  if (piece === 'unsatisfiable') {
    headers.set('content-range', `bytes */${size}`);
    return new Response(null, { status: 416, headers });
  }
  headers.set('content-length', `${piece?.length ?? size}`);
  if (piece) headers.set('content-range', `bytes ${piece.start}-${piece.start + piece.length - 1}/${size}`);
  const body = request.method === 'HEAD' ? null : await readBody(path, size, piece);
  return new Response(body, { status: piece ? 206 : 200, headers });
};

/**
 * Returns the part of the file to send, or null for the whole file. A server is allowed to ignore kinds of range that it doesn't
 * support, and to send the whole file.
 */
export const chooseByteRange = (range: string | null, size: number): Piece | 'unsatisfiable' | null => {
  const [, first = '', last = ''] = /^bytes=(\d*)-(\d*)$/.exec(range ?? '') ?? [];
  if (first === '' && last === '') return null;
  if (first !== '' && last !== '' && Number(last) < Number(first)) return null;
  const start = first === '' ? Math.max(0, size - Number(last)) : Number(first);
  const end = first === '' || last === '' ? size : Math.min(size, Number(last) + 1);
  return start < end ? { start, length: Math.min(end - start, pieceBytes) } : 'unsatisfiable';
};

const findFile = async (path: string): Promise<Stats | null> => {
  try {
    const found = await stat(path);
    return found.isFile() ? found : null;
  } catch (error) {
    const { code } = error as NodeJS.ErrnoException;
    if (code === 'ENOENT' || code === 'ENOTDIR') return null;
    throw error;
  }
};

const readBody = async (path: string, size: number, piece: Piece | null): Promise<Uint8Array<ArrayBuffer> | ReadableStream> => {
  const range = piece ? { start: piece.start, end: piece.start + piece.length - 1 } : {};
  const file = createReadStream(path, { ...range, highWaterMark: pieceBytes });
  return (piece?.length ?? size) <= pieceBytes ? buffer(file) : (Readable.toWeb(file) as ReadableStream);
};
