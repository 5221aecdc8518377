/** Answers the page's calls about the aircraft market, the airports' shops and the company's own aircraft and items. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import { createOwnedAircraftHandlers, type OwnedAircraftServices } from './aircraftSaleAndRunningLeases.ts';
import { createFleetUploadHandlers, type FleetUploadServices } from './fleetUpload.ts';
import { createItemTradeHandlers, type ItemTradeServices } from './itemTrade.ts';
import { createNewAircraftHandlers, type NewAircraftServices } from './newAircraftPurchaseAndLease.ts';
import { createUsedAircraftPurchases, type UsedAircraftServices } from './usedAircraft.ts';

type MarketServices = FleetUploadServices &
  ItemTradeServices &
  NewAircraftServices &
  OwnedAircraftServices &
  UsedAircraftServices;

export const createMarketHandlers = (services: MarketServices) => {
  const used = createUsedAircraftPurchases(services);
  const handlers = {
    ...createNewAircraftHandlers(services),
    ...createOwnedAircraftHandlers(services),
    ...used.handlers,
    ...createItemTradeHandlers(services),
    ...createFleetUploadHandlers(services),
  } satisfies Partial<PageCallHandlers>;
  return { handlers, retrySenders: { USED_MARKET_PURCHASE: used.retryPurchase } };
};
