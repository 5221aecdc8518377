/** All channels through which the page reads and writes the company, its logs, items and progress. */
import type { GameClock } from '../../clock.ts';
import type { MissionCrewCoordinator } from '../../flight/crewCoordinator.ts';
import type { RequestContextService } from '../../server/requestContext.ts';
import { type AiMissionServices, createAiMissionHandlers } from './aiMissions.ts';
import { createRunCrewLocalWrite } from './crewWrite.ts';
import { createFlightLogHandlers, type FlightLogServices } from './flightLog.ts';
import { createGameProgressHandlers, type GameProgressServices } from './gameProgress.ts';
import { createGameStateHandlers, type GameStateServices } from './gameState.ts';
import { createInventoryHandlers, type InventoryServices } from './inventory.ts';
import { createNewGameHandlers, type NewGameServices } from './newGame.ts';
import { createPlayerMissionHandlers, type PlayerMissionServices } from './playerMission.ts';

export interface SaveServices
  extends Omit<GameStateServices, 'runCrewLocalWrite'>,
    Omit<PlayerMissionServices, 'save' | 'runCrewLocalWrite'>,
    Omit<GameProgressServices, 'save' | 'requestContext'>,
    Omit<FlightLogServices, 'reference'>,
    Omit<InventoryServices, 'save' | 'reference'>,
    Omit<AiMissionServices, 'save' | 'diagnostics'>,
    Omit<NewGameServices, 'reference'> {
  readonly clock: Pick<GameClock, 'now' | 'serverNow'>;
  readonly reference: GameStateServices['reference'] & InventoryServices['reference'];
  readonly requestContext: RequestContextService;
  readonly missionCrewCoordinator: MissionCrewCoordinator;
}

export const createSaveHandlers = (given: SaveServices) => {
  const { requestContext, missionCrewCoordinator } = given;
  const services = {
    ...given,
    runCrewLocalWrite: createRunCrewLocalWrite(requestContext, missionCrewCoordinator),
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
