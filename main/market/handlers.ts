/** Answers the page's calls about the aircraft market, the airports' shops and the company's own aircraft and items. */
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { Mirror } from '../mirror/mirror.ts';
import { createUsedMarket } from '../save/market/usedMarket.ts';
import type { GameServerClient } from '../serverLink/gameServerClient.ts';
import type { SharedServices } from '../services/sharedServices.ts';
import { createOwnedAircraftHandlers } from './aircraftSaleAndRunningLeases.ts';
import { createFleetUploadHandlers } from './fleetUpload.ts';
import { createItemTradeHandlers } from './itemTrade.ts';
import { createNewAircraftHandlers } from './newAircraftPurchaseAndLease.ts';
import { createUsedAircraftPurchases } from './usedAircraft.ts';

interface MarketServices {
  readonly shared: SharedServices;
  readonly gameServer: GameServerClient;
  readonly mirror: Mirror;
}

export const createMarketHandlers = ({ shared, gameServer, mirror }: MarketServices) => {
  const usedMarket = createUsedMarket(shared);
  const used = createUsedAircraftPurchases({ ...shared, ...gameServer, usedMarket });
  const handlers = {
    ...createNewAircraftHandlers({ ...shared, ...gameServer }),
    ...createOwnedAircraftHandlers({ ...shared, ...gameServer, ...mirror }),
    ...usedMarket.handlers,
    ...used.handlers,
    ...createItemTradeHandlers({ ...shared, ...gameServer, ...mirror }),
    ...createFleetUploadHandlers({ ...shared, ...gameServer }),
  } satisfies Partial<PageCallHandlers>;
  return { handlers, retrySenders: { USED_MARKET_PURCHASE: used.retryPurchase } };
};
