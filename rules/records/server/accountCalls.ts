/** Calls about the account, its state as a whole, mails and the import of old saves. */
import type { MailTranslations } from '../mail.ts';
import type { EmployeeRole } from '../staff.ts';
import type { ServerFlight, ServerMaintenanceSession } from './autonomousCalls.ts';
import type { ServerAircraft, ServerCareer, ServerCompany, ServerEconomy, ServerEmployee, ServerItem } from './company.ts';

export interface AccountCalls {
  'GET /v1/state/ping': { request: None; reply: { user_id: number; airport_exclusion_version: number } };
  'GET /v1/airports/exclusions': { request: None; reply: { version: number; icaos: readonly string[] } };
  'GET /v1/state/sync': { request: None; reply: ServerState };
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
  'POST /v1/account/reset-game': { request: None; reply: { reset_at: string; reset_count: number } };
  'POST /v1/account/rename': {
    request: { target: 'nickname' | 'company_name'; name: string };
    reply: {
      account: ServerAccount;
      economy: ServerEconomy;
      change: { target: 'nickname' | 'company_name'; name: string; cost: number; txn_id: string };
    };
  };
  'POST /v1/migration/import-economy': {
    request: { source: 'LOCAL_SAVE'; snapshot: ImportedEconomy };
    reply: { economy: ServerEconomy; import: object };
  };
  'POST /v1/migration/import-aircraft': {
    request: { aircraft: readonly ImportedAircraft[] };
    reply: { imported: readonly ImportedId[]; aircraft: readonly ServerAircraft[] };
  };
  'POST /v1/migration/import-employees': {
    request: { employees: readonly ImportedEmployee[] };
    reply: { imported: readonly ImportedId[]; employees: readonly ServerEmployee[] };
  };
  'POST /v1/migration/import-state': {
    request: { state: ImportedState };
    reply: { company: ServerCompany; inventory: readonly ServerItem[]; import: object };
  };
  'GET /v1/reward-mails': { request: None; reply: { mails: readonly ServerMail[] } };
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

/** The server reads nothing of what comes along. */
export type None = Readonly<Record<never, never>>;

export type ServerAccount = {
  readonly nickname: string | null;
  readonly company_name: string | null;
  readonly company_tag: string | null;
};

/** Everything at once. What is missing in one of the lists is gone. */
export interface ServerState {
  readonly server_time: string;
  /** `is_given_up` is false for a company that the server has lost, or never had. */
  readonly migration: Readonly<{ economy_imported: boolean; is_given_up?: boolean }>;
  readonly account: ServerAccount;
  /** This and `company` are null without a game. */
  readonly economy: ServerEconomy | null;
  readonly company: ServerCompany | null;
  readonly career: ServerCareer;
  readonly aircraft: readonly ServerAircraft[];
  readonly employees: readonly ServerEmployee[];
  readonly inventory: readonly ServerItem[];
  readonly visited_airports: readonly string[];
  readonly gacha_pity: Readonly<Partial<Record<EmployeeRole, number>>>;
  readonly check_ride_paid_ratings: readonly number[];
  readonly maintenance: readonly ServerMaintenanceSession[];
  readonly ai_flight_history: readonly ServerFlight[];
  readonly reward_events: readonly ServerRewardEvent[];
  readonly reward_mails?: readonly ServerMail[];
  readonly lease_return_events?: readonly ServerLeaseReturn[];
  readonly lease_renewals?: readonly ServerLeaseRenewal[];
}

export type ServerRewardEvent = {
  readonly id: string;
  readonly startsAt: string;
  readonly endsAt: string;
  readonly xpMultiplier: number;
  readonly cashMultiplier: number;
  /** Missions of the board, competitive contracts, missions that hired crews fly alone. */
  readonly kinds: readonly ('ordinary' | 'global' | 'ai')[];
  /** Absent: all. */
  readonly missionTypes?: readonly string[];
};

export type ServerMail = {
  readonly campaign_id: string;
  readonly subject: string;
  readonly body: string;
  /** Miles. */
  readonly special_amount: number;
  readonly category?: 'NOTICE' | 'MAINTENANCE' | 'EVENT' | 'REWARD';
  readonly translations: MailTranslations | null;
  readonly created_at: string;
  readonly claimed_at: string | null;
};

/** A lease that ended without the player's doing. */
export type ServerLeaseReturn = {
  readonly id: number;
  readonly aircraft_instance_id: string;
  readonly aircraft_name: string;
  readonly registration: string;
  /** 0 for one that can't fly any more: its owner takes it back whatever the company has. */
  readonly required_fee: number;
};

/** May come with any reply. */
export type ServerLeaseRenewal = {
  readonly txn_id: string;
  readonly aircraft_instance_id: string;
  readonly created_at: string;
  /** Below 0. */
  readonly delta: number;
  readonly balance_after: number;
};

type ImportedId = { readonly local_id: number; readonly instance_id: string };

export type ImportedEconomy = Omit<ServerEconomy, 'version'> & { readonly server_time: '' };

export type ImportedAircraft = Pick<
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

export type ImportedEmployee = Pick<
  ServerEmployee,
  'employee_type_id' | 'dup_cards' | 'enhancement_tier' | 'current_level' | 'current_rating' | 'loyalty'
> & { readonly local_id: number; readonly status: string };

export type ImportedState = {
  readonly hub_icao: string | null;
  readonly current_airport_icao: string | null;
  readonly office_level: number;
  readonly hub_transfer_used: boolean;
  readonly training_manual: number;
  readonly pilot_rating_index: number;
  readonly career: ServerCareer & Readonly<{ ai_missions_done: number }>;
  readonly items: readonly Readonly<{ item_id: string; quantity: number }>[];
};
