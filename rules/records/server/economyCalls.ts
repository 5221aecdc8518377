/** Calls about money, the company's hub and office, and the player's own journeys. */
import type { EmptyRequest } from './accountCalls.ts';
import type { ServerCompany, ServerEconomy, ServerEmployee, ServerItem, ServerMovement } from './company.ts';

/**
 * Gives the request and reply types of calls about money, hub, office and the player's
 * whereabouts, under their HTTP method and path. Every POST here replies with a `ServerEconomy`,
 * so the caller can take the new figures from the answer and needn't ask again. The GET calls
 * reply without one.
 */
export interface EconomyCalls {
  'POST /v1/economy/loan/borrow': { request: { amount: number }; reply: { economy: ServerEconomy; loan: { amount: number } } };
  'POST /v1/economy/loan/repay': { request: { amount: number }; reply: { economy: ServerEconomy; loan: { amount: number } } };
  'POST /v1/economy/settle-week': {
    request: { loyalties: readonly Readonly<{ instance_id: string; loyalty: number }>[] };
    /**
     * `settled` decides which fields exist beside `economy`: false comes with a `reason`, true
     * with a `settlement`. Test it before reading either. A week that isn't due is thus a normal
     * reply, not a refusal.
     */
    reply: { economy: ServerEconomy } & (
      | { settled: false; reason: 'not_due' | 'already_settled' }
      | { settled: true; settlement: WeeklySettlement }
    );
  };
  'GET /v1/company': { request: EmptyRequest; reply: { company: ServerCompany; inventory: readonly ServerItem[] } };
  'POST /v1/hubs/designate': {
    request: { icao: string };
    reply: {
      economy: ServerEconomy;
      company: ServerCompany;
      transfer: { amount: number; is_refund: boolean; icao: string };
      /** The ground staff, who have moved with the hub. */
      employees: readonly ServerEmployee[];
    };
  };
  'POST /v1/office/upgrade': {
    request: EmptyRequest;
    reply: { economy: ServerEconomy; company: ServerCompany; upgrade: { cost: number; from_level: number; to_level: number } };
  };
  'GET /v1/community/hubs/users': {
    /**
     * Query values are text here, but the reply's cursor is a number: a `next_after_user_id` of
     * 4711 goes into the next request as "4711". Null gives no cursor to go on with.
     */
    request: { icao: string; limit?: string; after_user_id?: string };
    reply: { users: readonly PlayerWithHubAtAirport[]; total_count: number; next_after_user_id: number | null };
  };
  'GET /v1/community/hubs/popular': {
    request: { limit?: string };
    reply: { hubs: readonly Readonly<{ hub_icao: string; user_count: number }>[] };
  };
  'POST /v1/operations/travel': {
    request: { from_icao: string | null; to_icao: string; aircraft_instance_id: string | null };
    reply: {
      economy: ServerEconomy;
      travel: { to_icao: string; with_aircraft: boolean; cost: number };
      movement: ServerMovement;
      current_airport_icao: string | null;
    };
  };
}

export type WeeklySettlement = {
  readonly txn_id: string;
  /** The ISO week, such as "2026-W09". */
  readonly week: string;
  /**
   * With fees of 100, 20, 30 and 50, a salary of 400 and interest of 10, `total` is 610. Don't add
   * the parts to it again.
   */
  readonly costs: Readonly<{ landing_fee: number; lighting_fee: number; parking_fee: number; rent_fee: number }>;
  readonly salary: number;
  readonly interest: number;
  /** The sum of `costs`, `salary` and `interest`. */
  readonly total: number;
};

export type PlayerWithHubAtAirport = {
  readonly company_name: string | null;
  readonly player_name: string | null;
  readonly level: number;
  readonly is_self: boolean;
};
