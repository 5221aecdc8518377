/** Asks the game server again while the player waits for a missing answer. */
import type { Clock } from '../clock.ts';

/** After this time, the player is told that there is no answer. */
const PATIENCE_MS = 5000;
/** The pause before each further try. */
export const RETRY_PAUSE_MS = 500;

export const retryAfterPause = <Answer>({ after }: Pick<Clock, 'after'>, ask: () => Promise<Answer>): Promise<Answer> =>
  new Promise<void>((resolve) => after(RETRY_PAUSE_MS, resolve)).then(ask);

/**
 * Calls `askAgain` until it returns null, which means that the last answer is good enough, or until the player has waited long
 * enough. `askAgain` has to make the pauses itself.
 */
export const retryWhilePlayerWaits = async <Answer>(
  clock: Pick<Clock, 'monotonicNow'>,
  first: Promise<Answer>,
  askAgain: (answer: Answer) => Promise<Answer> | null,
): Promise<Answer> => {
  // A single try can take a minute, so it isn't enough to count the tries.
  const end = clock.monotonicNow() + PATIENCE_MS;
  let answer = await first;
  for (let tries = PATIENCE_MS / RETRY_PAUSE_MS; tries > 0 && clock.monotonicNow() < end; tries -= 1) {
    const next = askAgain(answer);
    if (!next) break;
    answer = await next;
  }
  return answer;
};
