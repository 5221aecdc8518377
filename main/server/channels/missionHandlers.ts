/** The page's channels to the missions that the player flies himself. */
import type { Handlers } from '../../../bridge/objects.ts';
import { createSaveActiveMission, type SaveMissionServices } from '../../flight/saveMission.ts';
import type { OperationType } from '../pendingQueue.ts';
import type { RetrySender } from '../retryPendingOperations.ts';
import { createMissionOffers, type MissionOfferServices } from './missionOffers.ts';

export type MissionHandlerServices = MissionOfferServices & SaveMissionServices;

export const createMissionHandlers = (services: MissionHandlerServices) => {
  const offers = createMissionOffers(services);
  return {
    handlers: {
      'gamestate:save-active-mission': createSaveActiveMission(services),
      ...offers.handlers,
    } satisfies Partial<Handlers>,
    retrySenders: { MISSION_ACCEPTANCE: offers.retryAcceptance } satisfies Partial<Record<OperationType, RetrySender>>,
  };
};
