/** Answers the page's calls about the missions that the player flies. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { Desktop } from '../../desktop/desktop.ts';
import type { AuthorityState } from '../mirror/authorityStateMachine.ts';
import type { Mirror } from '../mirror/mirror.ts';
import type { AccountSaveOwnership } from '../save/accountSaveOwnership.ts';
import { createCrewChangeRunner } from '../save/channels/crewChangeRunner.ts';
import type { CrewChangeQueue } from '../save/crewChangeQueue.ts';
import type { GameServerClient } from '../serverLink/gameServerClient.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { createCheckRideCallHandlers } from './checkRideCalls.ts';
import { createCompetitiveContractHandlers } from './competitiveContracts.ts';
import { createMissionDepartureHandler } from './departure.ts';
import { createLeasedAircraftReservation } from './leasedAircraftReservation.ts';
import { createMissionAnswerLog } from './missionAnswerLog.ts';
import { createMissionOfferHandlers } from './missionOffers.ts';
import { createMissionSettlement } from './missionSettlement.ts';
import { createPlayerMissionHandlers } from './playerMission.ts';
import type { CatalogueAircraftFinder } from './recogniseAircraftForFuelCost.ts';
import { createMissionSaveHandler, type SaveMissionServices } from './storeMissionFromPage.ts';
import { createUnpaidMissionEnding } from './unpaidMissionEnding.ts';

interface MissionServices {
  readonly desktop: Pick<Desktop, 'packaged'>;
  readonly shared: SharedServices;
  readonly ownership: AccountSaveOwnership;
  readonly missionCrewCoordinator: CrewChangeQueue;
  readonly aircraftRecognition: CatalogueAircraftFinder;
  readonly authority: AuthorityState;
  readonly gameServer: GameServerClient;
  readonly mirror: Mirror;
  readonly serverShutdown: Pick<SaveMissionServices, 'maintenanceWritesFrozen' | 'maintenanceRetiredToken'>;
}

export const createMissionHandlers = (services: MissionServices) => {
  const { desktop, shared, ownership, missionCrewCoordinator, authority, gameServer, mirror, serverShutdown } = services;
  const missionTrace = createMissionAnswerLog({ packaged: desktop.packaged, wlAudit: shared.diagnostics.wlAudit });
  const offers = createMissionOfferHandlers({ ...shared, ...authority, ...gameServer, ...mirror, missionTrace });
  const contracts = createCompetitiveContractHandlers({ ...shared, ...gameServer, ...mirror });
  const settlement = createMissionSettlement({ ...shared, ...gameServer, missionTrace });
  const ends = createUnpaidMissionEnding({
    ...shared,
    ...gameServer,
    ...mirror,
    ownsCurrentSave: () => authority.authorityStatus().phase === 'READY' && ownership.ownsCanonicalSave(),
  });
  const checkRides = createCheckRideCallHandlers({ ...shared, ...gameServer });
  return {
    handlers: {
      'gamestate:save-active-mission': createMissionSaveHandler({
        ...shared,
        ...services.aircraftRecognition,
        ...authority,
        ...gameServer,
        ...mirror,
        ...serverShutdown,
        missionCrewCoordinator,
      }),
      'v1:mission-crew-departure': createMissionDepartureHandler({
        ...shared,
        ...ownership,
        ...authority,
        ...gameServer,
        missionCrewCoordinator,
      }),
      'v1:mission-lease-bind': createLeasedAircraftReservation({ ...shared, ...gameServer }),
      ...createPlayerMissionHandlers({
        ...shared,
        ...gameServer,
        ...serverShutdown,
        runCrewLocalWrite: createCrewChangeRunner(shared.requestContext, missionCrewCoordinator),
      }),
      ...offers.handlers,
      ...contracts.handlers,
      ...settlement.handlers,
      ...ends.handlers,
      ...checkRides.handlers,
    } satisfies Partial<PageCallHandlers>,
    retrySenders: {
      MISSION_ACCEPTANCE: offers.retryAcceptance,
      COMPETITIVE_MISSION_ABANDON: contracts.retryAbandon,
      PLAYER_FLIGHT_PREPARE: settlement.retryPrepare,
      PLAYER_FLIGHT_SETTLEMENT: settlement.retryComplete,
      MISSION_CRASH: ends.retryCrash,
      MISSION_LEASE_ABANDON: ends.retryLeaseAbandon,
      RATING_CHECKRIDE_GRANT: checkRides.retryGrant,
    },
  };
};
