import { systemClock } from '../clock.ts';
import { exchangeOverHttp } from '../serverLink/httpExchange.ts';
import { fieldsOf } from '../untypedFields.ts';

/** Far more than a flight plan has. */
const LONGEST_TEXT_BYTES = 32 * 1024 * 1024;

/** Reads a text over HTTP. Any status but 2xx fails, a redirection too. */
export const httpGetText = async (url: string, deadlineMs = 15_000): Promise<string> => {
  const { reply, progress } = exchangeOverHttp(
    { method: 'GET', url, headers: {}, deadlineMs, longestReplyBytes: LONGEST_TEXT_BYTES },
    systemClock,
  );
  const outcome = await reply.catch((error: unknown) => ({ error }));
  const { status, isPastDeadline } = progress;
  // Known before the reply is whole.
  if (status !== 0 && (status < 200 || status >= 300)) throw new Error(`HTTP_STATUS:${status}`);
  if ('body' in outcome) return outcome.body.toString('utf8');
  if (isPastDeadline) throw Object.assign(new Error('HTTP_REQUEST_TIMEOUT'), { code: 'ETIMEDOUT' });
  const isCut = status !== 0 && fieldsOf(outcome.error).code === 'ECONNRESET';
  throw isCut ? new Error('HTTP_RESPONSE_ABORTED') : outcome.error;
};
