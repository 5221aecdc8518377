/** The calls for the airports' shops, and for selling the player's items. */
import { anything, number, text } from '../checks.ts';
import { request, takes, type Unjudged } from '../table.ts';
import { serverAnswer } from './serverAnswer.ts';

export const itemMembers = {
  shopState: request('v1:shop-state', takes<[icao: string]>(text), serverAnswer<'GET /v1/shop'>()),
  shopBuy: request('v1:shop-buy', takes<[icao: string, itemId: string]>(text, text), serverAnswer<'POST /v1/shop/buy'>()),
  inventorySell: request(
    'v1:inventory-sell',
    takes<[itemId: string, quantity: number]>(text, number),
    serverAnswer<'POST /v1/inventory/sell'>(),
  ),
  inventorySellAll: request(
    'v1:inventory-sell-all',
    takes<[itemIds: Unjudged<readonly string[]>]>(anything),
    serverAnswer<'POST /v1/inventory/sell-all'>(),
  ),
} as const;
