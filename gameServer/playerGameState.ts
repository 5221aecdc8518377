/**
 * The records that the server keeps for a player's game. Rules change them in place. To store further data, add a field here and
 * its initial value in `createEmptyGameState`. Existing games get this value, too.
 */
import type { AircraftLeaseEndedByServer, AircraftLeaseRenewalPayment } from '../rules/records/server/accountCalls.ts';
import type { ServerCrewMission, ServerMaintenanceSession } from '../rules/records/server/autonomousCalls.ts';
import type {
  ServerAircraft,
  ServerCompany,
  ServerEconomy,
  ServerEmployee,
  ServerItem,
  ServerPlayerFlightTotals,
} from '../rules/records/server/company.ts';
import type { EmployeeRole } from '../rules/records/staff.ts';

/** The same type without `readonly`, at every depth. */
export type Mutable<Value> = Value extends readonly (infer Item)[]
  ? Mutable<Item>[]
  : Value extends object
    ? { -readonly [Key in keyof Value]: Mutable<Value[Key]> }
    : Value;

export type CompanyMoneyAndExperience = Mutable<ServerEconomy>;
export type Aircraft = Mutable<ServerAircraft>;
export type Employee = Mutable<ServerEmployee>;
type Item = Mutable<ServerItem>;

/** `companyRecord` computes the two fields that are left out here, so they aren't stored. */
type Company = Mutable<Omit<ServerCompany, 'purchase_delivery_count' | 'maintenance_aircraft_count'>>;

export interface PlayerGameState {
  /** To change `balance`, call `pay` or `book` of an `EndpointContext`. `version` is raised automatically. */
  economy: CompanyMoneyAndExperience;
  company: Company;
  career: Mutable<ServerPlayerFlightTotals>;
  aiMissionsDone: number;
  aircraft: Aircraft[];
  employees: Employee[];
  inventory: Item[];
  visitedAirports: string[];
  /** For each role, how many candidates the player has drawn by lot since the last one of the best grade, SSR. */
  pity: Partial<Record<EmployeeRole, number>>;
  paidCheckRides: number[];
  maintenance: Mutable<ServerMaintenanceSession>[];
  aiSessions: Mutable<ServerCrewMission>[];
  /** The aircraft that are reserved for a mission until it is paid: the id of the mission's offer, by the id of the aircraft. */
  leaseBindings: Record<string, string>;
  /** The airport fees of this week's flights, in dollars. The company pays them at the end of the week. */
  airportFees: { landing: number; lighting: number };
  leaseRenewals: AircraftLeaseRenewalPayment[];
  /** The leased aircraft that went back to their owners. The `id` of each return is also its time, in milliseconds. */
  leaseReturns: AircraftLeaseEndedByServer[];
  /** If the game began before there was a server, the parts of it that still have to be imported. */
  missingImports: ('economy' | 'aircraft' | 'employees' | 'state')[];
}

/** The lists whose records are stored one by one, with the field that holds a record's id. */
export const idFieldByGameRecord: Readonly<Partial<Record<keyof PlayerGameState, string>>> = {
  aircraft: 'instance_id',
  employees: 'instance_id',
  inventory: 'item_id',
  maintenance: 'session_id',
  aiSessions: 'session_id',
};

const WEEK_MS = 7 * 86_400_000;

export const createEmptyGameState = (now: number): PlayerGameState => ({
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

export const companyRecord = ({ company, aircraft }: PlayerGameState, now: number): ServerCompany => {
  const rest = company.hub_transfer_available_at;
  return {
    ...company,
    hub_transfer_available_at: rest && Date.parse(rest) > now ? rest : null,
    purchase_delivery_count: aircraft.filter(({ transit_cause }) => transit_cause === 'DELIVERY_COMPLETE').length,
    maintenance_aircraft_count: aircraft.filter(({ maintenance_status }) => maintenance_status === 'IN_MAINTENANCE').length,
  };
};
