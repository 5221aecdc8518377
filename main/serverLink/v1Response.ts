/** What a reply of the game server means: a success, a refusal for good, or not yet. */
import { REPLAY_HEADER } from '../../rules/records/server/envelope.ts';
import type { V1Failure, V1Result } from '../../rules/records/server/result.ts';
import { errorText } from '../errorText.ts';
import { fieldsOf } from '../untypedFields.ts';

export interface TransportReply {
  readonly status: number;
  /** The parsed body, null for none. */
  readonly data: unknown;
  /** By their names in lower case. */
  readonly headers: Readonly<Record<string, string | readonly string[] | undefined>>;
}

const CLIENT_VERSION_HEADER = 'X-Client-Version';
const REQUEST_ID_HEADER = 'X-Request-Id';

export type Headers = Readonly<Record<string, string>>;

export const buildV1Headers = (clientVersion: string, saveToken: string | null, requestId?: string): Headers => ({
  [CLIENT_VERSION_HEADER]: clientVersion,
  ...(saveToken && { Authorization: `Bearer ${saveToken}` }),
  ...(requestId && { [REQUEST_ID_HEADER]: requestId }),
});

export const parseV1Response = ({ status, data: body, headers }: TransportReply): V1Result => {
  const { success, data, error } = fieldsOf(body);
  if (status >= 200 && status < 300 && success === true && data !== undefined && data !== null) {
    return { ok: true, data, replayed: headers[REPLAY_HEADER] === '1' };
  }
  const { code, message, retryable } = fieldsOf(error);
  if (success !== false || typeof code !== 'string' || code === '') {
    return malformedResponse(status);
  }
  return {
    ok: false,
    status,
    code,
    ...(typeof message === 'string' && { message }),
    // A server that failed may have booked the request all the same: only the same request can tell.
    retryable: status >= 500 || status === 401 || status === 426 || code === 'USER_NOT_FOUND' || retryable === true,
  };
};

/** An answer that says neither what was done nor why not. */
export const malformedResponse = (status: number): V1Failure => ({
  ok: false,
  status,
  code: 'MALFORMED_RESPONSE',
  retryable: true,
});

/** No answer came, or only a part of it. */
export const networkFailure = (error: unknown): V1Failure => ({
  ok: false,
  status: 0,
  code: 'NETWORK_ERROR',
  message: errorText(error),
  retryable: true,
});

/** Whether the request failed before there was a connection: certainly nobody has received anything of it. */
export const neverLeft = (error: unknown): boolean => {
  const { syscall, errors } = Object(error) as { readonly syscall?: unknown; readonly errors?: readonly unknown[] };
  // Of several addresses, each may have failed in its own way.
  if (Array.isArray(errors) && errors.length > 0) return errors.every(neverLeft);
  return syscall === 'connect' || syscall === 'getaddrinfo';
};

/** Refused before anything was sent. */
export const localFailure = (code: string, retryable: boolean, message?: string): V1Failure => ({
  ok: false,
  status: 0,
  code,
  ...(message !== undefined && { message }),
  retryable,
});

/** Looks like the server's own refusal of something that the game's rules forbid. */
export const conflict = (code: string, retryable = false): V1Failure => ({ ...localFailure(code, retryable), status: 409 });

/** Looks like the server's own answer to somebody who isn't signed in. */
export const signedOut = (): V1Failure => ({ ...localFailure('UNAUTHORIZED', false), status: 401 });

/** What an answer for an earlier account, or an earlier save, is replaced by. */
export const contextChanged = (): V1Failure => localFailure('REQUEST_CONTEXT_CHANGED', true);
