/** The calls for the airports' shops, and for selling the player's items. */
import { anything, number, text } from '../checks.ts';
import { request, takesArguments, type UncheckedArgument } from '../table.ts';
import { serverAnswer } from './serverAnswer.ts';

export const itemApiMembers = {
  shopState: request('v1:shop-state', takesArguments<[icao: string]>(text), serverAnswer<'GET /v1/shop'>()),
  shopBuy: request(
    'v1:shop-buy',
    takesArguments<[icao: string, itemId: string]>(text, text),
    serverAnswer<'POST /v1/shop/buy'>(),
  ),
  inventorySell: request(
    'v1:inventory-sell',
    takesArguments<[itemId: string, quantity: number]>(text, number),
    serverAnswer<'POST /v1/inventory/sell'>(),
  ),
  inventorySellAll: request(
    'v1:inventory-sell-all',
    takesArguments<[itemIds: UncheckedArgument<readonly string[]>]>(anything),
    serverAnswer<'POST /v1/inventory/sell-all'>(),
  ),
} as const;
