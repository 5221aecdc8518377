/** The calls for the airports' shops, and for selling the player's items. */
import { anything, number, text } from '../../rules/valueShapes.ts';
import { declareArguments, requestChannel, type UncheckedArgument } from '../channelDeclarations.ts';
import { declareServerAnswerType } from './declareServerAnswerType.ts';

export const itemApiMembers = {
  shopState: requestChannel('v1:shop-state', declareArguments<[icao: string]>(text), declareServerAnswerType<'GET /v1/shop'>()),
  shopBuy: requestChannel(
    'v1:shop-buy',
    declareArguments<[icao: string, itemId: string]>(text, text),
    declareServerAnswerType<'POST /v1/shop/buy'>(),
  ),
  inventorySell: requestChannel(
    'v1:inventory-sell',
    declareArguments<[itemId: string, quantity: number]>(text, number),
    declareServerAnswerType<'POST /v1/inventory/sell'>(),
  ),
  inventorySellAll: requestChannel(
    'v1:inventory-sell-all',
    declareArguments<[itemIds: UncheckedArgument<readonly string[]>]>(anything),
    declareServerAnswerType<'POST /v1/inventory/sell-all'>(),
  ),
} as const;
