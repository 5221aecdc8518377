/** Lets the page read and change the local save: player, company, fleet, staff, hubs, airports, mission and check ride. */
import type { OwnedAircraftRow } from '../rules/records/aircraft.ts';
import type { AirportDevelopmentRow, AirportMissionsRow, HubRow } from '../rules/records/airports.ts';
import type { ColumnValues, SqliteBoolean } from '../rules/records/columnTypes.ts';
import {
  type MissionCandidate,
  type MissionGenerationContext,
  type MissionPhase,
  missionPhases,
} from '../rules/records/mission.ts';
import type { ServerSettlement } from '../rules/records/missionProgress.ts';
import type { CheckRideStatus, UserStatusRow } from '../rules/records/player.ts';
import type { EmployeeStatus, HiredEmployeeRow, PilotSlot } from '../rules/records/staff.ts';
import { anything, nullable, number, oneOf, optional, record, recordList, recordWith, text } from './checks.ts';
import { answersWith, noArguments, request, sync, takesArguments, type UncheckedArgument } from './table.ts';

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
  readonly mechanic_mission_ok: SqliteBoolean;
};

/** The new totals after a flight: those of the player's career, and the number of missions that the aircraft has flown. */
export interface CareerTotals {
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

const takesIcao = takesArguments<[icao: string]>(text);
const takesOfferToken = takesArguments<[offerToken: UncheckedArgument<string>]>(anything);

export const gameStateAPI = {
  loadSync: sync('gamestate:load-sync', noArguments, answersWith<LoadSyncSnapshot | null>()),
  writeProgressSync: sync(
    'gamestate:progress-write-sync',
    takesArguments<[key: UncheckedArgument<string>, value: UncheckedArgument<string | null>, epoch: UncheckedArgument<string>]>(
      anything,
      anything,
      anything,
    ),
    answersWith<{ ok: true } | { ok: false; code: string }>(),
  ),
  saveUser: request(
    'gamestate:save-user',
    takesArguments<[fields: UncheckedArgument<Partial<RendererWritableColumns>, ColumnValues>]>(record),
    answersWith<boolean>(),
  ),
  addVisited: request('gamestate:add-visited', takesIcao, answersWith<true>()),
  applyStartBonus: request('gamestate:apply-start-bonus', takesArguments<[amount: number]>(number), answersWith<true>()),

  getEmployees: request('gamestate:get-employees', noArguments, answersWith<readonly HiredEmployeeRow[]>()),
  /** Stores an employee. If `hired_id` is missing, adds a new employee and returns the new id. */
  upsertEmployee: request(
    'gamestate:upsert-employee',
    takesArguments<[emp: UncheckedArgument<Partial<HiredEmployeeRow>, ColumnValues>]>(record),
    answersWith<true | number>(),
  ),
  deleteEmployee: request('gamestate:delete-employee', takesArguments<[hired_id: number]>(number), answersWith<true>()),
  assignStaff: request('gamestate:assign-staff', takesArguments<[payload: StaffAssignment]>(record), answersWith<true>()),
  assignPilot: request('gamestate:assign-pilot', takesArguments<[payload: PilotAssignment]>(record), answersWith<true>()),

  getAircraft: request('gamestate:get-aircraft', noArguments, answersWith<readonly OwnedAircraftWithCatalogue[]>()),
  /** Stores an aircraft, or adds a new one if `id` is missing. */
  upsertAircraft: request(
    'gamestate:upsert-aircraft',
    takesArguments<[ac: UncheckedArgument<Partial<OwnedAircraftRow>, ColumnValues>]>(record),
    answersWith<{ id: number }>(),
  ),
  deleteAircraft: request(
    'gamestate:delete-aircraft',
    takesArguments<[id: number]>(number),
    answersWith<{ ok: true } | { ok: false; reason: 'active_maintenance' | 'active_ai_mission' }>(),
  ),

  getHubs: request('gamestate:get-hubs', noArguments, answersWith<readonly HubRow[]>()),
  setHub: request('gamestate:set-hub', takesIcao, answersWith<true>()),
  removeHub: request('gamestate:remove-hub', takesIcao, answersWith<true>()),
  getAirportDev: request('gamestate:get-airport-dev', takesIcao, answersWith<AirportDevelopmentRow | null>()),
  investAirport: request(
    'gamestate:invest-airport',
    takesArguments<[icao: string, amount: number]>(text, number),
    answersWith<true>(),
  ),

  getAirportMissions: request('gamestate:get-airport-missions', takesIcao, answersWith<AirportMissionsRow | null>()),
  setAirportMissions: request(
    'gamestate:set-airport-missions',
    takesArguments<
      [
        icao: string,
        missions: readonly MissionCandidate[],
        generatedAt: string,
        generationContext?: MissionGenerationContext | null,
      ]
    >(text, recordList, text, optional(nullable(record))),
    answersWith<true>(),
  ),
  clearAirportMissions: request('gamestate:clear-airport-missions', takesIcao, answersWith<true>()),

  /**
   * Stores the player's mission and its progress, given as the JSON of an `ActiveMission` and of a `StoredMissionProgress`.
   * Returns false when they aren't stored, for example because the mission is a check ride that is already over.
   */
  saveActiveMission: request(
    'gamestate:save-active-mission',
    takesArguments<[missionJson: string, phase: MissionPhase, progressJson?: string]>(
      text,
      oneOf(...missionPhases),
      optional(text),
    ),
    answersWith<boolean | { readySettlement: ServerSettlement }>(),
  ),
  /**
   * Removes the stored mission, unless `missionId` names another mission. Stores the totals in `figures` in the same transaction,
   * so that no flight is counted twice. Returns false while the mission must not change because the game server is shutting down.
   */
  clearActiveMission: request(
    'gamestate:clear-active-mission',
    takesArguments<
      [missionId?: string, figures?: UncheckedArgument<CareerTotals, Partial<Record<keyof CareerTotals, ColumnValues>>>]
    >(optional(text), optional(recordWith({ career: optional(record), aircraft: optional(record) }))),
    answersWith<boolean>(),
  ),
  calcWeeklyFees: request('gamestate:calc-weekly-fees', takesArguments<[sinceDate: string]>(text), answersWith<WeeklyFees>()),

  newGame: sync(
    'gamestate:new-game-sync',
    takesArguments<[params: UncheckedArgument<{ readonly hubIcao: string; readonly isSmall?: boolean }>]>(anything),
    answersWith<{ ok: true } | { ok: false; error: string }>(),
  ),
  startCheckRide: request('gamestate:start-check-ride', takesArguments<[payload: CheckRideStatus]>(record), answersWith<true>()),
  /** Removes the check ride from the save. Returns false when the save doesn't contain this check ride. */
  completeCheckRide: request('gamestate:complete-check-ride', takesOfferToken, answersWith<boolean>()),
  failCheckRide: request('gamestate:fail-check-ride', takesOfferToken, answersWith<boolean>()),
} as const;
