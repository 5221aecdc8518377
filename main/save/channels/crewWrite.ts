import type { RequestContextService } from '../../requestContext.ts';
import type { MissionCrewCoordinator } from '../crewCoordinator.ts';

export type RunCrewLocalWrite = <Answer>(work: () => Answer) => Promise<Answer>;

/**
 * For a write that can change who flies the player's mission: it takes its turn among the crew changes of the
 * server. Whoever signed in meanwhile is spared the writes of the one before.
 */
export const createRunCrewLocalWrite =
  (
    requestContext: Pick<RequestContextService, 'capture' | 'isCurrent' | 'run'>,
    missionCrewCoordinator: MissionCrewCoordinator,
  ): RunCrewLocalWrite =>
  (work) => {
    const context = requestContext.capture();
    return missionCrewCoordinator.run(() => {
      if (!requestContext.isCurrent(context)) throw new Error('REQUEST_CONTEXT_CHANGED');
      return requestContext.run(work, context);
    });
  };
