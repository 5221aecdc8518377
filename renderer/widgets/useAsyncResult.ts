import { useEffect, useState } from 'react';

/**
 * Calls `ask` when the component opens, and again when one of `reasons` changes. Returns the latest answer, or `none` before the
 * first one. If `ask` fails, `complaint` is logged, and `afterFailure` decides whether `none` or the last answer is returned.
 */
export const useAsyncResult = <Answer, None>(
  ask: () => Promise<Answer>,
  reasons: readonly unknown[],
  none: None,
  complaint: string,
  afterFailure: 'none' | 'last' = 'none',
): Answer | None => {
  const [answer, setAnswer] = useState<Answer | None>(none);
  useEffect(() => {
    let isCurrent = true;
    const take = (given: Answer | None) => {
      // The answer might be a function, which React would call instead of storing. So the answer is wrapped in another function.
      if (isCurrent) setAnswer(() => given);
    };
    ask().then(take, (error) => {
      console.warn(complaint, error);
      if (afterFailure === 'none') take(none);
    });
    return () => {
      isCurrent = false;
    };
    // biome-ignore lint/correctness/useExhaustiveDependencies: biome.json makes Biome check `reasons` at each call instead
  }, reasons);
  return answer;
};
