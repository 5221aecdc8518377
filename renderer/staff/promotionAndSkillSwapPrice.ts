import { useEffect, useState } from 'react';
import type { EnhancementQuote } from '../../rules/records/server/staffCalls.ts';
import { validEnhancementQuote } from '../../rules/staff/promotionQuoteValidity.ts';
import { readAnswerData } from '../state/serverAnswers.ts';

interface Answer {
  /** Identifies the request that `quote` answers. If another request has been sent since, the quote is out of date. */
  readonly to: string;
  readonly quote: EnhancementQuote | null;
}

/** Asks the server for the price of the next promotion or skill exchange. `quoteError` is true when no valid price has come. */
export const useEnhancementQuote = (
  instanceId: string | null | undefined,
  tier: number,
  rerollCount: number,
  isOnline: boolean,
): { readonly quote: EnhancementQuote | null; readonly quoteError: boolean; readonly refreshQuote: () => void } => {
  const [revision, setRevision] = useState(0);
  const [answer, setAnswer] = useState<Answer | null>(null);
  const question = JSON.stringify([instanceId, tier, rerollCount, isOnline, revision]);

  useEffect(() => {
    let isOver = false;
    const take = (data: unknown) => {
      const isValid = Boolean(instanceId) && validEnhancementQuote(data, instanceId ?? '', tier, rerollCount);
      if (!isOver) setAnswer({ to: question, quote: isValid ? (data as EnhancementQuote) : null });
    };
    const asked =
      instanceId && isOnline ? readAnswerData(window.v1API.employeeEnhancementQuote(instanceId)) : Promise.resolve(null);
    asked.then(take, () => take(null));
    return () => {
      isOver = true;
    };
  }, [question, instanceId, tier, rerollCount, isOnline]);

  const current = answer?.to === question ? answer : null;
  return {
    quote: current?.quote ?? null,
    quoteError: current !== null && current.quote === null,
    refreshQuote: () => setRevision((count) => count + 1),
  };
};
