/** Calls about the account, its state as a whole, mails, and the import of companies that only the save knows. */
import type { MailTranslations } from '../mail.ts';
import type { EmployeeRole } from '../staff.ts';
import type { ServerCompletedCrewFlight, ServerMaintenanceSession } from './autonomousCalls.ts';
import type {
  ServerAircraft,
  ServerCompany,
  ServerEconomy,
  ServerEmployee,
  ServerItem,
  ServerPlayerFlightTotals,
} from './company.ts';

export interface AccountCalls {
  'GET /v1/state/ping': { request: EmptyRequest; reply: { user_id: number; airport_exclusion_version: number } };
  'GET /v1/airports/exclusions': { request: EmptyRequest; reply: { version: number; icaos: readonly string[] } };
  'GET /v1/state/sync': { request: EmptyRequest; reply: CompanyStateOnServer };
  'POST /v1/account/new-game': {
    request: {
      hub_icao: string;
      aircraft_local_id: number;
      employee_local_id: number;
      registration: string | null;
      reg_country: string | null;
    };
    reply: { economy: ServerEconomy; aircraft_instance_id: string; employee_instance_id: string };
  };
  'POST /v1/account/reset-game': { request: EmptyRequest; reply: { reset_at: string; reset_count: number } };
  'POST /v1/account/rename': {
    request: { target: 'nickname' | 'company_name'; name: string };
    reply: {
      account: ServerAccount;
      economy: ServerEconomy;
      change: { target: 'nickname' | 'company_name'; name: string; cost: number; txn_id: string };
    };
  };
  'POST /v1/migration/import-economy': {
    request: { source: 'LOCAL_SAVE'; snapshot: MoneyAndProgressImportedFromSave };
    reply: { economy: ServerEconomy; import: object };
  };
  'POST /v1/migration/import-aircraft': {
    request: { aircraft: readonly AircraftImportedFromSave[] };
    reply: { imported: readonly ImportedId[]; aircraft: readonly ServerAircraft[] };
  };
  'POST /v1/migration/import-employees': {
    request: { employees: readonly EmployeeImportedFromSave[] };
    reply: { imported: readonly ImportedId[]; employees: readonly ServerEmployee[] };
  };
  'POST /v1/migration/import-state': {
    request: { state: CompanyImportedFromSave };
    reply: { company: ServerCompany; inventory: readonly ServerItem[]; import: object };
  };
  'GET /v1/reward-mails': { request: EmptyRequest; reply: { mails: readonly ServerMail[] } };
  'POST /v1/reward-mails/claim': {
    request: { campaign_id: string };
    reply: { economy: ServerEconomy; mail: ServerMail };
  };
  'POST /v1/feedback': { request: { type: string; content: string }; reply: { accepted: true } };
  'POST /v1/airports/reports': {
    request: { airport_icao: string; reason: 'AIRPORT_NOT_FOUND' | 'NO_RUNWAY' | 'NO_APPROACH' };
    reply: { created: boolean; already_reported: boolean };
  };
}

/** For calls whose request has no fields. */
export type EmptyRequest = Readonly<Record<never, never>>;

export type ServerAccount = {
  readonly nickname: string | null;
  readonly company_name: string | null;
  readonly company_tag: string | null;
};

/** The company's whole state on the server. An aircraft, employee or item that is missing in the lists no longer exists. */
export interface CompanyStateOnServer {
  readonly server_time: string;
  /** `is_given_up` is true when the player has given up the company, and false when the server has lost it, or never had one. */
  readonly migration: Readonly<{ economy_imported: boolean; is_given_up?: boolean }>;
  readonly account: ServerAccount;
  /** This and `company` are null when the account has no game. */
  readonly economy: ServerEconomy | null;
  readonly company: ServerCompany | null;
  readonly career: ServerPlayerFlightTotals;
  readonly aircraft: readonly ServerAircraft[];
  readonly employees: readonly ServerEmployee[];
  readonly inventory: readonly ServerItem[];
  readonly visited_airports: readonly string[];
  readonly gacha_pity: Readonly<Partial<Record<EmployeeRole, number>>>;
  readonly check_ride_paid_ratings: readonly number[];
  readonly maintenance: readonly ServerMaintenanceSession[];
  readonly ai_flight_history: readonly ServerCompletedCrewFlight[];
  readonly reward_events: readonly TemporaryRewardMultiplier[];
  readonly reward_mails?: readonly ServerMail[];
  readonly lease_return_events?: readonly AircraftLeaseEndedByServer[];
  readonly lease_renewals?: readonly AircraftLeaseRenewalPayment[];
}

export type TemporaryRewardMultiplier = {
  readonly id: string;
  readonly startsAt: string;
  readonly endsAt: string;
  readonly xpMultiplier: number;
  readonly cashMultiplier: number;
  /**
   * The missions whose pay and experience the event multiplies: those from the mission board ("ordinary"), competitive contracts
   * ("global"), or those of hired crews ("ai").
   */
  readonly kinds: readonly ('ordinary' | 'global' | 'ai')[];
  /** Absent if the event is for all mission types. */
  readonly missionTypes?: readonly string[];
};

export type ServerMail = {
  readonly campaign_id: string;
  readonly subject: string;
  readonly body: string;
  /** The miles that come with the mail. */
  readonly special_amount: number;
  readonly category?: 'NOTICE' | 'MAINTENANCE' | 'EVENT' | 'REWARD';
  readonly translations: MailTranslations | null;
  readonly created_at: string;
  readonly claimed_at: string | null;
};

/** A lease that the server has ended without the player's request. */
export type AircraftLeaseEndedByServer = {
  readonly id: number;
  readonly aircraft_instance_id: string;
  readonly aircraft_name: string;
  readonly registration: string;
  /** The fee that the company couldn't pay. 0 for a worn-out aircraft, which its owner takes back in any case. */
  readonly required_fee: number;
};

/** The payment for another term of a lease. The server can add it to any reply. */
export type AircraftLeaseRenewalPayment = {
  readonly txn_id: string;
  readonly aircraft_instance_id: string;
  readonly created_at: string;
  /** The change of the balance, always below 0. */
  readonly delta: number;
  readonly balance_after: number;
};

type ImportedId = { readonly local_id: number; readonly instance_id: string };

export type MoneyAndProgressImportedFromSave = Omit<ServerEconomy, 'version'> & { readonly server_time: '' };

export type AircraftImportedFromSave = Pick<
  ServerAircraft,
  | 'aircraft_type_id'
  | 'registration'
  | 'reg_country'
  | 'location_icao'
  | 'remaining_life_hours'
  | 'hobbs_hours'
  | 'last_maintenance_hobbs'
  | 'craft_grade'
> & { readonly local_id: number; readonly total_flight_sec: number; readonly hub_visited_ever: 0 | 1 | null };

export type EmployeeImportedFromSave = Pick<
  ServerEmployee,
  'employee_type_id' | 'dup_cards' | 'enhancement_tier' | 'current_level' | 'current_rating' | 'loyalty'
> & { readonly local_id: number; readonly status: string };

export type CompanyImportedFromSave = {
  readonly hub_icao: string | null;
  readonly current_airport_icao: string | null;
  readonly office_level: number;
  readonly hub_transfer_used: boolean;
  readonly training_manual: number;
  readonly pilot_rating_index: number;
  readonly career: ServerPlayerFlightTotals & Readonly<{ ai_missions_done: number }>;
  readonly items: readonly Readonly<{ item_id: string; quantity: number }>[];
};
