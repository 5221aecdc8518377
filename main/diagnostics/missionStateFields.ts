/** Copies from a mission only the fields that help to explain a failure, because private data must not get into the log. */
import { simulatorSampleTimingFields } from '../../rules/records/diagnosticEvents.ts';
import { fieldsOf } from '../readUntypedValues.ts';

export type MissionDiagnosticState = Readonly<Record<string, string | number | boolean | null>>;

const LONGEST_TEXT = 160;

const fields = [
  ...simulatorSampleTimingFields,
  'g_force',
  'touchdown_fpm',
  'exception_code',
  'source',
  'dep',
  'arr',
  'missionType',
  'reward',
  'load_factor',
  'id',
  'mission_id',
  'server_session_id',
  'departure',
  'arrival',
  'from_icao',
  'to_icao',
  'phase',
  'status',
  'mission_type',
  'selectedAircraftId',
  'aircraft_own_id',
  'aircraft_id',
  'pilot_hired_id',
  'copilot_hired_id',
  'started_at',
  'completed_at',
  'elapsed_sec',
  'total_sec',
  'reason',
  'bridge_connected',
  'sim_connected',
  'telemetry_received_at',
  'last_conn_at',
  'observed_at',
  'gap_ms',
  'pause_flags',
  'sim_state',
  'session_active',
  'marker_reason',
  'cause_code',
  'operation',
  'error_code',
  'retryable',
] as const;

/** The fields that can be recorded with an event of a mission. */
export type MissionStateFields = { readonly [Field in (typeof fields)[number]]?: unknown };

/** Copies the fields that are listed above, and leaves out all others. */
export const diagnosticMissionState = (raw: unknown): MissionDiagnosticState => {
  const told: Record<string, string | number | boolean | null> = {};
  for (const [key, value] of Object.entries(fieldsOf(raw))) {
    if (!(fields as readonly string[]).includes(key)) continue;
    if (typeof value === 'string') told[key] = value.slice(0, LONGEST_TEXT);
    else if (value === null || typeof value === 'boolean' || (typeof value === 'number' && Number.isFinite(value)))
      told[key] = value;
  }
  return told;
};
