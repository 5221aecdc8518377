/** All channels through which the page reads and writes the company, its logs, items and progress. */
import type { PendingRequest } from '../../authority/hubReturnGuard.ts';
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
  extends Omit<GameStateServices, 'runCrewLocalWrite' | 'pendingRequests'>,
    Omit<PlayerMissionServices, 'save' | 'runCrewLocalWrite'>,
    Omit<GameProgressServices, 'save' | 'requestContext'>,
    Omit<FlightLogServices, 'reference'>,
    Omit<InventoryServices, 'save' | 'reference'>,
    Omit<AiMissionServices, 'save' | 'diagnostics'>,
    Omit<NewGameServices, 'reference'> {
  readonly reference: GameStateServices['reference'] & InventoryServices['reference'];
  readonly requestContext: RequestContextService;
  readonly missionCrewCoordinator: MissionCrewCoordinator;
  readonly requestJournal: { pending(): readonly (PendingRequest & { readonly accountId: string | null })[] };
}

export const createSaveHandlers = (given: SaveServices) => {
  const { requestContext, missionCrewCoordinator, requestJournal } = given;
  const services = {
    ...given,
    runCrewLocalWrite: createRunCrewLocalWrite(requestContext, missionCrewCoordinator),
    pendingRequests: () => {
      const { accountId } = requestContext.capture();
      return requestJournal.pending().filter((request) => request.accountId === accountId);
    },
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
