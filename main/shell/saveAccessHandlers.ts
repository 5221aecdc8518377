/** Collects the handlers with which the page reads and writes the save: the company, its logs, items and progress. */
import { createSavedCrewMissionHandlers } from '../autonomous/savedCrewMissions.ts';
import { createPlayerMissionHandlers, type PlayerMissionServices } from '../flight/playerMission.ts';
import { createCrewChangeRunner } from '../save/channels/crewChangeRunner.ts';
import { createFlightLogHandlers, type FlightLogServices } from '../save/channels/flightLog.ts';
import { createGameProgressHandlers, type GameProgressServices } from '../save/channels/gameProgress.ts';
import { createGameStateHandlers, type GameStateServices } from '../save/channels/gameState.ts';
import { createInventoryHandlers, type InventoryServices } from '../save/channels/inventory.ts';
import { createNewGameHandlers, type NewGameServices } from '../save/channels/newGame.ts';
import type { CrewChangeQueue } from '../save/crewChangeQueue.ts';
import type { SharedServices } from '../services/sharedServices.ts';

export type SaveAccessServices = Omit<GameStateServices & PlayerMissionServices, 'runCrewLocalWrite'> &
  GameProgressServices &
  FlightLogServices &
  InventoryServices &
  NewGameServices &
  Pick<SharedServices, 'requestContext' | 'clock'> & { readonly missionCrewCoordinator: CrewChangeQueue };

export const createSaveAccessHandlers = (given: SaveAccessServices) => {
  const { requestContext, missionCrewCoordinator } = given;
  const services = {
    ...given,
    runCrewLocalWrite: createCrewChangeRunner(requestContext, missionCrewCoordinator),
  };
  return {
    ...createGameStateHandlers(services),
    ...createPlayerMissionHandlers(services),
    ...createGameProgressHandlers(services),
    ...createFlightLogHandlers(services),
    ...createInventoryHandlers(services),
    ...createSavedCrewMissionHandlers(services),
    ...createNewGameHandlers(services),
  };
};
