/** All channels through which the page reads and writes the company, its logs, items and progress. */
import { type AiMissionServices, createAiMissionHandlers } from '../autonomous/aiMissions.ts';
import type { GameClock } from '../clock.ts';
import { createPlayerMissionHandlers, type PlayerMissionServices } from '../flight/playerMission.ts';
import type { RequestContextService } from '../requestContext.ts';
import { createRunCrewLocalWrite } from '../save/channels/crewWrite.ts';
import { createFlightLogHandlers, type FlightLogServices } from '../save/channels/flightLog.ts';
import { createGameProgressHandlers, type GameProgressServices } from '../save/channels/gameProgress.ts';
import { createGameStateHandlers, type GameStateServices } from '../save/channels/gameState.ts';
import { createInventoryHandlers, type InventoryServices } from '../save/channels/inventory.ts';
import { createNewGameHandlers, type NewGameServices } from '../save/channels/newGame.ts';
import type { MissionCrewCoordinator } from '../save/crewCoordinator.ts';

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
