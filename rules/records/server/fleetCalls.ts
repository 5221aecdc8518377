/** Calls about aircraft, their market and maintenance, and about items. */
import type { ServerMaintenanceSession } from './autonomousCalls.ts';
import type { ServerAircraft, ServerCrewGrowth, ServerEconomy, ServerEmployee, ServerItem, ServerMovement } from './company.ts';

export interface FleetCalls {
  'POST /v1/aircraft/purchase': {
    request: { aircraft_type_id: string; pickup_icao: string; registration: string; discount_item_id: string | null };
    reply: {
      economy: ServerEconomy;
      aircraft: ServerAircraft;
      purchase: { price: number; aircraft_type_id: string; breakdown: object };
      mechanics: readonly ServerCrewGrowth[];
      /** Only when a coupon was spent. */
      inventory?: readonly ServerItem[];
    };
  };
  'POST /v1/aircraft/lease': {
    request: { aircraft_type_id: string; pickup_icao: string; registration: string };
    reply: { economy: ServerEconomy; aircraft: ServerAircraft; lease: { weekly_fee: number; lease_due_at: string } };
  };
  'POST /v1/aircraft/renew-lease': {
    request: { instance_id: string; expected_due_at: string };
    reply: {
      economy: ServerEconomy;
      aircraft: ServerAircraft;
      lease: { txn_id: string; lease_due_at: string; weekly_fee: number };
    };
  };
  'POST /v1/aircraft/return-lease': { request: { instance_id: string }; reply: { instance_id: string } };
  'POST /v1/aircraft/sell': {
    request: { instance_id: string };
    reply: {
      economy: ServerEconomy;
      sale: { price: number; instance_id: string; txn_id: string };
      employees: readonly ServerEmployee[];
    };
  };
  'GET /v1/market/used': { request: { region?: string }; reply: { listings: readonly object[] } };
  'POST /v1/market/used/purchase': {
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
      mechanics: readonly ServerCrewGrowth[];
    };
  };
  'POST /v1/operations/relocate': {
    request: { aircraft_instance_id: string; to_icao: string; kind: 'FERRY' | 'HUB_MOVE' };
    reply: {
      economy: ServerEconomy;
      aircraft: ServerAircraft;
      relocation: { instance_id: string; to_icao: string; arrives_at: string; cost: number };
    };
  };
  'POST /v1/operations/transit/arrive': {
    request: { aircraft_instance_id: string; to_icao: string; expected_arrives_at: string | null };
    reply: {
      aircraft: ServerAircraft;
      arrival: { instance_id: string; to_icao: string };
      employees: readonly ServerEmployee[];
      movement: ServerMovement | null;
    };
  };
  'POST /v1/operations/craft': {
    request: { craft_type: string; location_icao: string | null };
    reply: {
      economy: ServerEconomy;
      aircraft: ServerAircraft;
      inventory: readonly ServerItem[];
      craft: { instance_id: string; aircraft_type_id: string; cost: number };
    };
  };
  'POST /v1/operations/craft/grade': {
    request: { instance_id: string; grade: 'R' | 'SR' | 'SSR' };
    reply: { aircraft: ServerAircraft; instance_id: string; craft_grade: string | null };
  };
  'POST /v1/maintenance/start': {
    request: { aircraft_instance_id: string; cost_item_id: string | null; time_item_id: string | null };
    reply: {
      economy: ServerEconomy;
      aircraft: ServerAircraft;
      session: ServerMaintenanceSession;
      quote: MaintenanceQuote;
      inventory?: readonly ServerItem[];
    };
  };
  'POST /v1/maintenance/complete': {
    request: { session_id: string };
    reply: {
      aircraft: ServerAircraft;
      session: ServerMaintenanceSession;
      employees: readonly ServerEmployee[];
      mechanics: readonly (ServerCrewGrowth & Readonly<{ xp_gained: number }>)[];
      life_extended_to: number;
      life_extended_hours: number;
      inventory: readonly ServerItem[];
      drops: readonly string[];
      drop_details: readonly Readonly<{ source: string }>[];
    };
  };
  'POST /v1/maintenance/cancel': {
    request: { session_id: string };
    reply: {
      economy: ServerEconomy;
      aircraft: ServerAircraft;
      session: ServerMaintenanceSession;
      refund: number;
      inventory?: readonly ServerItem[];
    };
  };
  'GET /v1/shop': { request: { icao: string }; reply: { items: readonly ShopItem[] } };
  'POST /v1/shop/buy': {
    request: { icao: string; item_id: string };
    reply: {
      economy: ServerEconomy;
      purchase: { price: number; item_id: string };
      shop: { items: readonly ShopItem[] };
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
      sale: { items: readonly Readonly<{ item_id: string; quantity: number; total: number }>[]; total: number };
      inventory: readonly ServerItem[];
    };
  };
}

export type ShopItem = { readonly item_id: string; readonly quantity: number; readonly price: number };

export type MaintenanceQuote = {
  readonly cost: number;
  readonly durationSec: number;
  readonly baseCost: number;
  readonly costBeforeCoupon: number;
  readonly baseDurationSec: number;
  readonly durationBeforeCouponSec: number;
  /** `source` is a skill's id, or "GRADE". */
  readonly mechanicEffects: readonly Readonly<{ source: string; costSaved: number; timeSavedSec: number }>[];
  readonly instantChance: number;
};
