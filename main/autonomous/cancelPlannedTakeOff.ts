/** Cancels a hired crew's take-off that is planned, but hasn't been sent to the server yet. */
import type { Database } from 'better-sqlite3';

/**
 * Ends the countdown to a take-off, and returns true. Does nothing and returns false when the server has already been asked to
 * start the mission, or when the aircraft has another task by now.
 */
export const releaseAiDispatchIntent = (
  db: Database,
  aircraftId: number,
  expectedCountdown: string | null,
  isStartPending: boolean,
): boolean => {
  if (expectedCountdown === null || isStartPending) return false;
  const { changes } = db
    .prepare(
      `UPDATE owned_aircraft SET dispatch_countdown_until = NULL
       WHERE id = ? AND ai_status = 'IDLE' AND dispatch_countdown_until = ?
         AND NOT EXISTS (SELECT 1 FROM ai_missions WHERE aircraft_own_id = owned_aircraft.id AND status = 'ACTIVE')`,
    )
    .run(aircraftId, expectedCountdown);
  return changes === 1;
};
