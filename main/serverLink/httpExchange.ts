/** Sends one request over HTTP and returns the whole reply, whatever its status. An incomplete reply counts as a failure. */
import http from 'node:http';
import https from 'node:https';
import type { Clock } from '../clock.ts';

export interface HttpRequest {
  readonly method: 'GET' | 'POST';
  readonly url: string;
  readonly headers: Readonly<Record<string, string>>;
  readonly body?: string | Uint8Array;
  /** The time for the whole exchange, from the connection to the last byte of the reply. */
  readonly deadlineMs: number;
  /** A longer reply is cut off, because an endless one would fill the memory. The default is enough for any reply but a save. */
  readonly longestReplyBytes?: number;
}

const LONGEST_TEXT_BYTES = 64 * 1024 * 1024;

export interface HttpReply {
  readonly status: number;
  readonly headers: http.IncomingHttpHeaders;
  readonly body: Buffer;
}

/** How far the exchange has got, so that a failure can be explained. */
export interface HttpProgress {
  /** The HTTP status, or 0 until the reply begins. */
  readonly status: number;
  readonly phase: 'WAITING_FOR_HEADERS' | 'READING_BODY';
  readonly receivedBytes: number;
  readonly isPastDeadline: boolean;
}

interface HttpExchange {
  readonly reply: Promise<HttpReply>;
  readonly progress: HttpProgress;
}

const failure = (message: string, code: string): Error => Object.assign(new Error(message), { code });
const broken = (message: string): Error => failure(message, 'ECONNRESET');

export const exchangeOverHttp = (
  { method, url, headers, body, deadlineMs, longestReplyBytes = LONGEST_TEXT_BYTES }: HttpRequest,
  clock: Pick<Clock, 'giveUpAfter'>,
): HttpExchange => {
  const progress = { status: 0, phase: 'WAITING_FOR_HEADERS' as HttpProgress['phase'], receivedBytes: 0, isPastDeadline: false };
  // Only the first call of `resolve` or `reject` counts: the promise ignores the later ones.
  const reply = new Promise<HttpReply>((resolve, reject) => {
    const request = (url.startsWith('https:') ? https : http).request(url, { method, headers });
    const stopDeadline = clock.giveUpAfter(deadlineMs, () => {
      progress.isPastDeadline = true;
      reject(failure('Worker request timed out', 'ETIMEDOUT'));
      request.destroy();
    });
    request.on('error', reject);
    request.on('close', () => {
      stopDeadline();
      reject(broken(progress.status ? 'Worker response incomplete' : 'Worker connection closed'));
    });
    request.on('response', (response) => {
      const chunks: Buffer[] = [];
      progress.status = response.statusCode ?? 0;
      progress.phase = 'READING_BODY';
      response.on('data', (chunk: Buffer) => {
        progress.receivedBytes += chunk.length;
        if (progress.receivedBytes > longestReplyBytes) request.destroy();
        else chunks.push(chunk);
      });
      response.on('end', () => resolve({ status: progress.status, headers: response.headers, body: Buffer.concat(chunks) }));
      response.on('aborted', () => reject(broken('Worker response aborted')));
      response.on('error', reject);
    });
    request.end(body);
  });
  return { reply, progress };
};
