/** All channels through which the page reads and writes the company, its logs, items and progress. */
import { createAiMissionHandlers } from '../autonomous/aiMissions.ts';
import { createPlayerMissionHandlers, type PlayerMissionServices } from '../flight/playerMission.ts';
import type { Ground } from '../ground/ground.ts';
import { createRunCrewLocalWrite } from '../save/channels/crewWrite.ts';
import { createFlightLogHandlers, type FlightLogServices } from '../save/channels/flightLog.ts';
import { createGameProgressHandlers, type GameProgressServices } from '../save/channels/gameProgress.ts';
import { createGameStateHandlers, type GameStateServices } from '../save/channels/gameState.ts';
import { createInventoryHandlers, type InventoryServices } from '../save/channels/inventory.ts';
import { createNewGameHandlers, type NewGameServices } from '../save/channels/newGame.ts';
import type { MissionCrewCoordinator } from '../save/crewCoordinator.ts';

type Own<Services> = Omit<Services, keyof Ground | 'runCrewLocalWrite'>;

export interface SaveServices
  extends Pick<Ground, 'reference' | 'requestContext' | 'diagnostics' | 'clock'>,
    Own<GameStateServices>,
    Own<PlayerMissionServices>,
    Own<GameProgressServices>,
    Own<FlightLogServices>,
    Own<InventoryServices>,
    Own<NewGameServices> {
  readonly save: GameStateServices['save'];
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
