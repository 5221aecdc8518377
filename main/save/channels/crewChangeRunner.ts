import type { RequestContextService } from '../../accountAndSaveOfRequest.ts';
import type { CrewChangeQueue } from '../crewChangeQueue.ts';

export type CrewChangeRunner = <Answer>(work: () => Answer) => Promise<Answer>;

/**
 * Returns a function that runs each write that can change a crew. The write waits for earlier crew changes, and fails if another
 * account signs in meanwhile.
 */
export const createCrewChangeRunner =
  (
    requestContext: Pick<RequestContextService, 'capture' | 'isCurrent' | 'run'>,
    missionCrewCoordinator: CrewChangeQueue,
  ): CrewChangeRunner =>
  (work) => {
    const context = requestContext.capture();
    return missionCrewCoordinator.run(() => {
      if (!requestContext.isCurrent(context)) throw new Error('REQUEST_CONTEXT_CHANGED');
      return requestContext.run(work, context);
    });
  };
