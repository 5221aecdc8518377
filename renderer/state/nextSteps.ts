/**
 * What the player wants once the server has answered. The main process keeps it beside the request, and hands it over with
 * the answer: at once, late, or after a restart.
 */
import type { NextStepKind, NextStepOf } from '../../rules/records/server/nextSteps.ts';
import type { V1Success } from '../../rules/records/server/result.ts';

/** Null when all is done. Otherwise why it isn't, in words; empty when an answer is missing, and the player knows. */
export type Rest = string | null;

const held = new Set<string>();
export const isHeld = (requestId: string): boolean => held.has(requestId);

/**
 * Until `work` has ended, nobody else takes up what is to follow the request. The main process reminds of every open step, also
 * of one whose answer is just being taken in.
 */
export const holdSteps = async <Outcome>(requestId: string, work: () => Outcome | Promise<Outcome>): Promise<Outcome> => {
  held.add(requestId);
  try {
    return await work();
  } finally {
    held.delete(requestId);
  }
};

/** Once `work` has ended, well or not, nobody takes the step up again: the player has read what became of it. */
export const carryOut = <Outcome>(requestId: string, work: () => Promise<Outcome>): Promise<Outcome> =>
  holdSteps(requestId, async () => {
    try {
      return await work();
    } finally {
      await window.v1API.endNextSteps({ requestId }).catch((error) => console.error('[next step]', error));
    }
  });

/** Null when nothing of this kind was to follow. */
export const goOn = async <Kind extends NextStepKind, Outcome>(
  { requestId, next }: Pick<V1Success, 'requestId' | 'next'>,
  kind: Kind,
  work: (step: NextStepOf<Kind>) => Promise<Outcome>,
): Promise<Outcome | null> =>
  next?.kind === kind && requestId ? carryOut(requestId, () => work(next as NextStepOf<Kind>)) : null;

/** He has decided otherwise, or done it in another way. */
export const forgetSteps = (kind: NextStepKind): Promise<void> =>
  window.v1API.endNextSteps({ kind }).catch((error) => console.error('[next step]', error));
