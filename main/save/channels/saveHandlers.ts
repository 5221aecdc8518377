/** All channels through which the page reads and writes the local save. */
import type { Reference } from '../../../reference/reference.ts';
import type { Clock } from '../../clock.ts';
import type { MissionCrewCoordinator } from '../../flight/crewCoordinator.ts';
import { laterServices } from '../../laterServices.ts';
import type { RequestContextService } from '../../server/requestContext.ts';
import type { Diagnostics } from '../../shell/diagnostics/diagnostics.ts';
import type { SaveStore } from '../saveStore.ts';
import { createAiMissionHandlers } from './aiMissions.ts';
import { createRunCrewLocalWrite } from './crewWrite.ts';
import { createFlightLogHandlers } from './flightLog.ts';
import { createGameProgressHandlers } from './gameProgress.ts';
import { createGameStateHandlers } from './gameState.ts';
import { createInventoryHandlers } from './inventory.ts';
import { createNewGameHandlers } from './newGame.ts';
import { createPlayerMissionHandlers } from './playerMission.ts';

export interface SaveServices {
  readonly save: Pick<SaveStore, 'getGameStateDb' | 'getFlightLogDb'>;
  readonly reference: Reference;
  readonly requestContext: RequestContextService;
  readonly missionCrewCoordinator: MissionCrewCoordinator;
  readonly diagnostics: Diagnostics;
  readonly clock: Clock;
}

export const createSaveHandlers = (given: SaveServices, others = laterServices) => {
  const { reference, requestContext, missionCrewCoordinator } = given;
  const services = {
    ...others,
    ...given,
    runCrewLocalWrite: createRunCrewLocalWrite(requestContext, missionCrewCoordinator),
    japaneseName: (employeeId: string) => reference.employees.getById(employeeId)?.name_jp ?? null,
  };
  return {
    ...createGameStateHandlers(services),
    ...createPlayerMissionHandlers(services),
    ...createGameProgressHandlers(services),
    ...createFlightLogHandlers(services),
    ...createInventoryHandlers(services),
    ...createAiMissionHandlers(services),
    ...createNewGameHandlers(services),
  };
};
