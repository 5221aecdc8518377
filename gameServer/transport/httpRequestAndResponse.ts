/** A request that has arrived completely, and the answer to it. */
import type { IncomingHttpHeaders } from 'node:http';
import { invalidRequest } from '../refusals.ts';

export interface IncomingRequest {
  readonly method: string;
  readonly path: string;
  readonly query: URLSearchParams;
  readonly headers: IncomingHttpHeaders;
  readonly body: Buffer;
}

export interface OutgoingResponse {
  readonly status: number;
  readonly headers?: Readonly<Record<string, string>>;
  readonly body: string | Uint8Array;
}

export const createJsonResponse = (
  body: object,
  status = 200,
  headers: Readonly<Record<string, string>> = {},
): OutgoingResponse => ({
  status,
  headers: { ...headers, 'content-type': 'application/json; charset=utf-8' },
  body: JSON.stringify(body),
});

export const createHtmlResponse = (body: string): OutgoingResponse => ({
  status: 200,
  headers: { 'content-type': 'text/html; charset=utf-8' },
  body,
});

export const readHeader = ({ headers }: IncomingRequest, name: string): string | null => {
  const value = headers[name];
  return typeof value === 'string' && value !== '' ? value : null;
};

/** Reads the body as JSON. An empty body counts as an empty record. */
export const readJson = ({ body }: IncomingRequest): unknown => {
  if (body.length === 0) return {};
  try {
    return JSON.parse(body.toString());
  } catch {
    throw invalidRequest('JSON');
  }
};
