/** Creates the handlers with which the page reads and writes the save: the company, its logs, items and progress. */
import type { RequestContextService } from '../accountAndSaveOfRequest.ts';
import { createCrewChangeRunner } from './channels/crewChangeRunner.ts';
import { createFlightLogHandlers, type FlightLogServices } from './channels/flightLog.ts';
import { createGameProgressHandlers, type GameProgressServices } from './channels/gameProgress.ts';
import { createGameStateHandlers, type GameStateServices } from './channels/gameState.ts';
import { createInventoryHandlers, type InventoryServices } from './channels/inventory.ts';
import { createNewGameHandlers, type NewGameServices } from './channels/newGame.ts';
import type { CrewChangeQueue } from './crewChangeQueue.ts';

export type SaveServices = Omit<GameStateServices, 'runCrewLocalWrite'> &
  GameProgressServices &
  FlightLogServices &
  InventoryServices &
  NewGameServices & {
    readonly requestContext: RequestContextService;
    readonly missionCrewCoordinator: CrewChangeQueue;
  };

export const createSaveHandlers = (services: SaveServices) => {
  const runCrewLocalWrite = createCrewChangeRunner(services.requestContext, services.missionCrewCoordinator);
  return {
    ...createGameStateHandlers({ ...services, runCrewLocalWrite }),
    ...createGameProgressHandlers(services),
    ...createFlightLogHandlers(services),
    ...createInventoryHandlers(services),
    ...createNewGameHandlers(services),
  };
};
