/** The page asks once. While somebody there waits for the answer, the main process goes on asking for it. */
import type { Clock } from '../clock.ts';

/** After that the player reads that it is missing. */
const PATIENCE_MS = 5000;
/** Before each further try. */
export const PAUSE_MS = 500;

/** Asks anew once the pause is over. */
export const askAfterPause = <Answer>({ after }: Pick<Clock, 'after'>, ask: () => Promise<Answer>): Promise<Answer> =>
  new Promise<void>((resolve) => after(PAUSE_MS, resolve)).then(ask);

/** `askAgain` waits for its pause itself. It gives null when there is nothing more to be hoped for. */
export const askPatiently = async <Answer>(
  clock: Pick<Clock, 'monotonicNow'>,
  first: Promise<Answer>,
  askAgain: (answer: Answer) => Promise<Answer> | null,
): Promise<Answer> => {
  // One try alone can take a minute.
  const end = clock.monotonicNow() + PATIENCE_MS;
  let answer = await first;
  for (let tries = PATIENCE_MS / PAUSE_MS; tries > 0 && clock.monotonicNow() < end; tries -= 1) {
    const next = askAgain(answer);
    if (!next) break;
    answer = await next;
  }
  return answer;
};
