/** Calls about the maintenance of aircraft. */
import type { ServerMaintenanceSession } from './autonomousCalls.ts';
import type { ServerAircraft, ServerEconomy, ServerEmployee, ServerEmployeeProgress, ServerItem } from './company.ts';

export interface AircraftMaintenanceCalls {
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
      mechanics: readonly (ServerEmployeeProgress & Readonly<{ xp_gained: number }>)[];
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
}

export type MaintenanceQuote = {
  readonly cost: number;
  readonly durationSec: number;
  readonly baseCost: number;
  readonly costBeforeCoupon: number;
  readonly baseDurationSec: number;
  readonly durationBeforeCouponSec: number;
  /** `source` is the id of a mechanic's skill, or "GRADE" for the mechanic's grade. */
  readonly mechanicEffects: readonly Readonly<{ source: string; costSaved: number; timeSavedSec: number }>[];
  readonly instantChance: number;
};
