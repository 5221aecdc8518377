/** Answers the page's calls about the aircraft market, the airports' shops and the company's own aircraft and items. */
import type { Handlers } from '../../bridge/objects.ts';
import { createImportedFleetHandlers, type ImportedFleetServices } from './importedFleet.ts';
import { createItemTradeHandlers, type ItemTradeServices } from './itemTrade.ts';
import { createNewAircraft, type NewAircraftServices } from './newAircraft.ts';
import { createOwnAircraft, type OwnAircraftServices } from './ownAircraft.ts';
import { createUsedAircraft, type UsedAircraftServices } from './usedAircraft.ts';

type MarketServices = ImportedFleetServices &
  ItemTradeServices &
  NewAircraftServices &
  OwnAircraftServices &
  UsedAircraftServices;

export const createMarketHandlers = (services: MarketServices) => {
  const used = createUsedAircraft(services);
  const handlers = {
    ...createNewAircraft(services),
    ...createOwnAircraft(services),
    ...used.handlers,
    ...createItemTradeHandlers(services),
    ...createImportedFleetHandlers(services),
  } satisfies Partial<Handlers>;
  return { handlers, retrySenders: { USED_MARKET_PURCHASE: used.retryPurchase } };
};
