import { systemClock } from '../clock.ts';
import { fieldsOf } from '../readUntypedValues.ts';
import { exchangeOverHttp } from '../serverLink/httpExchange.ts';

/** The size limit for a downloaded text. A flight plan is much smaller. */
const LONGEST_TEXT_BYTES = 32 * 1024 * 1024;

/** Downloads a text over HTTP. Throws for every status but 2xx, even for a redirection. */
export const httpGetText = async (url: string, deadlineMs = 15_000): Promise<string> => {
  const { reply, progress } = exchangeOverHttp(
    { method: 'GET', url, headers: {}, deadlineMs, longestReplyBytes: LONGEST_TEXT_BYTES },
    systemClock,
  );
  const outcome = await reply.catch((error: unknown) => ({ error }));
  const { status, isPastDeadline } = progress;
  // The status is checked first, because it is known even if the rest of the reply never came.
  if (status !== 0 && (status < 200 || status >= 300)) throw new Error(`HTTP_STATUS:${status}`);
  if ('body' in outcome) return outcome.body.toString('utf8');
  if (isPastDeadline) throw Object.assign(new Error('HTTP_REQUEST_TIMEOUT'), { code: 'ETIMEDOUT' });
  const isCut = status !== 0 && fieldsOf(outcome.error).code === 'ECONNRESET';
  throw isCut ? new Error('HTTP_RESPONSE_ABORTED') : outcome.error;
};
