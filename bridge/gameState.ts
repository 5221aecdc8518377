/** Lets the page read and change the local save: player, company, fleet, staff, hubs, airports, mission and check ride. */
import type { OwnedAircraftRow } from '../rules/records/aircraft.ts';
import type { AirportInvestmentRow, AirportMissionsRow, HubRow } from '../rules/records/airports.ts';
import type { ColumnValues, SqliteBoolean } from '../rules/records/columnTypes.ts';
import {
  type MissionCandidate,
  type MissionGenerationContext,
  type MissionPhase,
  missionPhases,
} from '../rules/records/mission.ts';
import type { ServerSettlement } from '../rules/records/missionProgress.ts';
import type { CheckRideStatus, UserStatusRow } from '../rules/records/player.ts';
import type { CockpitSeat, EmployeeStatus, HiredEmployeeRow } from '../rules/records/staff.ts';
import { absentOr, anyObject, anything, listOf, nullOr, number, oneOf, shapeWithFields, text } from '../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  noArguments,
  requestChannel,
  synchronousChannel,
  type UncheckedArgument,
} from './channelDeclarations.ts';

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

/** The totals of the player's career, and the number of missions that the aircraft has flown. */
export interface TotalsAfterFlight {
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
  readonly pilot_slot: CockpitSeat | null;
  readonly status: EmployeeStatus;
}

const takesIcao = declareArguments<[icao: string]>(text);
const takesOfferToken = declareArguments<[offerToken: UncheckedArgument<string>]>(anything);

export const gameStateAPI = {
  loadSync: synchronousChannel('gamestate:load-sync', noArguments, declareAnswerType<LoadSyncSnapshot | null>()),
  writeProgressSync: synchronousChannel(
    'gamestate:progress-write-sync',
    declareArguments<[key: UncheckedArgument<string>, value: UncheckedArgument<string | null>, epoch: UncheckedArgument<string>]>(
      anything,
      anything,
      anything,
    ),
    declareAnswerType<{ ok: true } | { ok: false; code: string }>(),
  ),
  saveUser: requestChannel(
    'gamestate:save-user',
    declareArguments<[fields: UncheckedArgument<Partial<RendererWritableColumns>, ColumnValues>]>(anyObject),
    declareAnswerType<boolean>(),
  ),
  addVisited: requestChannel('gamestate:add-visited', takesIcao, declareAnswerType<true>()),
  applyStartBonus: requestChannel(
    'gamestate:apply-start-bonus',
    declareArguments<[amount: number]>(number),
    declareAnswerType<true>(),
  ),

  getEmployees: requestChannel('gamestate:get-employees', noArguments, declareAnswerType<readonly HiredEmployeeRow[]>()),
  /** Stores an employee. If `hired_id` is missing, adds a new employee and returns the new id. */
  upsertEmployee: requestChannel(
    'gamestate:upsert-employee',
    declareArguments<[emp: UncheckedArgument<Partial<HiredEmployeeRow>, ColumnValues>]>(anyObject),
    declareAnswerType<true | number>(),
  ),
  deleteEmployee: requestChannel(
    'gamestate:delete-employee',
    declareArguments<[hired_id: number]>(number),
    declareAnswerType<true>(),
  ),
  assignStaff: requestChannel(
    'gamestate:assign-staff',
    declareArguments<[payload: StaffAssignment]>(anyObject),
    declareAnswerType<true>(),
  ),
  assignPilot: requestChannel(
    'gamestate:assign-pilot',
    declareArguments<[payload: PilotAssignment]>(anyObject),
    declareAnswerType<true>(),
  ),

  getAircraft: requestChannel('gamestate:get-aircraft', noArguments, declareAnswerType<readonly OwnedAircraftWithCatalogue[]>()),
  /** Stores an aircraft, or adds a new one if `id` is missing. */
  upsertAircraft: requestChannel(
    'gamestate:upsert-aircraft',
    declareArguments<[ac: UncheckedArgument<Partial<OwnedAircraftRow>, ColumnValues>]>(anyObject),
    declareAnswerType<{ id: number }>(),
  ),
  deleteAircraft: requestChannel(
    'gamestate:delete-aircraft',
    declareArguments<[id: number]>(number),
    declareAnswerType<{ ok: true } | { ok: false; reason: 'active_maintenance' | 'active_ai_mission' }>(),
  ),

  getHubs: requestChannel('gamestate:get-hubs', noArguments, declareAnswerType<readonly HubRow[]>()),
  setHub: requestChannel('gamestate:set-hub', takesIcao, declareAnswerType<true>()),
  removeHub: requestChannel('gamestate:remove-hub', takesIcao, declareAnswerType<true>()),
  getAirportDev: requestChannel('gamestate:get-airport-dev', takesIcao, declareAnswerType<AirportInvestmentRow | null>()),
  investAirport: requestChannel(
    'gamestate:invest-airport',
    declareArguments<[icao: string, amount: number]>(text, number),
    declareAnswerType<true>(),
  ),

  getAirportMissions: requestChannel('gamestate:get-airport-missions', takesIcao, declareAnswerType<AirportMissionsRow | null>()),
  setAirportMissions: requestChannel(
    'gamestate:set-airport-missions',
    declareArguments<
      [
        icao: string,
        missions: readonly MissionCandidate[],
        generatedAt: string,
        generationContext?: MissionGenerationContext | null,
      ]
    >(text, listOf(anyObject), text, absentOr(nullOr(anyObject))),
    declareAnswerType<true>(),
  ),
  clearAirportMissions: requestChannel('gamestate:clear-airport-missions', takesIcao, declareAnswerType<true>()),

  /**
   * Stores the player's mission and its progress, given as the JSON of an `ActiveMission` and of a `StoredMissionProgress`.
   * Returns false when they aren't stored, for example because the mission is a check ride that is already over.
   */
  saveActiveMission: requestChannel(
    'gamestate:save-active-mission',
    declareArguments<[missionJson: string, phase: MissionPhase, progressJson?: string]>(
      text,
      oneOf(...missionPhases),
      absentOr(text),
    ),
    declareAnswerType<boolean | { readySettlement: ServerSettlement }>(),
  ),
  /**
   * Removes the stored mission, unless `missionId` names another mission. Stores the totals in `figures` in the same transaction,
   * so that no flight is counted twice. Returns false while the mission must not change because the game server is shutting down.
   */
  clearActiveMission: requestChannel(
    'gamestate:clear-active-mission',
    declareArguments<
      [missionId?: string, figures?: UncheckedArgument<TotalsAfterFlight, Partial<Record<keyof TotalsAfterFlight, ColumnValues>>>]
    >(absentOr(text), absentOr(shapeWithFields({ career: absentOr(anyObject), aircraft: absentOr(anyObject) }))),
    declareAnswerType<boolean>(),
  ),
  calcWeeklyFees: requestChannel(
    'gamestate:calc-weekly-fees',
    declareArguments<[sinceDate: string]>(text),
    declareAnswerType<WeeklyFees>(),
  ),

  newGame: synchronousChannel(
    'gamestate:new-game-sync',
    declareArguments<[params: UncheckedArgument<{ readonly hubIcao: string; readonly isSmall?: boolean }>]>(anything),
    declareAnswerType<{ ok: true } | { ok: false; error: string }>(),
  ),
  startCheckRide: requestChannel(
    'gamestate:start-check-ride',
    declareArguments<[payload: CheckRideStatus]>(anyObject),
    declareAnswerType<true>(),
  ),
  /** Removes the check ride from the save. Returns false when the save doesn't contain this check ride. */
  completeCheckRide: requestChannel('gamestate:complete-check-ride', takesOfferToken, declareAnswerType<boolean>()),
  failCheckRide: requestChannel('gamestate:fail-check-ride', takesOfferToken, declareAnswerType<boolean>()),
} as const;
