import http from 'node:http';
import https from 'node:https';

/** Far more than a flight plan has. A text that never ends would fill the memory before its time is over. */
const LONGEST_TEXT_BYTES = 32 * 1024 * 1024;

/** Reads a text over HTTP. Any status but 2xx fails, a redirection too. */
export const httpGetText = (address: string, timeLimitMs = 15_000): Promise<string> =>
  // Only the first outcome counts: a promise ignores the later ones.
  new Promise((resolve, reject) => {
    const request = (address.startsWith('https') ? https : http).get(address);
    const timer = setTimeout(() => {
      reject(Object.assign(new Error('HTTP_REQUEST_TIMEOUT'), { code: 'ETIMEDOUT' }));
      request.destroy();
    }, timeLimitMs);
    request.on('close', () => clearTimeout(timer));
    request.on('error', reject);
    request.on('response', (reply) => {
      const status = reply.statusCode ?? 0;
      if (status < 200 || status >= 300) {
        reject(new Error(`HTTP_STATUS:${status}`));
        request.destroy();
        return;
      }
      const chunks: Buffer[] = [];
      let bytes = 0;
      reply.on('data', (chunk: Buffer) => {
        bytes += chunk.length;
        if (bytes > LONGEST_TEXT_BYTES) request.destroy();
        else chunks.push(chunk);
      });
      reply.on('end', () => resolve(Buffer.concat(chunks).toString('utf8')));
      reply.on('aborted', () => reject(new Error('HTTP_RESPONSE_ABORTED')));
      reply.on('error', reject);
      reply.on('close', () => reject(new Error('HTTP_RESPONSE_INCOMPLETE')));
    });
  });
