import { useEffect, useState } from 'react';

/**
 * What a screen asks for when it opens, and again when one of `reasons` changes. The last answer stays until the next is
 * there; one that comes too late is dropped. After a failure, whose line in the log begins with `complaint`, there is `none`,
 * or still the last answer.
 */
export const useAnswer = <Answer, None>(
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
      // A function would be called.
      if (isCurrent) setAnswer(() => given);
    };
    ask().then(take, (error) => {
      console.warn(complaint, error);
      if (afterFailure === 'none') take(none);
    });
    return () => {
      isCurrent = false;
    };
    // biome-ignore lint/correctness/useExhaustiveDependencies: biome.json has them checked where the question is asked
  }, reasons);
  return answer;
};
