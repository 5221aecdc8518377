/** Reads whether a reply from the game server is a success, a final refusal, or a failure after which to ask again. */

import type { V1Failure, V1Result } from '../../rules/records/server/callResult.ts';
import { REPEATED_REPLY_HEADER } from '../../rules/records/server/serverReply.ts';
import { errorText } from '../errorText.ts';
import { fieldsOf } from '../readUntypedValues.ts';

export interface JsonReply {
  readonly status: number;
  /** The parsed body, null for none. */
  readonly data: unknown;
  /** The headers of the reply, by their names in lower case. */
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

export const parseV1Response = ({ status, data: body, headers }: JsonReply): V1Result => {
  const { success, data, error } = fieldsOf(body);
  if (status >= 200 && status < 300 && success === true && data !== undefined && data !== null) {
    return { ok: true, data, replayed: headers[REPEATED_REPLY_HEADER] === '1' };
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
    // After an error of the server, the request might have been booked all the same. Only repeating the same request can show
    // that.
    retryable: status >= 500 || status === 401 || status === 426 || code === 'USER_NOT_FOUND' || retryable === true,
  };
};

/** Returns the failure for an answer that says neither what was done nor why it wasn't. */
export const malformedResponse = (status: number): V1Failure => ({
  ok: false,
  status,
  code: 'MALFORMED_RESPONSE',
  retryable: true,
});

/** Returns the failure for a call that got no answer, or only a part of one. */
export const networkFailure = (error: unknown): V1Failure => ({
  ok: false,
  status: 0,
  code: 'NETWORK_ERROR',
  message: errorText(error),
  retryable: true,
});

/** Whether the request failed before there was a connection. If so, the server has certainly received nothing of it. */
export const failedBeforeConnecting = (error: unknown): boolean => {
  const { syscall, errors } = Object(error) as { readonly syscall?: unknown; readonly errors?: readonly unknown[] };
  // When the host has several addresses, there is one error for each of them.
  if (Array.isArray(errors) && errors.length > 0) return errors.every(failedBeforeConnecting);
  return syscall === 'connect' || syscall === 'getaddrinfo';
};

/** Returns a failure that this program has found itself, so its `status` is 0. */
export const localFailure = (code: string, retryable: boolean, message?: string): V1Failure => ({
  ok: false,
  status: 0,
  code,
  ...(message !== undefined && { message }),
  retryable,
});

/** Returns a failure that looks like the server's own refusal of something that isn't possible in the present state. */
export const impossibleNowFailure = (code: string, retryable = false): V1Failure => ({
  ...localFailure(code, retryable),
  status: 409,
});

/** Returns a failure that looks like the server's own answer to somebody who isn't signed in. */
export const signedOutFailure = (): V1Failure => ({ ...localFailure('UNAUTHORIZED', false), status: 401 });

/** Returns the failure that replaces an answer for an earlier account or save. */
export const accountOrSaveChangedFailure = (): V1Failure => localFailure('REQUEST_CONTEXT_CHANGED', true);
