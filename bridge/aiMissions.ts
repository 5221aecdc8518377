/** Lets the page read and change the save's autonomous missions, and read their flight history. */
import type { AiFlightRow, AiMissionRow, CompletedAiMission } from '../rules/records/autonomous.ts';
import { anything, number, record } from './checks.ts';
import { answersWith, noArguments, request, takesArguments, type UncheckedArgument } from './table.ts';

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
  getFlightHistory: request(
    'ai:get-flight-history',
    takesArguments<[aircraftLocalId: UncheckedArgument<number>]>(anything),
    answersWith<readonly AiFlightRow[]>(),
  ),
  getActive: request('ai:get-active', noArguments, answersWith<readonly AiMissionRow[]>()),
  getDone: request('ai:get-done', noArguments, answersWith<readonly CompletedAiMission[]>()),
  /**
   * Adds a mission, or stores the progress of an existing one. Returns the mission's id, or null when the aircraft is already on
   * another mission.
   */
  upsert: request('ai:upsert', takesArguments<[payload: AiMissionProgress | NewAiMission]>(record), answersWith<number | null>()),
  /**
   * Looks up the mission that the server has just started. Returns its id in the save, or null when the save doesn't contain it.
   */
  finalizeDispatch: request(
    'ai:finalize-dispatch',
    takesArguments<[payload: Pick<AiMissionRow, 'aircraft_own_id'>, sessionId: UncheckedArgument<string | null | undefined>]>(
      record,
      anything,
    ),
    answersWith<number | null>(),
  ),
  complete: request('ai:complete', takesArguments<[payload: AiMissionResult]>(record), answersWith<CompletedAiMission | null>()),
  delete: request('ai:delete', takesArguments<[id: number]>(number), answersWith<void>()),
  cancelPilot: request('ai:cancel-pilot', takesArguments<[pilot_hired_id: number]>(number), answersWith<void>()),
  resetAll: request('ai:reset-all', noArguments, answersWith<void>()),
} as const;
