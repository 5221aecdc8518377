/** Calls about the company's aircraft: leases, sales, moves, and building from blueprints. */
import type { CraftedAircraftGrade } from '../aircraft.ts';
import type { ServerAircraft, ServerEconomy, ServerEmployee, ServerItem, ServerMovement } from './company.ts';

/**
 * Gives the request and reply types of calls that act on single aircraft, under their HTTP method
 * and path. Crafting creates the aircraft; the other calls find it by the server's instance id.
 * Most replies bring the changed records along, but the return of a lease is answered with the id
 * alone, so fresh figures must come from elsewhere.
 */
export interface FleetCalls {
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
  'POST /v1/operations/relocate': {
    request: { aircraft_instance_id: string; to_icao: string; kind: 'FERRY' | 'HUB_MOVE' };
    reply: {
      economy: ServerEconomy;
      aircraft: ServerAircraft;
      relocation: { instance_id: string; to_icao: string; arrives_at: string; cost: number };
    };
  };
  'POST /v1/operations/transit/arrive': {
    /**
     * `expected_arrives_at` has to be sent even when there is no time to give: null is allowed,
     * leaving it out isn't.
     */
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
      /**
       * This `instance_id` is the one that the call for the grade takes next.
       */
      craft: { instance_id: string; aircraft_type_id: string; cost: number };
    };
  };
  'POST /v1/operations/craft/grade': {
    request: { instance_id: string; grade: CraftedAircraftGrade };
    /**
     * `craft_grade` is any text or null, which is wider than the `CraftedAircraftGrade` in the
     * request. Check it before using it as one.
     */
    reply: { aircraft: ServerAircraft; instance_id: string; craft_grade: string | null };
  };
}
