import { useEffect, useState } from 'react';

/**
 * What a screen asks for when it opens, and again when one of `reasons` changes. The last answer stays until the next is
 * there. One that comes too late is dropped, one that stays away counts as `none`; `complaint` begins its line in the log.
 */
export const useAnswer = <Answer, None>(
  ask: () => Promise<Answer>,
  reasons: readonly unknown[],
  none: None,
  complaint: string,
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
      take(none);
    });
    return () => {
      isCurrent = false;
    };
    // biome-ignore lint/correctness/useExhaustiveDependencies: biome.json has them checked where the question is asked
  }, reasons);
  return answer;
};
