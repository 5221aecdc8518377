/** Calls about what is bought, leased and sold: aircraft and items. */
import type { ServerAircraft, ServerEconomy, ServerEmployeeProgress, ServerItem } from './company.ts';

/**
 * Gives the request and reply types of calls that buy, lease and sell aircraft and items, under
 * their HTTP method and path. The GET calls list what is on offer, and the POST calls trade. Every
 * trade replies with the `ServerEconomy` and with the aircraft or the inventory that it changed,
 * so the caller can update its copy from one answer.
 */
export interface MarketCalls {
  'POST /v1/aircraft/purchase': {
    request: { aircraft_type_id: string; pickup_icao: string; registration: string; discount_item_id: string | null };
    reply: {
      economy: ServerEconomy;
      aircraft: ServerAircraft;
      /**
       * `breakdown` is typed only as an object, so its fields must be checked before they are
       * read. The purchase of a used aircraft has a typed one instead.
       */
      purchase: { price: number; aircraft_type_id: string; breakdown: object };
      mechanics: readonly ServerEmployeeProgress[];
      /** Only present when a coupon was spent. */
      inventory?: readonly ServerItem[];
    };
  };
  'POST /v1/aircraft/lease': {
    request: { aircraft_type_id: string; pickup_icao: string; registration: string };
    reply: { economy: ServerEconomy; aircraft: ServerAircraft; lease: { weekly_fee: number; lease_due_at: string } };
  };
  'GET /v1/market/used': { request: { region?: string }; reply: { listings: readonly object[] } };
  'POST /v1/market/used/purchase': {
    /**
     * A used aircraft is named by type, pickup airport and `life_ratio`, not by an id of its
     * listing, so these values must be passed on exactly as they were listed.
     */
    request: {
      aircraft_type_id: string;
      pickup_icao: string;
      life_ratio: number;
      destination_icao: string;
      registration: string;
      reg_country: string | null;
    };
    reply: {
      economy: ServerEconomy;
      aircraft: ServerAircraft;
      breakdown: { aircraft_price: number; total: number };
      mechanics: readonly ServerEmployeeProgress[];
    };
  };
  'GET /v1/shop': { request: { icao: string }; reply: { items: readonly ShopItem[] } };
  'POST /v1/shop/buy': {
    request: { icao: string; item_id: string };
    reply: {
      economy: ServerEconomy;
      purchase: { price: number; item_id: string };
      shop: { icao: string; items: readonly ShopItem[] };
      inventory: readonly ServerItem[];
    };
  };
  'POST /v1/inventory/sell': {
    request: { item_id: string; quantity: number };
    reply: { economy: ServerEconomy; sale: { item_id: string; total: number }; inventory: readonly ServerItem[] };
  };
  'POST /v1/inventory/sell-all': {
    request: { item_ids: readonly string[] };
    reply: {
      economy: ServerEconomy;
      /**
       * The inner `total` belongs to one entry, the outer one to the whole sale. Two entries with
       * totals of 150 and 60 go with an outer 210; adding all three would count the money twice.
       */
      sale: { items: readonly Readonly<{ item_id: string; quantity: number; total: number }>[]; total: number };
      inventory: readonly ServerItem[];
    };
  };
}

export type ShopItem = { readonly item_id: string; readonly quantity: number; readonly price: number };
