/**
 * What the server keeps of a player's game, as plain records that the rules change in place. Whoever needs
 * more adds a field here and its first value in `emptyGame`: games kept before get that value too.
 */
import type { ServerLeaseRenewal, ServerLeaseReturn } from '../rules/records/server/accountCalls.ts';
import type { ServerAiSession, ServerMaintenanceSession } from '../rules/records/server/autonomousCalls.ts';
import type {
  ServerAircraft,
  ServerCareer,
  ServerCompany,
  ServerEconomy,
  ServerEmployee,
  ServerItem,
} from '../rules/records/server/company.ts';
import type { EmployeeRole } from '../rules/records/staff.ts';

/** The same record, open to changes. */
export type Changing<Value> = Value extends readonly (infer Item)[]
  ? Changing<Item>[]
  : Value extends object
    ? { -readonly [Key in keyof Value]: Changing<Value[Key]> }
    : Value;

export type Economy = Changing<ServerEconomy>;
export type Aircraft = Changing<ServerAircraft>;
export type Employee = Changing<ServerEmployee>;
type Item = Changing<ServerItem>;

/** Of the rest of a `ServerCompany` see `companyRecord`: it is counted, not kept. */
type Company = Changing<Omit<ServerCompany, 'purchase_delivery_count' | 'maintenance_aircraft_count'>>;

export interface Game {
  /** `balance` changes through `pay` and `book` of the turn alone, `version` by itself. */
  economy: Economy;
  company: Company;
  career: Changing<ServerCareer>;
  aiMissionsDone: number;
  aircraft: Aircraft[];
  employees: Employee[];
  inventory: Item[];
  visitedAirports: string[];
  /** Draws without an SSR. */
  pity: Partial<Record<EmployeeRole, number>>;
  paidCheckRides: number[];
  maintenance: Changing<ServerMaintenanceSession>[];
  aiSessions: Changing<ServerAiSession>[];
  /** By aircraft: the offer that waits for it, or flies it now. */
  leaseBindings: Record<string, string>;
  /** Dollars that airports will ask for at the end of the week. */
  airportFees: { landing: number; lighting: number };
  leaseRenewals: ServerLeaseRenewal[];
  /** The id is also the time, in milliseconds. */
  leaseReturns: ServerLeaseReturn[];
  /** Of a game from before there was a server. */
  missingImports: ('economy' | 'aircraft' | 'employees' | 'state')[];
}

/** Lists of which each record is stored by itself, under this field. */
export const recordKeys: Readonly<Partial<Record<keyof Game, string>>> = {
  aircraft: 'instance_id',
  employees: 'instance_id',
  inventory: 'item_id',
  maintenance: 'session_id',
  aiSessions: 'session_id',
};

const WEEK_MS = 7 * 86_400_000;

export const emptyGame = (now: number): Game => ({
  economy: {
    version: 0,
    balance: 0,
    special_currency: 0,
    loan_amount: 0,
    xp: 0,
    level: 1,
    reputation: 20,
    flight_seconds_acc: 0,
    cycle_started_at: new Date(now).toISOString(),
    next_settlement_at: new Date(now + WEEK_MS).toISOString(),
    last_settled_at: null,
  },
  company: {
    office_level: 1,
    training_manual: 0,
    hub_transfer_used: false,
    pilot_rating_index: 0,
    hub: null,
    current_airport_icao: null,
    hub_transfer_available_at: null,
  },
  career: { total_flights: 0, total_distance_nm: 0, total_flight_sec: 0, total_earnings: 0 },
  aiMissionsDone: 0,
  aircraft: [],
  employees: [],
  inventory: [],
  visitedAirports: [],
  pity: {},
  paidCheckRides: [],
  maintenance: [],
  aiSessions: [],
  leaseBindings: {},
  airportFees: { landing: 0, lighting: 0 },
  leaseRenewals: [],
  leaseReturns: [],
  missingImports: [],
});

export const companyRecord = ({ company, aircraft }: Game, now: number): ServerCompany => {
  const rest = company.hub_transfer_available_at;
  return {
    ...company,
    hub_transfer_available_at: rest && Date.parse(rest) > now ? rest : null,
    purchase_delivery_count: aircraft.filter(({ transit_cause }) => transit_cause === 'DELIVERY_COMPLETE').length,
    maintenance_aircraft_count: aircraft.filter(({ maintenance_status }) => maintenance_status === 'IN_MAINTENANCE').length,
  };
};
