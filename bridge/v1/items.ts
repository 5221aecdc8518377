/** The calls for the airports' shops, and for selling the player's items. */
import { anything, number, text } from '../argumentChecks.ts';
import { declareArguments, requestChannel, type UncheckedArgument } from '../channelDeclarations.ts';
import { declareServerAnswer } from './declareServerAnswer.ts';

export const itemApiMembers = {
  shopState: requestChannel('v1:shop-state', declareArguments<[icao: string]>(text), declareServerAnswer<'GET /v1/shop'>()),
  shopBuy: requestChannel(
    'v1:shop-buy',
    declareArguments<[icao: string, itemId: string]>(text, text),
    declareServerAnswer<'POST /v1/shop/buy'>(),
  ),
  inventorySell: requestChannel(
    'v1:inventory-sell',
    declareArguments<[itemId: string, quantity: number]>(text, number),
    declareServerAnswer<'POST /v1/inventory/sell'>(),
  ),
  inventorySellAll: requestChannel(
    'v1:inventory-sell-all',
    declareArguments<[itemIds: UncheckedArgument<readonly string[]>]>(anything),
    declareServerAnswer<'POST /v1/inventory/sell-all'>(),
  ),
} as const;
