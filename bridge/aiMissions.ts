/** Lets the page read and change the save's autonomous missions, and read their flight history. */
import type { AiFlightRow, AiMissionRow, CompletedAiMission } from '../rules/records/autonomousMissions.ts';
import { anyObject, anything, number } from '../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  noArguments,
  requestChannel,
  type UncheckedArgument,
} from './channelDeclarations.ts';

export type AiMissionProgress = Pick<AiMissionRow, 'id' | 'elapsed_sec'>;

/** A new mission that exists only in the save, and not on the server. */
export type NewAiMission = Pick<
  AiMissionRow,
  | 'pilot_hired_id'
  | 'aircraft_own_id'
  | 'aircraft_id'
  | 'from_icao'
  | 'to_icao'
  | 'mission_type'
  | 'distance_nm'
  | 'reward'
  | 'cruise_speed_kts'
  | 'total_sec'
> &
  Partial<Omit<AiMissionRow, 'id' | 'server_session_id' | 'completion_receipt_json'>> & { readonly id?: undefined };

/**
 * The outcome of a mission, with its pay. If the mission is on the server, too, the server computes the pay, and the amounts here
 * are ignored.
 */
export type AiMissionResult = Pick<AiMissionRow, 'id' | 'reward'> &
  Partial<
    Pick<
      AiMissionRow,
      | 'server_session_id'
      | 'base_amt'
      | 'lv15_amt'
      | 'region_amt'
      | 'continent_amt'
      | 'weather_amt'
      | 'pilot_skill_amt'
      | 'dispatcher_skill_amt'
      | 'fuel_amt'
      | 'd02_hired_id'
    >
  >;

export const aiMissionsAPI = {
  /** Returns the flights that hired crews have made with the aircraft since midnight, in the computer's time zone. */
  getFlightHistory: requestChannel(
    'ai:get-flight-history',
    declareArguments<[aircraftLocalId: UncheckedArgument<number>]>(anything),
    declareAnswerType<readonly AiFlightRow[]>(),
  ),
  getActive: requestChannel('ai:get-active', noArguments, declareAnswerType<readonly AiMissionRow[]>()),
  getDone: requestChannel('ai:get-done', noArguments, declareAnswerType<readonly CompletedAiMission[]>()),
  /**
   * Adds a mission, or stores the progress of an existing one. Returns the mission's id, or null when the aircraft is already on
   * another mission.
   */
  upsert: requestChannel(
    'ai:upsert',
    declareArguments<[payload: AiMissionProgress | NewAiMission]>(anyObject),
    declareAnswerType<number | null>(),
  ),
  /**
   * Looks up the mission that the server has just started. Returns its id in the save, or null when the save doesn't contain it.
   */
  finalizeDispatch: requestChannel(
    'ai:finalize-dispatch',
    declareArguments<[payload: Pick<AiMissionRow, 'aircraft_own_id'>, sessionId: UncheckedArgument<string | null | undefined>]>(
      anyObject,
      anything,
    ),
    declareAnswerType<number | null>(),
  ),
  complete: requestChannel(
    'ai:complete',
    declareArguments<[payload: AiMissionResult]>(anyObject),
    declareAnswerType<CompletedAiMission | null>(),
  ),
  delete: requestChannel('ai:delete', declareArguments<[id: number]>(number), declareAnswerType<void>()),
  cancelPilot: requestChannel('ai:cancel-pilot', declareArguments<[pilot_hired_id: number]>(number), declareAnswerType<void>()),
  resetAll: requestChannel('ai:reset-all', noArguments, declareAnswerType<void>()),
} as const;
