/**
 * Carries out the step that the player wants after a request, such as sending off a crew once the lease of its aircraft is
 * renewed. The main process stores the step with the request, and returns it with the answer, even if the answer comes late or
 * after a restart.
 */

import type { V1Success } from '../../rules/records/server/callResult.ts';
import type { StepAfterAnswerKind, StepAfterAnswerOfKind } from '../../rules/records/server/stepsAfterAnswer.ts';

/**
 * How a step has ended: null when it is done, otherwise a text that tells why not. The text is empty when the server hasn't
 * answered yet, because the player has already been told that the answer is missing.
 */
export type StepOutcome = string | null;

const requestsWithSkippedSteps = new Set<string>();
export const areNextStepsSkipped = (requestId: string): boolean => requestsWithSkippedSteps.has(requestId);

/**
 * Runs `work`. Until it ends, the page skips this request when it looks for steps that are still open. Otherwise the same step
 * could be carried out twice.
 */
export const runWithoutDuplicateSteps = async <Outcome>(
  requestId: string,
  work: () => Outcome | Promise<Outcome>,
): Promise<Outcome> => {
  requestsWithSkippedSteps.add(requestId);
  try {
    return await work();
  } finally {
    requestsWithSkippedSteps.delete(requestId);
  }
};

/**
 * Carries out the step that follows the request, then makes the main process forget the step. A failed step isn't repeated,
 * because the player has read why it failed.
 */
export const carryOutNextStep = <Outcome>(requestId: string, work: () => Promise<Outcome>): Promise<Outcome> =>
  runWithoutDuplicateSteps(requestId, async () => {
    try {
      return await work();
    } finally {
      await window.v1API.endNextSteps({ requestId }).catch((error) => console.error('[next step]', error));
    }
  });

/** Calls `work` if a step of this kind follows the answer. Otherwise returns null. */
export const continueAfterAnswer = async <Kind extends StepAfterAnswerKind, Outcome>(
  { requestId, next }: Pick<V1Success, 'requestId' | 'next'>,
  kind: Kind,
  work: (step: StepAfterAnswerOfKind<Kind>) => Promise<Outcome>,
): Promise<Outcome | null> =>
  next?.kind === kind && requestId ? carryOutNextStep(requestId, () => work(next as StepAfterAnswerOfKind<Kind>)) : null;

/**
 * Makes the main process forget the open steps of this kind. To be called when the player has changed their mind, or has already
 * done the same in another way.
 */
export const forgetNextSteps = (kind: StepAfterAnswerKind): Promise<void> =>
  window.v1API.endNextSteps({ kind }).catch((error) => console.error('[next step]', error));
