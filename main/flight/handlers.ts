/** Answers the calls about the missions that the player flies. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { Desktop } from '../../desktop/desktop.ts';
import { type CheckRideServices, createCheckRideCallHandlers } from './checkRideCalls.ts';
import { createMissionDepartureHandler, type MissionDepartureHandlerServices } from './departure.ts';
import { createLeasedAircraftReservation, type LeasedAircraftReservationServices } from './leasedAircraftReservation.ts';
import { createMissionAnswerLog } from './missionAnswerLog.ts';
import { createMissionOfferHandlers, type MissionOfferServices } from './missionOffers.ts';
import { createMissionSettlement, type MissionSettlementServices } from './missionSettlement.ts';
import { createMissionSaveHandler, type SaveMissionServices } from './storeMissionFromPage.ts';
import { createUnpaidMissionEnding, type UnpaidMissionEndingServices } from './unpaidMissionEnding.ts';

type MissionHandlerServices = CheckRideServices &
  MissionDepartureHandlerServices &
  LeasedAircraftReservationServices &
  Omit<UnpaidMissionEndingServices, 'ownsCurrentSave'> &
  Omit<MissionOfferServices, 'missionTrace'> &
  Omit<MissionSettlementServices, 'missionTrace'> &
  SaveMissionServices & { readonly desktop: Pick<Desktop, 'packaged' | 'folders'> };

export const createMissionHandlers = (services: MissionHandlerServices) => {
  const { ownsCanonicalSave, authorityStatus, desktop, diagnostics } = services;
  const missionTrace = createMissionAnswerLog({ packaged: desktop.packaged, wlAudit: diagnostics.wlAudit });
  const offers = createMissionOfferHandlers({ ...services, missionTrace });
  const settlement = createMissionSettlement({ ...services, missionTrace });
  const ends = createUnpaidMissionEnding({
    ...services,
    ownsCurrentSave: () => authorityStatus().phase === 'READY' && ownsCanonicalSave(),
  });
  const checkRides = createCheckRideCallHandlers(services);
  return {
    handlers: {
      'gamestate:save-active-mission': createMissionSaveHandler(services),
      'v1:mission-crew-departure': createMissionDepartureHandler(services),
      'v1:mission-lease-bind': createLeasedAircraftReservation(services),
      ...offers.handlers,
      ...settlement.handlers,
      ...ends.handlers,
      ...checkRides.handlers,
    } satisfies Partial<PageCallHandlers>,
    retrySenders: {
      MISSION_ACCEPTANCE: offers.retryAcceptance,
      PLAYER_FLIGHT_PREPARE: settlement.retryPrepare,
      PLAYER_FLIGHT_SETTLEMENT: settlement.retryComplete,
      MISSION_CRASH: ends.retryCrash,
      MISSION_LEASE_ABANDON: ends.retryLeaseAbandon,
      RATING_CHECKRIDE_GRANT: checkRides.retryGrant,
    },
  };
};
