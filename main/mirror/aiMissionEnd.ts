/** Decides what becomes of an aircraft after the mission of a hired crew. */
import type { Database } from 'better-sqlite3';
import { isLeaseExpired } from '../../rules/fleet/lease.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { ServerMs } from '../../rules/times.ts';
import { persistAiCompletionReceipt } from '../save/crewMissionPayReceipts.ts';
import { findAircraft } from '../save/gameState/fleet.ts';
import { applyMirrorRow, type ColumnsToWrite } from './mirrorRows.ts';

export interface AiMissionEndServices {
  readonly maintenanceOverdue?: (aircraft: OwnedAircraftRow) => boolean;
  /** Called after a mission if the player has ordered the aircraft to wait where it has landed. */
  readonly onWaitAfterMission?: (aircraftId: number, sessionId: string) => void;
}

/**
 * Returns the aircraft's columns after a hired crew's mission. `mustWait` is true when the next flight needs the player's
 * approval.
 */
export const aircraftFieldsAfterMission = (aircraft: OwnedAircraftRow, mustWait: boolean): ColumnsToWrite<'owned_aircraft'> => {
  const isWornOut = (aircraft.remaining_life_hours ?? 1) <= 0;
  const isAwaited = mustWait || aircraft.hub_move_reserved === 1 || aircraft.wait_after_mission === 1;
  return {
    ai_status: isWornOut ? 'GROUNDED' : isAwaited ? 'AWAITING_APPROVAL' : 'IDLE',
    hub_move_reserved: isWornOut ? 0 : undefined,
    hub_move_eta: null,
    wait_after_mission: 0,
    dispatch_countdown_until: null,
  };
};

export type EndedAiMission = {
  readonly sessionId: string;
} & (
  | { readonly state: 'DONE'; readonly settlement: unknown; readonly completedAt?: string | undefined }
  /** The mission is deleted, because it was cancelled, or its aircraft was called back to the hub. */
  | { readonly state: 'REMOVE' }
);

/** Ends a hired crew's mission. Returns the aircraft if the player has ordered it to return to the hub afterwards, else null. */
export const endAiMission = (
  db: Database,
  session: EndedAiMission,
  now: ServerMs,
  { maintenanceOverdue, onWaitAfterMission }: AiMissionEndServices,
): OwnedAircraftRow | null => {
  const { sessionId, state } = session;
  const mission = db
    .prepare<[string], Pick<AiMissionRow, 'aircraft_own_id' | 'status'>>(
      'SELECT aircraft_own_id, status FROM ai_missions WHERE server_session_id = ?',
    )
    .get(sessionId);
  if (state === 'DONE') persistAiCompletionReceipt(db, sessionId, session.settlement, session.completedAt);
  else db.prepare('DELETE FROM ai_missions WHERE server_session_id = ?').run(sessionId);
  if (!mission) return null;

  const { aircraft_own_id: id } = mission;
  const aircraft = findAircraft(db, id);
  if (!aircraft) throw new Error(`MOVEMENT_PROJECTION_ROW_MISSING:owned_aircraft:${id}`);
  const isFlying = db.prepare("SELECT 1 FROM ai_missions WHERE aircraft_own_id = ? AND status = 'ACTIVE'").get(id) !== undefined;
  const wasFlying = isFlying || mission.status === 'ACTIVE' || aircraft.ai_status === 'ON_MISSION_AI';
  if (wasFlying && !aircraft.transit_to_icao && aircraft.status !== '정비중') {
    if (isFlying) {
      applyMirrorRow(db, 'owned_aircraft', id, { ai_status: 'ON_MISSION_AI', dispatch_countdown_until: null });
    } else if (state === 'REMOVE') {
      applyMirrorRow(db, 'owned_aircraft', id, { ...aircraftFieldsAfterMission(aircraft, true), hub_move_reserved: 0 });
    } else {
      if (aircraft.wait_after_mission) onWaitAfterMission?.(id, sessionId);
      const mustWait = isLeaseExpired(aircraft, now) || (maintenanceOverdue?.(aircraft) ?? false);
      applyMirrorRow(db, 'owned_aircraft', id, aircraftFieldsAfterMission(aircraft, mustWait));
    }
  }
  return state === 'DONE' && !isFlying && aircraft.hub_move_reserved === 1 ? aircraft : null;
};
