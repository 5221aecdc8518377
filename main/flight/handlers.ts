/** Answers the calls about the missions that the player flies. */
import type { Handlers } from '../../bridge/objects.ts';
import type { Desktop } from '../../desktop/desktop.ts';
import { type CheckRideServices, createCheckRides } from './checkRideCalls.ts';
import { createMissionCrewDeparture, type DepartureServices } from './departure.ts';
import { createMissionLeaseBind, type LeaseBindingServices } from './leaseBinding.ts';
import { createMissionEnds, type MissionEndServices } from './missionEnds.ts';
import { createMissionOffers, type MissionOfferServices } from './missionOffers.ts';
import { createMissionSettlement, type MissionSettlementServices } from './missionSettlement.ts';
import { createMissionTrace } from './missionTrace.ts';
import { createMissionSaveHandler, type SaveMissionServices } from './saveMission.ts';

type MissionHandlerServices = CheckRideServices &
  DepartureServices &
  LeaseBindingServices &
  Omit<MissionEndServices, 'ownsCurrentSave'> &
  Omit<MissionOfferServices, 'missionTrace'> &
  Omit<MissionSettlementServices, 'missionTrace'> &
  SaveMissionServices & { readonly desktop: Pick<Desktop, 'packaged' | 'folders'> };

export const createMissionHandlers = (services: MissionHandlerServices) => {
  const { ownsCanonicalSave, authorityStatus, desktop, diagnostics } = services;
  const missionTrace = createMissionTrace({ packaged: desktop.packaged, wlAudit: diagnostics.wlAudit });
  const offers = createMissionOffers({ ...services, missionTrace });
  const settlement = createMissionSettlement({ ...services, missionTrace });
  const ends = createMissionEnds({
    ...services,
    ownsCurrentSave: () => authorityStatus().phase === 'READY' && ownsCanonicalSave(),
  });
  const checkRides = createCheckRides(services);
  return {
    handlers: {
      'gamestate:save-active-mission': createMissionSaveHandler(services),
      'v1:mission-crew-departure': createMissionCrewDeparture(services),
      'v1:mission-lease-bind': createMissionLeaseBind(services),
      ...offers.handlers,
      ...settlement.handlers,
      ...ends.handlers,
      ...checkRides.handlers,
    } satisfies Partial<Handlers>,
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
