import type { RequestContextService } from '../../requestContext.ts';
import type { MissionCrewCoordinator } from '../crewCoordinator.ts';

export type RunCrewEdit = <Answer>(work: () => Answer) => Promise<Answer>;

/**
 * Returns a function that runs each write that can change a crew. The write waits for earlier crew changes, and fails if another
 * account signs in meanwhile.
 */
export const createCrewEditRunner =
  (
    requestContext: Pick<RequestContextService, 'capture' | 'isCurrent' | 'run'>,
    missionCrewCoordinator: MissionCrewCoordinator,
  ): RunCrewEdit =>
  (work) => {
    const context = requestContext.capture();
    return missionCrewCoordinator.run(() => {
      if (!requestContext.isCurrent(context)) throw new Error('REQUEST_CONTEXT_CHANGED');
      return requestContext.run(work, context);
    });
  };
