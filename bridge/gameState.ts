/** Lets the page read and change the local save: player, company, fleet, staff, hubs, airports, mission and check ride. */
import type { OwnedAircraftRow } from '../rules/records/aircraft.ts';
import type { AirportDevelopmentRow, AirportMissionsRow, HubRow } from '../rules/records/airports.ts';
import type { ColumnValues, Flag } from '../rules/records/columns.ts';
import {
  type MissionCandidate,
  type MissionGenerationContext,
  type MissionPhase,
  missionPhases,
} from '../rules/records/mission.ts';
import type { ServerSettlement } from '../rules/records/missionProgress.ts';
import type { CheckRideStatus, UserStatusRow } from '../rules/records/player.ts';
import type { EmployeeStatus, HiredEmployeeRow, PilotSlot } from '../rules/records/staff.ts';
import { anything, nullable, number, oneOf, optional, record, records, recordWith, text } from './checks.ts';
import { answers, none, request, sync, takes, type Unjudged } from './table.ts';

/** The contents of the save with which the page fills its stores when it loads. `user` is missing when the save holds no game. */
export interface LoadSyncSnapshot {
  readonly user?: UserStatusRow;
  readonly visited: readonly string[];
  readonly hubs: readonly string[];
  readonly aircraft: readonly OwnedAircraftRow[];
  readonly employees: readonly (HiredEmployeeRow & { readonly skills: string; readonly name_jp: string })[];
}

/** The columns of player and company that the page is allowed to write. Only the main process writes the others. */
export type RendererWritableColumns = Pick<
  UserStatusRow,
  | 'company_name'
  | 'company_tag'
  | 'player_name'
  | 'current_airport_icao'
  | 'simbrief_id'
  | 'assigned_aircraft_id'
  | 'check_ride_paid_ratings'
  | 'language'
  | 'tutorial_step'
  | 'level_up_modal_level'
  | 'total_flights'
  | 'total_flight_time'
  | 'total_distance_nm'
  | 'total_earnings'
  | 'total_landing_fpm'
  | 'total_landing_count'
  | 'best_single_earnings'
  | 'best_distance_nm'
  | 'best_flight_time'
>;

export type OwnedAircraftWithCatalogue = OwnedAircraftRow & {
  readonly mechanic_slot: number;
  readonly mechanic_mission_ok: Flag;
};

/** The new totals after a flight: those of the player's career, and the number of missions that the aircraft has flown. */
export interface FlownFigures {
  readonly career?: Partial<RendererWritableColumns>;
  readonly aircraft?: Pick<OwnedAircraftRow, 'id' | 'mission_count'>;
}

export interface WeeklyFees {
  readonly landingFee: number;
  readonly lightingFee: number;
  readonly parkingFee: number;
}

export interface StaffAssignment {
  readonly hired_id: number;
  readonly assigned_icao: string | null;
  readonly status: EmployeeStatus;
}

export interface PilotAssignment {
  readonly hired_id: number;
  readonly assigned_aircraft_id: number | null;
  readonly pilot_slot: PilotSlot | null;
  readonly status: EmployeeStatus;
}

const takesIcao = takes<[icao: string]>(text);
const takesOfferToken = takes<[offerToken: Unjudged<string>]>(anything);

export const gameStateAPI = {
  loadSync: sync('gamestate:load-sync', none, answers<LoadSyncSnapshot | null>()),
  writeProgressSync: sync(
    'gamestate:progress-write-sync',
    takes<[key: Unjudged<string>, value: Unjudged<string | null>, epoch: Unjudged<string>]>(anything, anything, anything),
    answers<{ ok: true } | { ok: false; code: string }>(),
  ),
  saveUser: request(
    'gamestate:save-user',
    takes<[fields: Unjudged<Partial<RendererWritableColumns>, ColumnValues>]>(record),
    answers<boolean>(),
  ),
  addVisited: request('gamestate:add-visited', takesIcao, answers<true>()),
  applyStartBonus: request('gamestate:apply-start-bonus', takes<[amount: number]>(number), answers<true>()),

  getEmployees: request('gamestate:get-employees', none, answers<readonly HiredEmployeeRow[]>()),
  /** Stores an employee. If `hired_id` is missing, adds a new employee and returns the new id. */
  upsertEmployee: request(
    'gamestate:upsert-employee',
    takes<[emp: Unjudged<Partial<HiredEmployeeRow>, ColumnValues>]>(record),
    answers<true | number>(),
  ),
  deleteEmployee: request('gamestate:delete-employee', takes<[hired_id: number]>(number), answers<true>()),
  assignStaff: request('gamestate:assign-staff', takes<[payload: StaffAssignment]>(record), answers<true>()),
  assignPilot: request('gamestate:assign-pilot', takes<[payload: PilotAssignment]>(record), answers<true>()),

  getAircraft: request('gamestate:get-aircraft', none, answers<readonly OwnedAircraftWithCatalogue[]>()),
  /** Stores an aircraft, or adds a new one if `id` is missing. */
  upsertAircraft: request(
    'gamestate:upsert-aircraft',
    takes<[ac: Unjudged<Partial<OwnedAircraftRow>, ColumnValues>]>(record),
    answers<{ id: number }>(),
  ),
  deleteAircraft: request(
    'gamestate:delete-aircraft',
    takes<[id: number]>(number),
    answers<{ ok: true } | { ok: false; reason: 'active_maintenance' | 'active_ai_mission' }>(),
  ),

  getHubs: request('gamestate:get-hubs', none, answers<readonly HubRow[]>()),
  setHub: request('gamestate:set-hub', takesIcao, answers<true>()),
  removeHub: request('gamestate:remove-hub', takesIcao, answers<true>()),
  getAirportDev: request('gamestate:get-airport-dev', takesIcao, answers<AirportDevelopmentRow | null>()),
  investAirport: request('gamestate:invest-airport', takes<[icao: string, amount: number]>(text, number), answers<true>()),

  getAirportMissions: request('gamestate:get-airport-missions', takesIcao, answers<AirportMissionsRow | null>()),
  setAirportMissions: request(
    'gamestate:set-airport-missions',
    takes<
      [
        icao: string,
        missions: readonly MissionCandidate[],
        generatedAt: string,
        generationContext?: MissionGenerationContext | null,
      ]
    >(text, records, text, optional(nullable(record))),
    answers<true>(),
  ),
  clearAirportMissions: request('gamestate:clear-airport-missions', takesIcao, answers<true>()),

  /**
   * Stores the player's mission and its progress, given as the JSON of an `ActiveMission` and of a `StoredMissionProgress`.
   * Returns false when they aren't stored, for example because the check ride is already over.
   */
  saveActiveMission: request(
    'gamestate:save-active-mission',
    takes<[missionJson: string, phase: MissionPhase, progressJson?: string]>(text, oneOf(...missionPhases), optional(text)),
    answers<boolean | { readySettlement: ServerSettlement }>(),
  ),
  /**
   * Removes the stored mission, unless `missionId` names another mission. Stores the totals in `figures` in the same transaction,
   * so that no flight is counted twice. Returns false while the mission must not change because the game server is shutting down.
   */
  clearActiveMission: request(
    'gamestate:clear-active-mission',
    takes<[missionId?: string, figures?: Unjudged<FlownFigures, Partial<Record<keyof FlownFigures, ColumnValues>>>]>(
      optional(text),
      optional(recordWith({ career: optional(record), aircraft: optional(record) })),
    ),
    answers<boolean>(),
  ),
  calcWeeklyFees: request('gamestate:calc-weekly-fees', takes<[sinceDate: string]>(text), answers<WeeklyFees>()),

  newGame: sync(
    'gamestate:new-game-sync',
    takes<[params: Unjudged<{ readonly hubIcao: string; readonly isSmall?: boolean }>]>(anything),
    answers<{ ok: true } | { ok: false; error: string }>(),
  ),
  startCheckRide: request('gamestate:start-check-ride', takes<[payload: CheckRideStatus]>(record), answers<true>()),
  /** Removes the check ride from the save. Returns false when the save doesn't contain this check ride. */
  completeCheckRide: request('gamestate:complete-check-ride', takesOfferToken, answers<boolean>()),
  failCheckRide: request('gamestate:fail-check-ride', takesOfferToken, answers<boolean>()),
} as const;
